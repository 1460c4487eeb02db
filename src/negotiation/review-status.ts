import { isApproved, type Negotiation } from './review-records';

export function reviewStatusLine({ status, counterparty_email }: Pick<Negotiation, 'status' | 'counterparty_email'>) {
  const who = counterparty_email || 'the other party';
  if (status === 'awaiting_them') return `Waiting for ${who} to review. You can close this and keep working.`;
  if (status === 'awaiting_us') return `${who} replied — review their comments or new version, then accept when ready.`;
  if (isApproved({ status })) return 'Agreement accepted. You can send it for e-signature when ready.';
  return (status ?? '').replaceAll('_', ' ');
}

export function reviewHeading({ status }: Negotiation) {
  if (status === 'awaiting_us') return 'Their turn is done';
  if (status === 'awaiting_them') return 'Waiting on them';
  return isApproved({ status }) ? 'Accepted' : 'Ask for review';
}
