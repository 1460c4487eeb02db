/*
 * Turns the status of a document or signer, and the expiry of a signing link, into display text
 * and pill tones. Documents and signers have separate tables because one status can mean different
 * things: `pending` is "Awaiting signature" for a document but "Pending — not sent yet" for a
 * signer.
 */
import type { PillTone } from '../kit/StatusPill';

type Status = string | null | undefined;
/**
 * A Map finds only its own rows, and its wide key type lets null and undefined be looked up
 * without a check.
 */
const table = (rows: Record<string, [label: string, tone: PillTone]>) =>
  new Map<Status, [string, PillTone]>(Object.entries(rows));

const OF_DOCUMENT = table({
  signed: ['Signed', 'success'],
  opened: ['Opened, not signed', 'info'],
  pending: ['Awaiting signature', 'warning'],
  declined: ['Declined', 'danger'],
  voided: ['Voided', 'neutral'],
});

const OF_SIGNER = table({
  signed: ['Signed', 'success'],
  declined: ['Declined', 'danger'],
  awaiting: ['Sent — awaiting signature', 'warning'],
  pending: ['Pending — not sent yet', 'neutral'],
  opened: ['Opened', 'warning'],
});

/** Empty for a document that was never sent. */
export const signatureStatusLabel = (status: Status) => OF_DOCUMENT.get(status)?.[0] ?? '';
export const signatureStatusTone = (status: Status) => OF_DOCUMENT.get(status)?.[1] ?? 'neutral';

/**
 * A status without a row is shown as it came; only null and undefined become empty.
 */
export const signatureSignerStatusLabel = (status: Status) => OF_SIGNER.get(status)?.[0] ?? status ?? '';
export const signatureSignerStatusTone = (status: Status) => OF_SIGNER.get(status)?.[1] ?? 'neutral';

export function signingLinkExpiry(expiresAt: string | null | undefined, now = Date.now()) {
  const time = Date.parse(expiresAt ?? '');
  // Covers a missing date too, since the empty string does not parse.
  if (Number.isNaN(time)) return undefined;
  const expired = time <= now;
  const day = new Date(time).toLocaleDateString(undefined, { month: 'short', day: 'numeric' });
  return { text: `${expired ? 'Link expired' : 'Link expires'} ${day}`, expired };
}
