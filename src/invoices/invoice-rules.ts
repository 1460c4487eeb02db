import { joinParts } from '../lib/formats/names';
import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';

/** The statuses of an invoice that is waiting for payment. */
export const OPEN_INVOICE_STATUSES: InvoiceStatus[] = ['Sent', 'Viewed', 'Due Soon', 'Overdue', 'Partially Paid'];

/** Whether a customer has yet to pay an invoice, however it was handed over. */
export const isUnpaid = ({ status, isIssued }: Pick<PlatformInvoice, 'status' | 'isIssued'>) =>
  isIssued || (status !== undefined && OPEN_INVOICE_STATUSES.includes(status));

/** An invoice's title: its milestone and its note, without repetition. */
export function invoiceDisplayTitle(
  { milestoneName = '', notes = '' }: Pick<PlatformInvoice, 'milestoneName' | 'notes'> = {},
  fallback = '',
): string {
  const milestone = milestoneName.trim();
  const note = notes.trim().replace(/^Scheduled from milestone:\s*(?=\S)/i, '');
  const repeats = milestone !== '' && (milestone.includes(note) || note.includes(milestone));
  const title = joinParts([milestone, repeats ? '' : note]);
  if (title) return title;
  return ['', 'Draft', 'Draft invoice'].includes(fallback) ? 'Invoice' : fallback;
}
