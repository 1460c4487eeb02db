import { apiGet, apiPost, apiPostForm, type TokenGetter } from '../lib/requests/api';
import { apiChange, ifThere } from '../lib/requests/writes';
import { type DocumentSummary, isApproved, type Negotiation, type ReviewAnswer, reviewOf } from './review-records';
import { commentOnce, uploadForm, uploadOnce } from './review-writes';

type ReviewRequest = { email: string; name: string; message: string; subject: string; notify: boolean };

type Answer = ReviewAnswer<Negotiation>;

const reviewPath = (fileId: number) => `/files/${fileId}/negotiate`;

/** Gives null when the file has no review. */
export async function getNegotiate(fileId: number, getToken: TokenGetter): Promise<Negotiation | null> {
  const review = await ifThere(apiGet<Answer | null | undefined>(reviewPath(fileId), getToken));
  return review?.id ? reviewOf(review) : null;
}

/** Starts a review, or mails a fresh link to a running one. */
export const startNegotiate = async (fileId: number, request: ReviewRequest, getToken: TokenGetter) =>
  reviewOf(await apiPost<Answer>(reviewPath(fileId), request, getToken));

/**
 * Reads the review as it is now. Rejects when the other party has sent a draft that was not shown: nobody accepts it
 * unread, or covers it.
 */
export async function demandShownDraft(fileId: number, shown: Negotiation | null, getToken: TokenGetter) {
  const now = await getNegotiate(fileId, getToken);
  if (shown?.current_file_id && now?.current_file_id && now.current_file_id !== shown.current_file_id) {
    throw new Error('There is a newer draft of this agreement. Refresh the review to read it first.');
  }
  return now;
}

export async function acceptNegotiate(fileId: number, getToken: TokenGetter) {
  const answer = await apiChange<Answer | null>('POST', `${reviewPath(fileId)}/accept`, {}, getToken, {
    read: () => getNegotiate(fileId, getToken),
    isDone: (review) => review !== null && isApproved(review),
  });
  return answer && reviewOf(answer);
}

export const closeNegotiate = (fileId: number, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `${reviewPath(fileId)}/close`, {}, getToken, {
    read: () => getNegotiate(fileId, getToken),
    isDone: (review) => review === null || review.status === 'closed',
  });

export function commentNegotiate(fileId: number, body: string, getToken: TokenGetter) {
  const path = `${reviewPath(fileId)}/comments`;
  const send = async () => reviewOf(await apiPost<Answer>(path, { body }, getToken));
  return commentOnce({ path, read: () => getNegotiate(fileId, getToken), send }, body, getToken);
}

export function uploadNegotiateVersion(fileId: number, file: File, getToken: TokenGetter) {
  const path = `${reviewPath(fileId)}/files`;
  const send = async () => reviewOf(await apiPostForm<Answer>(path, uploadForm(file), getToken));
  return uploadOnce({ path, read: () => getNegotiate(fileId, getToken), send }, file, getToken);
}

export const getDocumentSummary = (fileId: number, getToken: TokenGetter) =>
  apiGet<DocumentSummary>(`/files/${fileId}/summary`, getToken);

export const refreshDocumentSummary = (fileId: number, getToken: TokenGetter) =>
  apiPost<DocumentSummary>(`/files/${fileId}/summary`, {}, getToken);
