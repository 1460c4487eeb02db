import { formatDate } from '../lib/formats/dates';
import { localToday } from '../lib/formats/now';
import { paymentTermsOffsetFromLabel } from '../state/payment-terms';
import type { InvoiceRecord } from './invoice-record';

type Due = Pick<InvoiceRecord, 'due_date' | 'terms'>;

const isDueOnReceipt = ({ terms }: Due) => paymentTermsOffsetFromLabel((terms ?? '').replaceAll('_', ' ')) === 0;

/** Whether an invoice would be overdue as it goes out. "Due on receipt" never is: its day is the one on which it does. */
export const isDueDatePassed = (invoice: Due, today = localToday()) =>
  Boolean(invoice.due_date && invoice.due_date < today) && !isDueOnReceipt(invoice);

/** The due date with which a draft goes out today. A date that has passed is refused: all reminders would be skipped. */
export function dueDateGoingOut(invoice: Due, today = localToday()) {
  const { due_date } = invoice;
  if (isDueDatePassed(invoice, today)) {
    throw new Error(`The due date, ${formatDate(due_date)}, has passed. Choose a later one, then submit the invoice.`);
  }
  return due_date && due_date < today ? today : due_date;
}
