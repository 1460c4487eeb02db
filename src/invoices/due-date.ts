import { formatDate, localIsoDate } from '../lib/formats/dates';
import { localToday } from '../lib/formats/now';
import { addCalendarDays, paymentTermsOffsetFromLabel } from '../state/payment-terms';
import type { InvoiceRecord } from './invoice-record';

type Due = Pick<InvoiceRecord, 'due_date' | 'terms'>;

const daysToPay = ({ terms }: Due) => paymentTermsOffsetFromLabel((terms ?? '').replaceAll('_', ' '));

/** Whether an invoice would be overdue as it goes out. "Due on receipt" never is: its day is the one on which it does. */
export const isDueDatePassed = (invoice: Due, today = localToday()) =>
  Boolean(invoice.due_date && invoice.due_date < today) && daysToPay(invoice) > 0;

/**
 * The due date with which a draft goes out today. One without a due date gets it from its terms, as nothing reminds of
 * an invoice that is never due. A date that has passed is refused: all reminders would be skipped.
 */
export function dueDateGoingOut(invoice: Due, now = new Date()) {
  const today = localIsoDate(now);
  const { due_date } = invoice;
  if (!due_date) return localIsoDate(addCalendarDays(now, daysToPay(invoice)));
  if (due_date >= today) return due_date;
  if (isDueDatePassed(invoice, today)) {
    throw new Error(`The due date, ${formatDate(due_date)}, has passed. Choose a later one, then submit the invoice.`);
  }
  return today;
}
