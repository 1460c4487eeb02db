import { type MoneyMetric, metric } from '../../kit/MetricStrip';
import { isoDay } from '../../lib/formats/due';
import { pluralize } from '../../lib/formats/plural';
import type { PlatformInvoice } from '../../state/invoice';
import { OPEN_INVOICE_STATUSES } from '../invoice-rules';
import { receivablesSummary } from '../receivables-summary';

type Row = Pick<PlatformInvoice, 'amount' | 'balance' | 'status' | 'dueDate'>;

export const invoiceCount = (count: number) => pluralize(count, 'invoice');

/** The server has no status for a late invoice, so the due date decides too. */
const isPastDue = ({ status, dueDate }: Row, today: string) =>
  status === 'Overdue' ||
  (status !== undefined && OPEN_INVOICE_STATUSES.includes(status) && (isoDay(dueDate) ?? today) < today);

/** The four cards of the status report. */
export function reportSummary(rows: readonly Row[], today: string): MoneyMetric[] {
  const billed = rows.reduce((sum, { status, amount }) => (status === 'Void' ? sum : sum + amount), 0);
  const { outstanding, confirmed } = receivablesSummary(rows);
  const late = rows.filter((row) => isPastDue(row, today));
  return [
    metric('Total billed', billed, invoiceCount(rows.length), ['Billed', 'neutral'], ['None', 'neutral']),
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
