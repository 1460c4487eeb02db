import { UNPAID_BILL_STATUSES } from '../../bills/bill-rules';
import { receivablesSummary } from '../../invoices/receivables-summary';
import type { PillTone } from '../../kit/StatusPill';
import type { BillStatus } from '../../state/bill';
import { derived } from '../derived';
import { billsShown, invoicesShown } from './shown';

type Badge = [text: string, tone: PillTone];

/** A summary card at the top of Money. `some` is the badge for a positive amount, `none` for zero. */
const card = (label: string, amount: number, detail: string, some: Badge, none: Badge) => {
  const [badge, tone] = amount > 0 ? some : none;
  return { label, amount, detail, badge, tone };
};
export type MoneySummaryCard = ReturnType<typeof card>;

export const invoiceSummaryCards = derived([invoicesShown], (invoices) => {
  const { outstanding, confirmed, unbilled } = receivablesSummary(invoices);
  return [
    card('Outstanding invoices', outstanding, 'Issued and unpaid', ['Unpaid', 'warning'], ['Clear', 'success']),
    card('Confirmed payments', confirmed, 'Payments recorded', ['Received', 'success'], ['None yet', 'neutral']),
    card('Not yet invoiced', unbilled, 'Drafts and scheduled work', ['In draft', 'info'], ['None', 'neutral']),
  ];
});

export const billSummaryCards = derived([billsShown], (bills) => {
  const sum = (...statuses: BillStatus[]) =>
    bills.reduce((total, { status, amount }) => (status && statuses.includes(status) ? total + amount : total), 0);
  const unpaid = sum(...UNPAID_BILL_STATUSES);
  const ready = sum('Ready to Pay');
  return [
    card('Unpaid bills', unpaid, 'Received and not yet paid', ['To pay', 'warning'], ['Clear', 'success']),
    card('Ready to pay', ready, 'Approved, waiting for payment', ['Approved', 'info'], ['None', 'neutral']),
    card('Paid bills', sum('Paid'), 'Payments made', ['Paid', 'success'], ['None yet', 'neutral']),
  ];
});
