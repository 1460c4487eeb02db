/*
 * Words the confirmation shown before a bill is paid: its amount, its payee and the route of the
 * money.
 */
import { asksForDirectAch } from '../bill-link/payment-note';
import { formatMoneyExact } from '../lib/formats/money';
import type { PlatformBill } from '../state/bill';

/**
 * Names that hold only spaces become empty after trimming and fall through, which is why this uses
 * || and not ??. A supplier of "  " with the contact "Vic" gives "Vic".
 */
export const payeeOf = ({ supplierName, contactName }: PlatformBill) =>
  supplierName.trim() || contactName?.trim() || 'the vendor';

/** Where "Pay" takes the money from, and where it goes. */
export const paymentRoute = (bill: PlatformBill) =>
  asksForDirectAch(bill)
    ? 'Their note asks for Direct ACH. Pay sends the money to their bank in Stripe, not to the account in the note. For that one, pay outside Plovrin and use Mark as paid.'
    : 'Finance pays this from the company bank. The vendor is paid when the debit clears.';

export const paymentQuestion = (bill: PlatformBill) => ({
  title: `Pay ${formatMoneyExact(bill.amount)} to ${payeeOf(bill)}?`,
  message: paymentRoute(bill),
  confirmLabel: 'Pay',
  tone: 'accent' as const,
});
