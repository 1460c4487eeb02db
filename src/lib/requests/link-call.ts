import { send } from './api';
import { ApiError, UNREACHABLE } from './api-error';

export type LinkCall = {
  method?: string;
  /** A form goes as multipart, anything else as JSON. */
  body?: object;
  headers?: Record<string, string>;
  /** The error's text when the server gives no reason. */
  failureText: string;
  /** The error's text when the server's reason is an empty text. The default is `failureText`. */
  blankText?: string;
};

function requestOf({ method = 'GET', body, headers }: LinkCall): RequestInit {
  if (!body) return { method, headers };
  if (body instanceof FormData) return { method, headers, body };
  return { method, headers: { ...headers, 'Content-Type': 'application/json' }, body: JSON.stringify(body) };
}

/** A request of a page opened from a link. The token in `path` is its only credential, so it has no client headers. */
export async function callLink(path: string, call: LinkCall) {
  const answer = await send(path, requestOf(call));
  if (answer.ok) return answer;
  const { failureText, blankText = failureText } = call;
  const detail: unknown = (await answer.json().catch(() => null))?.detail;
  throw new ApiError(answer.status, typeof detail === 'string' ? detail || blankText : failureText);
}

/** The `catch` of reading an answer's body, which fails when the connection is lost on the way. */
export function answerLost(): never {
  throw new ApiError(0, UNREACHABLE);
}
