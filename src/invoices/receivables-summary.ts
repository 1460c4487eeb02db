import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';
import { OPEN_INVOICE_STATUSES } from './invoice-rules';

type Row = Pick<PlatformInvoice, 'amount' | 'balance' | 'status'>;

/** An issued invoice can be paid in part: the server then still calls it "Sent", and only its balance tells. */
const ISSUED: InvoiceStatus[] = [...OPEN_INVOICE_STATUSES, 'Paid', 'Closed'];
const UNBILLED: InvoiceStatus[] = ['Needs Invoice', 'Scheduled', 'Draft', 'In review', 'Changes requested', 'Approved'];
const SETTLED: InvoiceStatus[] = ['Paid', 'Void', 'Closed'];

const openAmount = ({ amount, balance, status }: Row) => balance ?? (status && SETTLED.includes(status) ? 0 : amount);

/** Sums up what customers owe, what they have paid, and what has not been invoiced yet. */
export function receivablesSummary(rows: readonly Row[]) {
  const sum = (statuses: InvoiceStatus[], value: (row: Row) => number) =>
    rows.reduce((total, row) => (row.status && statuses.includes(row.status) ? total + value(row) : total), 0);
  return {
    outstanding: sum(OPEN_INVOICE_STATUSES, openAmount),
    confirmed: sum(ISSUED, (row) => Math.max(0, row.amount - openAmount(row))),
    unbilled: sum(UNBILLED, (row) => row.amount),
  };
}
