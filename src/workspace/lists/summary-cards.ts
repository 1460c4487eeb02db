import { UNPAID_BILL_STATUSES } from '../../bills/bill-rules';
import { sumsInOneCurrency } from '../../invoices/one-currency';
import { receivablesSummary } from '../../invoices/receivables-summary';
import { metric } from '../../kit/MetricStrip';
import type { BillStatus } from '../../state/bill';
import type { PlatformInvoice } from '../../state/invoice';
import { derived } from '../derived';
import { billsShown, invoicesShown, usualCurrency } from './shown';

function invoiceCards(invoices: PlatformInvoice[]) {
  const { outstanding, confirmed, unbilled } = receivablesSummary(invoices);
  return [
    metric('Outstanding invoices', outstanding, 'Issued and unpaid', ['Unpaid', 'warning'], ['Clear', 'success']),
    metric('Confirmed payments', confirmed, 'Payments recorded', ['Received', 'success'], ['None yet', 'neutral']),
    metric('Not yet invoiced', unbilled, 'Drafts and scheduled work', ['In draft', 'info'], ['None', 'neutral']),
  ];
}

export const invoiceTotals = derived([invoicesShown, usualCurrency], (invoices, usual) =>
  sumsInOneCurrency(invoices, usual, invoiceCards),
);

export const billSummaryCards = derived([billsShown], (bills) => {
  const sum = (...statuses: BillStatus[]) =>
    bills.reduce((total, { status, amount }) => (status && statuses.includes(status) ? total + amount : total), 0);
  const unpaid = sum(...UNPAID_BILL_STATUSES);
  const ready = sum('Ready to Pay', 'Scheduled');
  return [
    metric('Unpaid bills', unpaid, 'Received and not yet paid', ['To pay', 'warning'], ['Clear', 'success']),
    metric('Ready to pay', ready, 'Approved, waiting for payment', ['Approved', 'info'], ['None', 'neutral']),
    metric('Paid bills', sum('Paid'), 'Payments made', ['Paid', 'success'], ['None yet', 'neutral']),
  ];
});
