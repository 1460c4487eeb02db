import { apiGet, apiPost, apiPostForm, type TokenGetter } from '../lib/requests/api';
import { apiChange } from '../lib/requests/writes';
import { type DocumentSummary, isApproved, type Negotiation } from './review-records';
import { commentOnce, uploadForm, uploadOnce } from './review-writes';

type ReviewRequest = { email: string; name: string; message: string; subject: string; notify: boolean };

const reviewPath = (fileId: number) => `/files/${fileId}/negotiate`;

/** Gives null when the file has no review. */
export async function getNegotiate(fileId: number, getToken: TokenGetter): Promise<Negotiation | null> {
  const review = await apiGet<Negotiation | null | undefined>(reviewPath(fileId), getToken);
  return review?.id ? review : null;
}

/** Starts a review, or mails a fresh link to a running one. */
export const startNegotiate = (fileId: number, request: ReviewRequest, getToken: TokenGetter) =>
  apiPost<Negotiation>(reviewPath(fileId), request, getToken);

export const acceptNegotiate = (fileId: number, getToken: TokenGetter) =>
  apiChange('POST', `${reviewPath(fileId)}/accept`, {}, getToken, {
    read: () => getNegotiate(fileId, getToken),
    isDone: (review) => review !== null && isApproved(review),
  });

export const closeNegotiate = (fileId: number, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `${reviewPath(fileId)}/close`, {}, getToken, {
    read: () => getNegotiate(fileId, getToken),
    isDone: (review) => review === null || review.status === 'closed',
  });

export function commentNegotiate(fileId: number, body: string, getToken: TokenGetter) {
  const path = `${reviewPath(fileId)}/comments`;
  const send = () => apiPost<Negotiation>(path, { body }, getToken);
  return commentOnce({ path, read: () => getNegotiate(fileId, getToken), send }, body, getToken);
}

export function uploadNegotiateVersion(fileId: number, file: File, getToken: TokenGetter) {
  const path = `${reviewPath(fileId)}/files`;
  const send = () => apiPostForm<Negotiation>(path, uploadForm(file), getToken);
  return uploadOnce({ path, read: () => getNegotiate(fileId, getToken), send }, file, getToken);
}

export const getDocumentSummary = (fileId: number, getToken: TokenGetter) =>
  apiGet<DocumentSummary>(`/files/${fileId}/summary`, getToken);

export const refreshDocumentSummary = (fileId: number, getToken: TokenGetter) =>
  apiPost<DocumentSummary>(`/files/${fileId}/summary`, {}, getToken);
