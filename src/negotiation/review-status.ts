import { isApproved, type Negotiation } from './review-records';

type Shown = Pick<Negotiation, 'status'> & Partial<Negotiation>;

/** The accepted version, if it is another one than the page shows. */
export const acceptedElsewhere = ({ status, current_file_id, versions }: Shown, shownId: number) =>
  isApproved({ status }) && current_file_id !== shownId && versions?.find(({ id }) => id === current_file_id);

/** `shownId` is the id of the version beside which the line stands. */
export function reviewStatusLine(review: Shown, shownId: number) {
  const { status, counterparty_email } = review;
  const accepted = acceptedElsewhere(review, shownId);
  if (accepted) return `Version ${accepted.version_number} was accepted, not the one that is open here.`;
  const who = counterparty_email || 'the other party';
  if (status === 'awaiting_them') return `Waiting for ${who} to review. You can close this and keep working.`;
  if (status === 'awaiting_us') return `${who} replied — review their comments or new version, then accept when ready.`;
  if (isApproved({ status })) return 'Agreement accepted. You can send it for e-signature when ready.';
  return (status ?? '').replaceAll('_', ' ');
}

export function reviewHeading(review: Negotiation, shownId: number) {
  const { status } = review;
  if (acceptedElsewhere(review, shownId)) return 'Another version was accepted';
  if (status === 'awaiting_us') return 'Their turn is done';
  if (status === 'awaiting_them') return 'Waiting on them';
  return isApproved({ status }) ? 'Accepted' : 'Ask for review';
}
