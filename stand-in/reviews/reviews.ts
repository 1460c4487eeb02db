import { randomUUID } from 'node:crypto';
import type { Negotiation, ReviewComment, ReviewVersion } from '../../src/negotiation/review-records.ts';
import type { Business } from '../data/business.ts';
import { kept } from '../data/kept.ts';
import type { Person } from '../data/people.ts';
import { type KeptFile, versionsOf } from '../files/store.ts';

export type KeptReview = Pick<Negotiation, 'id' | 'status' | 'ball'> &
  Record<'token' | 'counterparty_email' | 'counterparty_name' | 'message', string> & {
    /** The version with which the review began. The other party never sees earlier ones. */
    first: KeptFile;
    /** The version that was approved. A later one was never part of the review. */
    approved?: KeptFile;
    askedBy: Person;
    comments: ReviewComment[];
  };

export const reviewsOf = kept((_: Business): KeptReview[] => []);

/** A link's token begins with the id of the organization. */
export const newReviewToken = (organizationId: number) => `${organizationId}-${randomUUID()}`;

/** The review of a document that has not been ended. All versions share it. */
export const reviewOf = (business: Business, file: KeptFile) =>
  reviewsOf(business).find(
    ({ first, status }) => first.version_group_id === file.version_group_id && status !== 'closed',
  );

/** The versions under review, newest first. */
export const filesInPlay = (business: Business, { first, approved }: KeptReview) =>
  versionsOf(business, first).filter(
    ({ version_number }) =>
      version_number >= first.version_number && version_number <= (approved?.version_number ?? version_number),
  );

export const showVersions = (business: Business, review: KeptReview): ReviewVersion[] =>
  filesInPlay(business, review).map(({ id, version_number, created_at, uploaded_by, filename }) => ({
    id,
    version_number,
    created_at,
    filename,
    actor: uploaded_by,
  }));

export function approve(business: Business, review: KeptReview, status: 'accepted' | 'ready_to_sign') {
  review.approved = filesInPlay(business, review)[0];
  review.status = status;
}

export function giveTurn(review: KeptReview, ball: KeptReview['ball']) {
  review.ball = ball;
  review.status = `awaiting_${ball}`;
}
