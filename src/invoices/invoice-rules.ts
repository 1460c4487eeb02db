import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';

/** What an invoice can be while it waits for payment. */
export const OPEN_INVOICE_STATUSES: InvoiceStatus[] = ['Sent', 'Viewed', 'Due Soon', 'Overdue', 'Partially Paid'];

/** What an invoice is about: its milestone and its note, each said once. */
export function invoiceDisplayTitle(
  { milestoneName = '', notes = '' }: Pick<PlatformInvoice, 'milestoneName' | 'notes'> = {},
  fallback = '',
): string {
  const milestone = milestoneName.trim();
  const note = notes.trim().replace(/^Scheduled from milestone:\s*(?=\S)/i, '');
  const repeats = milestone !== '' && (milestone.includes(note) || note.includes(milestone));
  const title = [milestone, repeats ? '' : note].filter(Boolean).join(' · ');
  if (title) return title;
  return ['', 'Draft', 'Draft invoice'].includes(fallback) ? 'Invoice' : fallback;
}
