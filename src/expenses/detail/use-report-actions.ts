import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import {
  actOnExpenseReport,
  type ExpenseAction,
  type ExpenseMarkPaidRequest,
  markExpenseReportPaid,
} from '../expense-api';
import type { ExpenseReport } from '../expense-report';
import type {} from '../use-expense-list';

function recordedText({ qbo_bill_doc_number, qbo_bill_id }: ExpenseReport) {
  const bill = qbo_bill_doc_number || qbo_bill_id;
  return bill ? `Recorded in QuickBooks as Bill ${bill}` : 'Recorded in QuickBooks';
}

const DONE: Record<ExpenseAction, (report: ExpenseReport) => string> = {
  approve: () => 'Expense report approved',
  'request-changes': () => 'Sent back for changes',
  reject: () => 'Expense report rejected',
  'skip-approval': () => 'Approved for local testing. No payment was sent.',
  pay: ({ status }) => (status === 'paid' ? 'Reimbursement sent' : 'Payment started'),
  'quickbooks-bill': recordedText,
};

/** Runs a report's actions one at a time, so that it can't be paid twice, or paid and also marked paid. */
export function useReportActions(
  report: ExpenseReport,
  getToken: TokenGetter,
  onToast: ShowNotice,
  onChanged: (report: ExpenseReport) => void,
) {
  const { busyWith, save } = useSaving<ExpenseAction | 'mark-paid'>();
  const tell = (request: Promise<ExpenseReport>, textOf: (report: ExpenseReport) => string) =>
    request.then(
      (answer) => {
        onChanged(answer);
        onToast(textOf(answer));
      },
      (failure) => onToast(describeApiError(failure), 'error'),
    );
  return {
    running: busyWith,
    act: (action: ExpenseAction) =>
      save(() => tell(actOnExpenseReport(report, action, getToken), DONE[action]), action),
    markPaid(request: ExpenseMarkPaidRequest) {
      const text = request.email_claimant ? 'Marked as paid · claimant notified' : 'Marked as paid';
      return save(() => tell(markExpenseReportPaid(report.id, request, getToken), () => text), 'mark-paid');
    },
  };
}
export type ReportActions = ReturnType<typeof useReportActions>;
