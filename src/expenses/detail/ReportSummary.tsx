import { useAuth } from '../../auth/AuthProvider';
import { quickBooksRecordedBillLink } from '../../connections/quickbooks-bill-link';
import { buttonClass, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { ExternalLinkIcon } from '../../kit/icons';
import { Note } from '../../kit/Note';
import { formatMoneyExact } from '../../lib/formats/money';
import type { WorkspaceUser } from '../../state/data';
import { may, normalizeRole, type PermissionKey } from '../../state/roles';
import { approvalStepsText } from '../../team/approval-api';
import type { ExpenseAction } from '../expense-api';
import { type ExpenseReport, isEditable, totalOf } from '../expense-report';
import type { ReportActions } from './use-report-actions';

export type ReportDialog = 'approval' | 'payment' | 'pay' | 'mark-paid' | 'skip-approval';

type ReportSummaryProps = {
  report: ExpenseReport;
  accessUser?: WorkspaceUser;
  hasChainPeople: boolean;
  actions: ReportActions;
  onDialog: (dialog: ReportDialog) => void;
  onContinueReview?: () => void;
};

const HINT = 'text-ink-2 text-xs';

const waitingText = ({ approval_steps, approvers }: ExpenseReport) =>
  approval_steps?.length
    ? approvalStepsText(approval_steps)
    : `Waiting on ${approvers?.join(', ') || 'an Administrator'}`;

const SETTLED: Record<string, string> = {
  paying: 'This report is being paid',
  paid: 'This report is paid',
  rejected: 'This report is rejected',
};

/** Only a lack of funds on the platform's own balance resolves by itself. */
const isHeldUp = ({ reimbursement_failure: why }: ExpenseReport) => Boolean(why) && !/platform balance/i.test(`${why}`);

function payingText(report: ExpenseReport) {
  if (isHeldUp(report)) return `The reimbursement has failed: ${report.reimbursement_failure}`;
  return report.reimbursement_failure
    ? 'We received the company bank payment. The claimant will be paid automatically once payout funds are available.'
    : "We received the company bank payment. Bank debits usually take a few business days to clear; we'll pay the claimant automatically when it clears.";
}

/** A report's total, and what its status lets the person do next. */
export function ReportSummary(props: ReportSummaryProps) {
  const { report, accessUser, actions, onDialog, onContinueReview } = props;
  const { status } = report;
  const { running } = actions;
  const { me } = useAuth();
  const holds = (key: PermissionKey) => accessUser !== undefined && may(key, me?.user ?? accessUser);
  const mayMarkPaid = !accessUser || holds('manage_payments');
  const maySkip = accessUser && ['Administrator', 'Finance'].includes(normalizeRole(accessUser.role));
  const isApproved = status === 'approved';
  const isPayoutBlocked = isApproved && report.can_pay && report.claimant_payouts_ready === false;
  const bill = quickBooksRecordedBillLink({
    billId: report.qbo_bill_id,
    billNumber: report.qbo_bill_doc_number,
    settled: isApproved ? undefined : (SETTLED[status] ?? 'This report is not approved yet'),
  });
  const MarkPaidButton = report.can_pay ? SecondaryButton : PrimaryButton;
  const runs = (action: ExpenseAction, label: string, atWork: string) => ({
    busy: running === action,
    disabled: running !== undefined && running !== action,
    onClick: () => actions.act(action),
    children: running === action ? atWork : label,
  });
  const opens = (dialog: ReportDialog) => ({ disabled: running !== undefined, onClick: () => onDialog(dialog) });

  return (
    <div className="grid grid-cols-1 gap-2 [overflow-wrap:anywhere] max-md:[&_:is(a,button)]:h-10">
      <div className="mb-1">
        <p className="figures font-semibold text-2xl">{formatMoneyExact(totalOf(report))}</p>
        <p className="text-ink-2">{report.claimant_email}</p>
      </div>
      {isEditable(report) && onContinueReview && (
        <>
          <PrimaryButton onClick={onContinueReview}>Continue review</PrimaryButton>
          <p className={HINT}>Confirm receipts and create the Excel form when you are ready.</p>
        </>
      )}
      {status === 'awaiting_approval' && <Note>{waitingText(report)}</Note>}
      {report.can_decide && (
        <div className="grid grid-cols-2 gap-2">
          <PrimaryButton className="col-span-2" {...runs('approve', 'Approve', 'Approving…')} />
          <SecondaryButton {...runs('request-changes', 'Request changes', 'Sending back…')} />
          <SecondaryButton {...runs('reject', 'Reject', 'Rejecting…')} />
        </div>
      )}
      {status === 'ready' && <PrimaryButton {...opens('approval')}>Notify for approval</PrimaryButton>}
      {status === 'awaiting_approval' && (
        <SecondaryButton {...opens('approval')}>
          {props.hasChainPeople ? 'Resend request' : 'Notify more approvers'}
        </SecondaryButton>
      )}
      {status === 'ready' && report.approval_bypass_available && maySkip && (
        <SecondaryButton {...opens('skip-approval')}>Skip Approval (Test Only)</SecondaryButton>
      )}
      {isApproved && (mayMarkPaid || holds('manage_bills')) && (
        <SecondaryButton {...opens('payment')}>Notify for payment</SecondaryButton>
      )}
      {isPayoutBlocked && <BankMissing report={report} mayMarkPaid={mayMarkPaid} />}
      {isApproved && report.can_pay && (
        <PrimaryButton {...opens('pay')} busy={running === 'pay'} disabled={isPayoutBlocked || running !== undefined}>
          {running === 'pay' ? 'Paying…' : 'Pay'}
        </PrimaryButton>
      )}
      {isPayoutBlocked && <p className={HINT}>Pay turns on once their bank is ready.</p>}
      {isApproved && mayMarkPaid && <MarkPaidButton {...opens('mark-paid')}>Mark as paid</MarkPaidButton>}
      {status === 'paying' && <Note tone={isHeldUp(report) ? 'warning' : undefined}>{payingText(report)}</Note>}
      {status === 'paying' && report.reimbursement_retryable && (
        <SecondaryButton {...opens('pay')} busy={running === 'pay'}>
          {running === 'pay' ? 'Working…' : 'Retry if this is stuck'}
        </SecondaryButton>
      )}
      {bill && (
        <>
          <Note tone="success">
            Recorded in QuickBooks as Bill {bill.billNumber}. This records the expense. It does not send a payment.
          </Note>
          <p className={HINT}>{bill.instructions}</p>
          <a href={bill.href} target="_blank" rel="noreferrer" className={buttonClass('secondary')}>
            {bill.label}
            <ExternalLinkIcon size={14} />
          </a>
        </>
      )}
      {!bill && (isApproved || status === 'paid') && holds('manage_bills') && (
        <SecondaryButton {...runs('quickbooks-bill', 'Record in QuickBooks', 'Recording…')} />
      )}
    </div>
  );
}

function BankMissing({ report, mayMarkPaid }: { report: ExpenseReport; mayMarkPaid: boolean }) {
  const claimant = report.claimant_name?.trim() || 'The claimant';
  const hasStarted = report.claimant_bank_connected;
  return (
    <div role="status" aria-label="Claimant bank missing">
      <Note tone="warning">
        <strong className="block font-semibold">
          {hasStarted ? 'Bank setup not finished' : 'No bank for reimbursements'}
        </strong>
        {hasStarted
          ? `${claimant} started connecting a bank in Stripe but has not finished, so this report can't be paid through Plovrin.`
          : `${claimant} has not connected a bank for reimbursements, so this report can't be paid through Plovrin.`}
        <span className="mt-1 block">
          {mayMarkPaid
            ? 'Ask them to open Payment method → Receive reimbursed expenses, or pay them another way and use Mark as paid.'
            : 'Ask them to open Payment method → Receive reimbursed expenses.'}
        </span>
      </Note>
    </div>
  );
}
