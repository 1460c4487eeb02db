import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';
import { OPEN_INVOICE_STATUSES } from './invoice-rules';

type Row = Pick<PlatformInvoice, 'amount' | 'balance' | 'status'>;

const CONFIRMED: InvoiceStatus[] = ['Paid', 'Partially Paid', 'Closed'];
const UNBILLED: InvoiceStatus[] = ['Needs Invoice', 'Scheduled', 'Draft', 'In review', 'Changes requested', 'Approved'];
const SETTLED: InvoiceStatus[] = ['Paid', 'Void', 'Closed'];

const openAmount = ({ amount, balance, status }: Row) => balance ?? (status && SETTLED.includes(status) ? 0 : amount);

/** Sums up what customers owe, what they have paid, and what has not been invoiced yet. */
export function receivablesSummary(rows: Row[]) {
  const sum = (statuses: InvoiceStatus[], value: (row: Row) => number) =>
    rows.reduce((total, row) => (row.status && statuses.includes(row.status) ? total + value(row) : total), 0);
  return {
    outstanding: sum(OPEN_INVOICE_STATUSES, openAmount),
    confirmed: sum(CONFIRMED, (row) => Math.max(0, row.amount - openAmount(row))),
    unbilled: sum(UNBILLED, (row) => row.amount),
  };
}
