import { formatInvoiceMoney } from './currencies';
import type { PlatformInvoice } from './invoice';
import { isUnpaid } from './unpaid';

/** "$2,000.00 left", once a part of the amount has been paid and until the rest has. */
export function leftOf(amount: number, balance: number, currency?: string | null) {
  const left = formatInvoiceMoney(balance, currency);
  // A balance that shows as nothing is no debt to a reader.
  return balance > 0 && balance < amount && /[1-9]/.test(left) ? `${left} left` : undefined;
}

/** What a customer still owes on an invoice that is paid in part. */
export const leftToPay = (invoice: Pick<PlatformInvoice, 'amount' | 'balance' | 'currency' | 'status' | 'isIssued'>) =>
  isUnpaid(invoice) ? leftOf(invoice.amount, invoice.balance ?? invoice.amount, invoice.currency) : undefined;
