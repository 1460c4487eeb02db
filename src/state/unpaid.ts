import type { InvoiceStatus, PlatformInvoice } from './invoice';

/** The statuses of an invoice that is waiting for payment. */
export const OPEN_INVOICE_STATUSES: InvoiceStatus[] = ['Sent', 'Viewed', 'Due Soon', 'Overdue', 'Partially Paid'];

/** Whether a customer has yet to pay an invoice, however it was handed over. */
export const isUnpaid = ({ status, isIssued }: Pick<PlatformInvoice, 'status' | 'isIssued'>) =>
  isIssued || (status !== undefined && OPEN_INVOICE_STATUSES.includes(status));
