import { use, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { DeleteButton } from '../../kit/Button';
import { ConfirmModal } from '../../kit/pop-ups/ConfirmModal';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { StatusPill } from '../../kit/StatusPill';
import { FailedState, LoadingState } from '../../kit/states';
import { type Load, useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { openWhenReady, saveFrom } from '../../lib/device/open-external';
import { formatMoneyExact } from '../../lib/formats/money';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { addComment, deleteComment, editComment } from '../../records/comments/comment-api';
import { listComments, toPlatformComment } from '../../records/comments/comment-list';
import { DetailCommentsPanel, useCommentDraft } from '../../records/comments/DetailCommentsPanel';
import { MentionMembersContext } from '../../records/comments/mention-members';
import { mentionedNames } from '../../records/comments/mentioned-names';
import { CopyRecordLinkButton } from '../../records/page/CopyRecordLinkButton';
import { DetailHeader } from '../../records/page/DetailHeader';
import { DetailSplitShell } from '../../records/page/DetailSplitShell';
import { ManageAccessButton } from '../../records/sharing/ManageAccessButton';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { type AccessPatch, fromApiGrants, memberIdOf, toApiGrantRecords } from '../../state/sharing';
import { getRawApprovalChain } from '../../team/approval-chain-list';
import { ExpenseStatusPill } from '../ExpenseStatusPill';
import { getExpenseReport, listExpenseReportActivity, putExpenseReportAccess } from '../expense-api';
import { dedupeByFileId, type ExpenseReport, totalOf } from '../expense-report';
import { ExpenseActivityList } from './ExpenseActivityList';
import { MarkPaidDialog, NoticeDialog } from './NoticeDialogs';
import { chainPeopleOf } from './notice-drafts';
import { FormPreview, type ReceiptFile, ReportDocuments } from './ReportDocuments';
import { type ReportDialog, ReportSummary } from './ReportSummary';
import { useGmailSending } from './use-gmail-sending';
import { useReportActions } from './use-report-actions';

type ExpenseReportDetailProps = {
  /** Key the page by this id. */
  reportId: number;
  /** Each change of this counter loads the report again. */
  reloadToken?: number;
  getToken: TokenGetter;
  accessUser?: WorkspaceUser;
  teamMembers: TeamMember[];
  deleting?: boolean;
  onBack: () => void;
  onContinueReview?: () => void;
  /** `show` gets the report as it is now, if it has changed since it was shown. */
  onDelete?: (report: ExpenseReport, show: (now: ExpenseReport) => void) => void;
  onApprovalsChanged: () => void;
  onToast: ShowNotice;
};

/** The reads that start together with that of the report. */
function useSurroundings(id: number, getToken: TokenGetter, reloadToken?: number) {
  const comments = useLoad(() => listComments('expense_report', id, getToken), [id, getToken]);
  const activity = useLoad(() => listExpenseReportActivity(id, getToken), [id, getToken]);
  const reload = () => {
    comments.reload();
    activity.reload();
  };
  useUnseenWrites(reload);
  useOnChange(reloadToken, reload);
  return { comments, activity, gmail: useGmailSending(getToken) };
}

/** The page of one expense report: its Excel form, and the way through approval and reimbursement. */
export function ExpenseReportDetail(props: ExpenseReportDetailProps) {
  const { reportId, getToken, onBack } = props;
  const load = useLoad(() => getExpenseReport(reportId, getToken), [reportId, getToken]);
  const surroundings = useSurroundings(reportId, getToken, props.reloadToken);
  if (load.value) return <ReportPage {...props} {...surroundings} report={load.value} load={load} />;
  return (
    <div className="grid gap-3">
      <DetailHeader backLabel="Expenses" onBack={onBack} title="Expense report" />
      {load.error ? (
        <FailedState title="The report could not be loaded" why={load.error} onRetry={load.reload} />
      ) : (
        <LoadingState label="Loading…" />
      )}
    </div>
  );
}

const QUESTIONS = {
  pay: (report: ExpenseReport) => ({
    title: `Pay ${formatMoneyExact(totalOf(report))} to ${report.claimant_name.trim() || 'the claimant'}?`,
    message: 'The money goes from the company bank to the bank that they have connected for reimbursements.',
    confirmLabel: 'Pay',
    busyLabel: 'Paying…',
  }),
  'skip-approval': () => ({
    title: 'Skip Approval (Test Only)',
    message:
      'This approves the report without sending email. It is only for local testing. No payment will be sent and no QuickBooks bill will be created.',
    confirmLabel: 'Skip approval',
    busyLabel: 'Approving…',
  }),
};

type ReportPageProps = ExpenseReportDetailProps &
  ReturnType<typeof useSurroundings> & { report: ExpenseReport; load: Load<ExpenseReport> };

function ReportPage(props: ReportPageProps) {
  const { report, load, comments, activity, gmail, getToken, accessUser, teamMembers, onToast, onDelete } = props;
  const { id } = report;
  const { me } = useAuth();
  const members = use(MentionMembersContext);
  const [tab, setTab] = useState('documents');
  const [draft, setDraft] = useCommentDraft(`report ${id}`);
  const [dialog, setDialog] = useState<ReportDialog | null>(null);
  const [keptTo, setKeptTo] = useState('');
  const close = () => setDialog(null);
  // A dialog goes by the report on which it was opened.
  useOnChange(props.reloadToken, () => {
    if (!dialog) load.reload();
  });
  const chain = useLoad(report.status === 'ready' ? () => getRawApprovalChain('expense_report', getToken) : null, [id]);
  const chainPeople = chainPeopleOf(report, chain.value);
  /** An open dialog is about the step at which the report was. */
  const showReport = (now: ExpenseReport) => {
    load.put(now);
    if (now.status !== report.status) close();
  };
  const actions = useReportActions({
    report,
    getToken,
    onToast,
    showReport,
    onDone() {
      close();
      activity.reload();
      props.onApprovalsChanged();
    },
  });

  const tellFailure = (failure: unknown) => onToast(describeApiError(failure), 'error');
  // An address can be used for a while only, so each press reads the report again.
  const readNow = () => getExpenseReport(id, getToken);
  const saveForm = () =>
    readNow()
      .then((now) => saveFrom(now.workbook_download_url ?? '', `${now.number}.xlsx`))
      .catch(tellFailure);
  const onDownload = report.workbook_download_url ? saveForm : undefined;
  const openReceipt = (receipt: ReceiptFile) =>
    openWhenReady(async () => {
      const { receipts } = await readNow();
      return receipts.find(({ file_id }) => file_id === receipt.file_id)?.download_url ?? '';
    }, receipt.filename).catch(tellFailure);
  const afterComment = (request: Promise<unknown>) =>
    request.then(
      () => {
        comments.reload();
        activity.reload();
      },
      (failure) => {
        tellFailure(failure);
        throw failure;
      },
    );
  const saveAccess = (patch: AccessPatch) =>
    putExpenseReportAccess(id, patch, getToken).then(({ visibility, access }) => {
      load.put((now = report) => ({ ...now, visibility, access: toApiGrantRecords(access) }));
      onToast(visibility === 'private' ? 'Expense is private' : 'Expense is public');
    }, tellFailure);
  const afterNotice = (notice: string) => {
    onToast(notice);
    activity.reload();
    if (dialog !== 'approval') return;
    load.reload();
    props.onApprovalsChanged();
  };

  function tabBody() {
    if (tab === 'documents') {
      return <ReportDocuments report={report} onDownload={onDownload} onOpen={openReceipt} />;
    }
    if (tab === 'activity') {
      if (!activity.value) return <NotLoaded load={activity} what="activity" />;
      return <ExpenseActivityList items={activity.value} />;
    }
    if (!comments.value) return <NotLoaded load={comments} what="comments" />;
    return (
      <DetailCommentsPanel
        comments={comments.value.map((comment) => toPlatformComment(comment))}
        draft={draft}
        onDraft={setDraft}
        viewerUserId={me?.user.id}
        onSubmit={(text) =>
          afterComment(addComment('expense_report', id, text, getToken, mentionedNames(text, members)))
        }
        onEditComment={(commentId, text) =>
          afterComment(editComment(commentId, text, getToken, mentionedNames(text, members)))
        }
        onDeleteComment={(commentId) => afterComment(deleteComment(commentId, getToken))}
      />
    );
  }

  return (
    <>
      <DetailSplitShell
        backLabel="Expenses"
        onBack={props.onBack}
        title={report.number}
        subtitle={report.claimant_name}
        badge={
          <>
            <ExpenseStatusPill status={report.status} />
            {report.visibility === 'private' && <StatusPill>Private</StatusPill>}
          </>
        }
        headerAction={
          <>
            <CopyRecordLinkButton size="sm" kind="expense_report" id={id} />
            {onDelete && report.can_delete && (
              <DeleteButton size="sm" busy={props.deleting} onClick={() => onDelete(report, load.put)} />
            )}
            {accessUser && (
              <ManageAccessButton
                size="sm"
                noun="expense"
                visibility={report.visibility ?? 'public'}
                access={fromApiGrants(report.access)}
                ownerUserId={memberIdOf(report.claimant_user_id)}
                user={accessUser}
                teamMembers={teamMembers}
                onSave={saveAccess}
              />
            )}
          </>
        }
        docName={`${report.number}.xlsx`}
        onDownload={onDownload}
        preview={<FormPreview rows={report.workbook_preview} />}
        sidebarHeader={
          <ReportSummary
            report={report}
            accessUser={accessUser}
            actions={actions}
            hasChainPeople={chainPeople.length > 0}
            onDialog={setDialog}
            onContinueReview={props.onContinueReview}
          />
        }
        tabs={[
          {
            id: 'documents',
            label: 'Documents',
            count: dedupeByFileId(report.receipts).length + (report.workbook_file_id ? 1 : 0),
          },
          { id: 'comments', label: 'Comments', count: comments.value?.length || undefined },
          { id: 'activity', label: 'Activity' },
        ]}
        activeTab={tab}
        onTab={setTab}
        sidebarBody={tabBody()}
      />
      {/* The request for approval waits for the chain, whose first approver it is addressed to. */}
      {(dialog === 'payment' || (dialog === 'approval' && !chain.loading)) && (
        <NoticeDialog
          report={report}
          accessUser={accessUser}
          gmail={gmail}
          chainPeople={chainPeople}
          teamMembers={teamMembers}
          getToken={getToken}
          keptTo={keptTo}
          kind={dialog}
          isChainUnknown={chain.error !== null}
          onKeepTo={setKeptTo}
          onChanged={showReport}
          onSent={afterNotice}
          onClose={close}
        />
      )}
      {dialog === 'mark-paid' && (
        <MarkPaidDialog
          report={report}
          accessUser={accessUser}
          gmail={gmail}
          busy={actions.running === 'mark-paid'}
          onConfirm={actions.markPaid}
          onClose={close}
        />
      )}
      {(dialog === 'pay' || dialog === 'skip-approval') && (
        <ConfirmModal
          {...QUESTIONS[dialog](report)}
          tone="accent"
          busy={actions.running === dialog}
          onConfirm={() => actions.act(dialog)}
          onCancel={close}
        />
      )}
    </>
  );
}

const NotLoaded = ({ load, what }: { load: { error: string | null; reload: () => void }; what: string }) =>
  load.error ? (
    <FailedState title={`The ${what} could not be loaded`} why={load.error} onRetry={load.reload} />
  ) : (
    <LoadingState label={`Loading ${what}…`} />
  );
