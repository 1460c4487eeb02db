import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import {
  actOnExpenseReport,
  checkExpenseReport,
  type ExpenseAction,
  type ExpenseMarkPaidRequest,
  type ExpenseOutcome,
  markExpenseReportPaid,
} from '../expense-api';
import type { ExpenseReport } from '../expense-report';

function recordedText({ qbo_bill_doc_number, qbo_bill_id }: ExpenseReport) {
  const bill = qbo_bill_doc_number || qbo_bill_id;
  return bill ? `Recorded in QuickBooks as Bill ${bill}` : 'Recorded in QuickBooks';
}

// A report does not say how it was paid: somebody else may have done it in another way.
const IS_PAID = 'This report is paid.';

const DONE: Record<ExpenseAction, (report: ExpenseOutcome) => string> = {
  approve({ status, approvers, number }) {
    if (status !== 'awaiting_approval') return 'Expense report approved';
    return `You approved ${number}. It now waits for ${approvers?.join(', ') || 'the next approver'}.`;
  },
  'request-changes': () => 'Sent back for changes',
  reject: () => 'Expense report rejected',
  'skip-approval': () => 'Approved for local testing. No payment was sent.',
  pay({ status, found }) {
    if (status !== 'paid') return 'Payment started';
    return found ? IS_PAID : 'Reimbursement sent';
  },
  'quickbooks-bill': recordedText,
};

function markedPaidText({ found }: ExpenseOutcome, isMailWanted: boolean) {
  if (!isMailWanted) return found ? IS_PAID : 'Marked as paid';
  if (!found) return 'Marked as paid · claimant notified';
  if (found.isMailed) return `${IS_PAID} The claimant was notified.`;
  return `${IS_PAID} ${found.reason ?? 'Ask the claimant whether the email arrived.'}`;
}

type ReportActionsInputs = {
  report: ExpenseReport;
  getToken: TokenGetter;
  onToast: ShowNotice;
  /** Gets the report after an action, or as it is now if it has changed since it was shown. */
  showReport: (now: ExpenseReport) => void;
  onDone: () => void;
};

/** Runs a report's actions one at a time, so that it can't be paid twice, or paid and also marked paid. */
export function useReportActions({ report, getToken, onToast, showReport, onDone }: ReportActionsInputs) {
  const { busyWith, save } = useSaving<ExpenseAction | 'mark-paid'>();

  const run = (
    button: ExpenseAction | 'mark-paid',
    send: () => Promise<ExpenseOutcome>,
    textOf: (outcome: ExpenseOutcome) => string,
  ) =>
    save(async () => {
      try {
        await checkExpenseReport(report, getToken, showReport);
        const outcome = await send();
        const { found, ...changed } = outcome;
        showReport(changed);
        onDone();
        onToast(textOf(outcome));
      } catch (failure) {
        onToast(describeApiError(failure), 'error');
      }
    }, button);
  return {
    running: busyWith,
    act: (action: ExpenseAction) => run(action, () => actOnExpenseReport(report, action, getToken), DONE[action]),
    markPaid: (request: ExpenseMarkPaidRequest) =>
      run(
        'mark-paid',
        () => markExpenseReportPaid(report.id, request, getToken),
        (outcome) => markedPaidText(outcome, request.email_claimant),
      ),
  };
}
export type ReportActions = ReturnType<typeof useReportActions>;
