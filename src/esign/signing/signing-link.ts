import { send } from '../../lib/requests/api';
import { ApiError, UNREACHABLE } from '../../lib/requests/api-error';
import type { SigningRecord } from '../signature-records';

const INVALID = 'This signing link is not valid';

type Call = { method?: string; path?: string; body?: object; failureText: string };

/** A request of the signing page. The token in the path is its only credential, so it carries no client headers. */
export async function callSigning(token: string, { method = 'GET', path = '', body, failureText }: Call) {
  if (!token) throw new ApiError(404, INVALID);
  const json = body && { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } };
  const answer = await send(`/sign/${encodeURIComponent(token)}${path}`, { method, ...json });
  if (answer.ok) return answer;
  const detail: unknown = (await answer.json().catch(() => null))?.detail;
  throw new ApiError(answer.status, typeof detail === 'string' && detail ? detail : failureText);
}

/** The `catch` of reading an answer's body, which fails when the connection is lost on the way. */
export function answerLost(): never {
  throw new ApiError(0, UNREACHABLE);
}

export const getSigningRecord = async (token: string): Promise<SigningRecord> =>
  (await callSigning(token, { failureText: INVALID })).json().catch(answerLost);

export type OpenedLink = SigningRecord | 'not_your_turn';

export const openSigningLink = (token: string): Promise<OpenedLink> =>
  getSigningRecord(token).catch((failure) =>
    failure instanceof ApiError && failure.status === 409 ? ('not_your_turn' as const) : Promise.reject(failure),
  );
