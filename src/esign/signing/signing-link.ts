/*
 * Sends the requests of a signing link and turns answers into signing records, with one place that
 * builds the address and one that reads the record.
 */
import { ApiError } from '../../lib/requests/api-error';
import { answerLost, callLink, type LinkCall } from '../../lib/requests/link-call';
import { NO_TOKEN } from '../../site-frame/TokenPage';
import { type SigningRecord, type WithSparseDocuments, withDocuments } from '../signature-records';

const INVALID = 'This signing link is not valid';

export async function callSigning(token: string, { path = '', ...call }: LinkCall & { path?: string }) {
  // Without a token, no request is made and the caller gets an ordinary 404 failure.
  if (token === NO_TOKEN) throw new ApiError(404, INVALID);
  return callLink(`/sign/${encodeURIComponent(token)}${path}`, call);
}

export async function readSigningRecord(answer: Response): Promise<SigningRecord> {
  const record: WithSparseDocuments<SigningRecord> = await answer.json().catch(answerLost);
  return withDocuments(record);
}

export const getSigningRecord = async (token: string) =>
  readSigningRecord(await callSigning(token, { failureText: INVALID }));

export type OpenedLink = SigningRecord | 'not_your_turn';

export async function openSigningLink(token: string): Promise<OpenedLink> {
  try {
    return await getSigningRecord(token);
  } catch (failure) {
    // Status 409 becomes a result that the caller can show. Any other failure is thrown on.
    if (failure instanceof ApiError && failure.status === 409) return 'not_your_turn';
    throw failure;
  }
}
