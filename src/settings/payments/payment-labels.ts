/*
 * Turns the state of Stripe accounts into the words and pill tones that the payments cards show.
 * The functions are pure, and the order of their checks decides which state wins when several hold
 * at once.
 */
import type { StripeAccount, StripeNoticeId, StripeRecipient, StripeStatus } from '../../connections/stripe-api';
import type { PillTone } from '../../kit/StatusPill';

export type Pill = { label: string; tone: PillTone };

const STRIPE_NOTICE_TEXT: Record<StripeNoticeId, string> = {
  bank: 'The bank cannot be used for payouts. Open Stripe again and connect one that can.',
  identity: 'Stripe needs another look at the name, SSN, or identity document.',
  document: 'Stripe asked for another document. Open the Stripe form again and finish verification.',
  review:
    'Stripe is still reviewing this company. Invoices can still be sent. The pay link stays off until charges and payouts are on.',
};

/**
 * Notices may be missing or null, which gives an empty list. An id without a text falls back to
 * the document text, and the set drops repeated texts, so two unknown ids yield one sentence.
 */
export const noticeTexts = (notices?: StripeNoticeId[] | null) => [
  ...new Set(notices?.map((id) => STRIPE_NOTICE_TEXT[id] ?? STRIPE_NOTICE_TEXT.document)),
];

const CHECKING: Pill = { label: 'Checking…', tone: 'neutral' };
const CONNECTED: Pill = { label: 'Connected', tone: 'success' };
const NOT_CONNECTED: Pill = { label: 'Not connected', tone: 'neutral' };
const NO_BANK: Pill = { label: 'Bank not connected', tone: 'warning' };
const READY: Pill = { label: 'Ready', tone: 'success' };
const NEEDS_ATTENTION: Pill = { label: 'Needs attention', tone: 'warning' };

/**
 * Checking hides even a ready account. One that is connected but not ready is reported as lacking
 * a bank.
 */
export function recipientPill(recipient: StripeRecipient | undefined, isChecking: boolean): Pill {
  if (!recipient || isChecking) return CHECKING;
  if (recipient.ready) return CONNECTED;
  return recipient.connected ? NO_BANK : NOT_CONNECTED;
}

export function recipientRowPill({ ready, notices }: StripeRecipient, isChecking: boolean): Pill {
  if (isChecking) return CHECKING;
  if (ready) return READY;
  // A bank notice outranks others: identity alone gives "Needs attention", but identity with bank,
  // or no notice at all, gives "Bank not connected".
  return notices?.length && !notices.includes('bank') ? NEEDS_ATTENTION : NO_BANK;
}

/** What is missing from an unfinished account. `paid` names what the account is meant to receive. */
export function recipientSetupHint({ notices }: StripeRecipient, paid: 'Bills' | 'Reimbursements') {
  // Tested first, so a recipient with both bank and identity notices is told about the bank.
  if (notices?.includes('bank')) {
    return `Finish in Stripe and add a bank account. ${paid} cannot be paid until a bank is connected.`;
  }
  if (notices?.some((id) => id === 'identity' || id === 'document')) {
    return 'Stripe still needs identity details. Open Stripe and finish what’s asked.';
  }
  return `Finish connecting your bank in Stripe. ${paid} cannot be paid until this is ready.`;
}

const hasTrouble = ({ payout_failed, notices }: StripeAccount) => payout_failed || Boolean(notices?.length);

export function accountOpenLabel(account: StripeAccount) {
  if (!account.ready) return 'Continue setup';
  return hasTrouble(account) ? 'Update in Stripe' : 'Open Stripe';
}

/**
 * A ready account stays "Ready" even with notices; `accountOpenLabel` then shows the trouble as
 * "Update in Stripe".
 */
export function accountPill(account: StripeAccount): Pill {
  if (account.ready) return READY;
  return hasTrouble(account) ? NEEDS_ATTENTION : { label: 'Setup in progress', tone: 'neutral' };
}

export function statusPill({ ready, accounts }: StripeStatus): Pill {
  if (ready) return CONNECTED;
  return accounts.length > 0 ? { label: 'Setup in progress', tone: 'warning' } : NOT_CONNECTED;
}

/**
 * Checks length only: " 123456 " passes and "12345" does not.
 */
export const isWholeCode = (code: string) => code.trim().length >= 6;
