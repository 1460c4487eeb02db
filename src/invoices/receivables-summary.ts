import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';
import { isUnpaid } from '../state/unpaid';

type Row = Pick<PlatformInvoice, 'amount' | 'balance' | 'status' | 'isIssued'>;

const UNBILLED: InvoiceStatus[] = ['Needs Invoice', 'Scheduled', 'Draft', 'In review', 'Changes requested', 'Approved'];
const SETTLED: InvoiceStatus[] = ['Paid', 'Void', 'Closed'];

const openAmount = ({ amount, balance, status }: Row) => balance ?? (status && SETTLED.includes(status) ? 0 : amount);
const isUnbilled = ({ status, isIssued }: Row) => status !== undefined && UNBILLED.includes(status) && !isIssued;

/** An issued invoice can be paid in part: the server then still calls it "Sent", and only its balance tells. */
export const isBilled = (row: Row) => isUnpaid(row) || row.status === 'Paid' || row.status === 'Closed';

/** Sums up what customers owe, what they have paid, and what has not been invoiced yet. */
export function receivablesSummary(rows: readonly Row[]) {
  const sum = (counts: (row: Row) => boolean, value: (row: Row) => number) =>
    rows.reduce((total, row) => (counts(row) ? total + value(row) : total), 0);
  return {
    outstanding: sum(isUnpaid, openAmount),
    confirmed: sum(isBilled, (row) => Math.max(0, row.amount - openAmount(row))),
    unbilled: sum(isUnbilled, (row) => row.amount),
  };
}
