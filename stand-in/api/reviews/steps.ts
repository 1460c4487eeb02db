// What both sides of a review can do.

import { isApproved } from '../../../src/negotiation/review-records.ts';
import type { Business } from '../../data/business.ts';
import { addActivity, storeVersion } from '../../files/store.ts';
import type { KeptReview } from '../../reviews/reviews.ts';
import { invalid, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import type { readUpload } from '../files/uploads.ts';

type Content = Awaited<ReturnType<typeof readUpload>>['content'];

export const reviewUrl = (c: Call, { token }: KeptReview) => new URL(`/negotiate/${token}`, c.req.url).href;

export function demandOpen(review: KeptReview) {
  if (isApproved(review)) refuse(409, 'This agreement is approved and can no longer be changed.');
}

export function addComment(business: Business, review: KeptReview, author: string, text: string) {
  demandOpen(review);
  const body = text.trim() || invalid('body', 'Value error, a comment needs a text');
  review.comments.push({ id: business.nextId(), author, body });
  addActivity(business, review.first, 'Review comment', { detail: body, actor: author });
}

export function addVersion(business: Business, review: KeptReview, uploaded_by: string, content: Content) {
  demandOpen(review);
  if (!/\.(pdf|docx?)$/i.test(content.filename)) refuse(415, 'Upload a PDF or a Word file.');
  return storeVersion(business, review.first, { ...content, uploaded_by });
}
