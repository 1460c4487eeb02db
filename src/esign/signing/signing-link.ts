import { ApiError } from '../../lib/requests/api-error';
import { answerLost, callLink, type LinkCall } from '../../lib/requests/link-call';
import { NO_TOKEN } from '../../site-frame/TokenPage';
import type { SigningRecord } from '../signature-records';

const INVALID = 'This signing link is not valid';

export async function callSigning(token: string, { path = '', ...call }: LinkCall & { path?: string }) {
  if (token === NO_TOKEN) throw new ApiError(404, INVALID);
  return callLink(`/sign/${encodeURIComponent(token)}${path}`, call);
}

export const getSigningRecord = async (token: string): Promise<SigningRecord> =>
  (await callSigning(token, { failureText: INVALID })).json().catch(answerLost);

export type OpenedLink = SigningRecord | 'not_your_turn';

export const openSigningLink = (token: string): Promise<OpenedLink> =>
  getSigningRecord(token).catch((failure) =>
    failure instanceof ApiError && failure.status === 409 ? ('not_your_turn' as const) : Promise.reject(failure),
  );
