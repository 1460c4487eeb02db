import { API_BASE_URL } from '../build-settings';
import { ApiError, errorFromResponse, UNREACHABLE } from './api-error';
import { authHeaders } from './headers';

/** Resolves to the bearer token, a fresh one with `forceRefresh`. If the getter rejects, so does the request. */
export type TokenGetter = (forceRefresh: boolean) => Promise<string>;

type Ask = {
  method: string;
  path: string;
  body?: BodyInit;
  headers?: Record<string, string>;
  /** Pass false when the caller handles a demand for two-step verification itself. */
  announcesGate?: boolean;
};

/** How long a read may stay unanswered. Writes have no limit: an upload or the reading of a contract takes its time. */
const READ_LIMIT = 90_000;

/** The dates that were left in a date field with a mistyped year. An order's number may look like one. */
const mistyped = new Set<string>();
/**
 * Keeps every form from sending a date such as "0202-01-31", which a browser gives for a half-typed year, or
 * "122026-02-07", which it gives whoever types the day first into an American field.
 */
export function refuseMistypedYear(date: string) {
  if (/^(0[1-9]|\d{5})/.test(date)) mistyped.add(date);
}
function checkYears(body: unknown) {
  const date = typeof body === 'string' && [...mistyped].find((one) => body.includes(`"${one}"`));
  if (date) throw new ApiError(422, `Enter the year ${Number.parseInt(date, 10)} with four digits.`);
}

/** Sends a request that bypasses the cache. A network failure or an overdue read becomes an `ApiError` with status 0. */
export async function send(path: string, ask: RequestInit): Promise<Response> {
  checkYears(ask.body);
  const read = (ask.method ?? 'GET') === 'GET' ? new AbortController() : undefined;
  const timer = read && setTimeout(() => read.abort(), READ_LIMIT);
  try {
    const answer = await fetch(API_BASE_URL + path, { cache: 'no-store', signal: read?.signal, ...ask });
    // A record must arrive whole within the limit. A file only has to begin, as it may be large.
    if (read && answer.ok && answer.headers.get('Content-Type')?.includes('json')) await answer.clone().arrayBuffer();
    return answer;
  } catch {
    throw new ApiError(0, UNREACHABLE);
  } finally {
    clearTimeout(timer);
  }
}

/** Sends an authenticated request, and retries it once with a fresh token after a 401. */
export async function sendSignedIn(path: string, ask: RequestInit, getToken: TokenGetter): Promise<Response> {
  const sendApiRequest = async (forceRefresh: boolean) => {
    const headers = new Headers(ask.headers);
    for (const [name, value] of Object.entries(authHeaders(await getToken(forceRefresh)))) headers.set(name, value);
    return send(path, { ...ask, headers });
  };
  const answer = await sendApiRequest(false);
  return answer.status === 401 ? sendApiRequest(true) : answer;
}

async function request({ path, headers, announcesGate, ...ask }: Ask, getToken: TokenGetter): Promise<Response> {
  const answer = await sendSignedIn(path, { ...ask, headers: { ...headers, Accept: 'application/json' } }, getToken);
  if (!answer.ok) throw await errorFromResponse(answer, { isRead: ask.method === 'GET', announcesGate });
  return answer;
}

async function requestJson<T>(ask: Ask, getToken: TokenGetter): Promise<T> {
  const answer = await request(ask, getToken);
  return answer.status === 204 ? (undefined as T) : readJson(answer);
}

/** Reads a JSON body. A connection lost while reading becomes an `ApiError` with status 0. */
const readJson = (answer: Response) =>
  answer.json().catch((failure) => {
    throw failure instanceof SyntaxError ? failure : new ApiError(0, UNREACHABLE);
  });

const withBody =
  (method: string) =>
  <T = unknown>(path: string, body: unknown, getToken: TokenGetter): Promise<T> =>
    requestJson<T>(
      body === undefined
        ? { method, path }
        : { method, path, body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } },
      getToken,
    );

export const apiGet = <T = unknown>(path: string, getToken: TokenGetter, headers?: Record<string, string>) =>
  requestJson<T>({ method: 'GET', path, headers }, getToken);
/** A GET that raises no two-step event. That event reloads /me, so /me must use this to avoid a loop. */
export const apiGetQuietly = <T = unknown>(path: string, getToken: TokenGetter) =>
  requestJson<T>({ method: 'GET', path, announcesGate: false }, getToken);
export const apiPost = withBody('POST');
export const apiPut = withBody('PUT');
export const apiPatch = withBody('PATCH');
export const apiDelete = <T = unknown>(path: string, getToken: TokenGetter) =>
  requestJson<T>({ method: 'DELETE', path }, getToken);

export const apiPostForm = async <T = unknown>(path: string, body: FormData, getToken: TokenGetter): Promise<T> =>
  readJson(await request({ method: 'POST', path, body }, getToken));

/** Posts a file as multipart form data, followed by the non-empty `fields`. */
export async function apiPostFile<T = unknown>(
  path: string,
  file: File,
  getToken: TokenGetter,
  fields: Record<string, string | undefined> = {},
): Promise<T> {
  const body = new FormData();
  body.append('file', file);
  for (const [name, value] of Object.entries(fields)) if (value) body.append(name, value);
  return apiPostForm(path, body, getToken);
}
