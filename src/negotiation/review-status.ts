import { isApproved, type Negotiation } from './review-records';

type Shown = Pick<Negotiation, 'status'> & Partial<Negotiation>;

/**
 * The version at which an accepted review stands, if it is another one than `shownId`. No answer names the accepted
 * version, and the review may have gone on to a later one since: so nobody is told which of the two was accepted.
 */
export const acceptedBeside = (review: Shown, shownId: number) =>
  isApproved(review) && review.current_file_id !== shownId
    ? review.versions?.find(({ id }) => id === review.current_file_id)
    : undefined;

/** `shownId` is the id of the version beside which the line stands. */
export function reviewStatusLine(review: Shown, shownId: number) {
  const { status, counterparty_email } = review;
  const other = acceptedBeside(review, shownId);
  if (other) {
    return `The review is at version ${other.version_number}, not at the one that is open here. Compare them before you send one for e-signature.`;
  }
  const who = counterparty_email || 'the other party';
  if (status === 'awaiting_them') return `Waiting for ${who} to review. You can close this and keep working.`;
  if (status === 'awaiting_us') return `${who} replied — review their comments or new version, then accept when ready.`;
  if (isApproved({ status })) return 'Agreement accepted. You can send it for e-signature when ready.';
  return (status ?? '').replaceAll('_', ' ');
}

export function reviewHeading(review: Negotiation, shownId: number) {
  const { status } = review;
  if (acceptedBeside(review, shownId)) return 'Accepted, maybe in another version';
  if (status === 'awaiting_us') return 'Their turn is done';
  if (status === 'awaiting_them') return 'Waiting on them';
  return isApproved({ status }) ? 'Accepted' : 'Ask for review';
}
