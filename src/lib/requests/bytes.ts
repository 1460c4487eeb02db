import { sendSignedIn, type TokenGetter } from './api';
import { ApiError, errorFromResponse } from './api-error';
import { answerLost } from './link-call';

type BytesAsk = {
  accept?: string;
  /** The text for a refusal that carries no code, in place of the server's. */
  failureText?: string;
};

/** Downloads bytes from the API. A token that can't be had counts as an unreachable API. */
export async function apiGetBytes(path: string, getToken: TokenGetter, { accept, failureText }: BytesAsk = {}) {
  const answer = await sendSignedIn(path, { headers: accept ? { Accept: accept } : {} }, getToken).catch(answerLost);
  if (answer.ok) return answer.blob().catch(answerLost);
  const failure = await errorFromResponse(answer, { isRead: true });
  throw failure.code || !failureText ? failure : new ApiError(answer.status, failureText);
}
