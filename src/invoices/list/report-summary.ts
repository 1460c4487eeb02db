import { type MoneyMetric, metric } from '../../kit/MetricStrip';
import { isoDay } from '../../lib/formats/due';
import { pluralize } from '../../lib/formats/plural';
import type { PlatformInvoice } from '../../state/invoice';
import { isUnpaid } from '../../state/unpaid';
import { isBilled, receivablesSummary } from '../receivables-summary';

type Row = Pick<PlatformInvoice, 'amount' | 'balance' | 'status' | 'isIssued' | 'dueDate'>;

export const invoiceCount = (count: number) => pluralize(count, 'invoice');

/** The server has no status for a late invoice, so the due date decides too. */
const isPastDue = (row: Row, today: string) =>
  row.status === 'Overdue' || (isUnpaid(row) && (isoDay(row.dueDate) ?? today) < today);

/** The four cards of the status report. */
export function reportSummary(rows: readonly Row[], today: string): MoneyMetric[] {
  const { outstanding, confirmed } = receivablesSummary(rows);
  const billed = rows.filter(isBilled);
  // What is open and what was paid can make more than the invoice, because customers also pay too much.
  const totalBilled = billed.reduce((total, { amount }) => total + amount, 0);
  const late = rows.filter((row) => isPastDue(row, today));
  return [
    metric('Total billed', totalBilled, invoiceCount(billed.length), ['Billed', 'neutral'], ['None', 'neutral']),
    metric('Outstanding', outstanding, 'Issued and unpaid', ['Unpaid', 'warning'], ['Clear', 'success']),
    {
      label: 'Overdue',
      amount: receivablesSummary(late).outstanding,
      ...(late.length > 0
        ? { detail: `${late.length} past due`, badge: 'Past due', badgeTone: 'warning' }
        : { detail: 'None past due', badge: 'Clear', badgeTone: 'success' }),
    },
    metric('Confirmed payments', confirmed, 'Payments recorded', ['Received', 'success'], ['None yet', 'neutral']),
  ];
}
