import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { FileRow, FileRows } from '../../files/FileRow';
import { openStoredFile } from '../../files/file-api';
import { DeleteButton, SecondaryButton } from '../../kit/Button';
import { StatusPill } from '../../kit/StatusPill';
import { saveBlobToDevice } from '../../lib/device/save-file';
import { formatMoneyExact } from '../../lib/formats/money';
import { describeApiError } from '../../lib/requests/api-error';
import { DetailCommentsPanel, useCommentDraft } from '../../records/comments/DetailCommentsPanel';
import { CopyRecordLinkButton } from '../../records/page/CopyRecordLinkButton';
import { DetailActivityList } from '../../records/page/DetailActivityList';
import { DetailSplitShell } from '../../records/page/DetailSplitShell';
import type { RecordAction } from '../../records/record-action';
import { ManageAccessButton } from '../../records/sharing/ManageAccessButton';
import type { PlatformBill } from '../../state/bill';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { liveNumber } from '../../state/ids';
import { type AccessPatch, ownerDisplayNames } from '../../state/sharing';
import { billStatusTone } from '../BillStatusPill';
import { downloadBillPdf } from '../bill-api';
import { type BillScreenProps, hasWork, VendorName, WorkName } from '../bill-screen';
import { isApproved, isBeforeApproval } from '../bill-steps';
import { BillActions } from './BillActions';
import { BillPaper } from './BillPaper';
import { MissingBankNotice, QuickBooksRecord } from './bill-notices';
import { type BillOperations, useBillSteps } from './use-bill-steps';

type BillDetailProps = BillScreenProps &
  BillOperations & {
    bill: PlatformBill;
    onBack: () => void;
    backLabel?: string;
    onAction: (action: RecordAction) => void;
    onAddComment?: (id: string, text: string) => Promise<unknown>;
    onEditComment?: (commentId: number, text: string) => Promise<unknown>;
    onDeleteComment?: (commentId: number) => Promise<unknown>;
    /** Reports its own failure, and then rejects. */
    onSaveAccess?: (id: string, patch: AccessPatch) => Promise<unknown>;
    accessUser: WorkspaceUser;
    teamMembers: TeamMember[];
  };

/** The page of a received bill. Key it by the bill's id. */
export function BillDetail(props: BillDetailProps) {
  const { bill, onBack, backLabel = 'Bills', asVendor = false, getToken, onToast, onOpenCompany, onAddComment } = props;
  const { evidence = [], activity = [], comments = [], status } = bill;
  const { me } = useAuth();
  const [tab, setTab] = useState('documents');
  const [draft, setDraft] = useCommentDraft(`bill ${bill.id}`);
  const { takers, running, dialog } = useBillSteps(props);
  const docName = `${bill.number}.pdf`;
  const approverName = props.teamMembers.find(({ id }) => id === bill.approverUserId)?.name;
  const tellFailure = (failure: unknown) => onToast(describeApiError(failure), 'error');

  async function savePdf() {
    const place = await saveBlobToDevice(await downloadBillPdf(liveNumber(bill.id), getToken), docName);
    if (place) onToast(`Saved ${docName} to ${place}`);
  }
  const postComment = (add: NonNullable<typeof onAddComment>) => (text: string) =>
    add(bill.id, text).then(
      () => onToast('Comment added'),
      (failure) => {
        onToast('Comment could not be saved', 'error');
        throw failure;
      },
    );

  const documents =
    evidence.length === 0 ? (
      <p className="text-ink-3">No files were attached.</p>
    ) : (
      <FileRows label="Attached files">
        {evidence.map((file) => (
          <FileRow key={file.id} name={file.filename}>
            <SecondaryButton
              size="sm"
              className="max-md:tap"
              onClick={() => openStoredFile(file, getToken, true).catch(tellFailure)}
            >
              Open
            </SecondaryButton>
          </FileRow>
        ))}
      </FileRows>
    );
  return (
    <>
      <DetailSplitShell
        backLabel={backLabel}
        onBack={onBack}
        docName={docName}
        title={bill.number}
        subtitle={
          <>
            <VendorName bill={bill} onOpen={onOpenCompany} />
            {hasWork(bill) && (
              <>
                {' · '}
                <WorkName bill={bill} onOpen={props.onOpenWork} />
              </>
            )}
          </>
        }
        badge={status && <StatusPill tone={billStatusTone(status)}>{status}</StatusPill>}
        headerAction={<HeaderActions {...props} />}
        onDownload={() => savePdf().catch(tellFailure)}
        preview={<BillPaper bill={bill} onOpenCompany={onOpenCompany} />}
        sidebarHeader={
          <div className="grid grid-cols-1 gap-3 [overflow-wrap:anywhere]">
            <div className="figures">
              <p className="font-semibold text-2xl">{formatMoneyExact(bill.amount)}</p>
              <p className="text-ink-2">Due {bill.dueDate}</p>
            </div>
            {!asVendor && bill.payoutsReady !== true && (isBeforeApproval(bill) || isApproved(bill)) && (
              <MissingBankNotice bill={bill} />
            )}
            <BillActions
              bill={bill}
              asVendor={asVendor}
              approverName={approverName}
              takers={takers}
              running={running}
              onToast={onToast}
            />
            <QuickBooksRecord bill={bill} />
          </div>
        }
        tabs={[
          { id: 'documents', label: 'Documents', count: evidence.length || undefined },
          { id: 'activity', label: 'Activity', count: activity.length || undefined },
          { id: 'comments', label: 'Comments', count: comments.length || undefined },
        ]}
        activeTab={tab}
        onTab={setTab}
        sidebarBody={
          tab === 'documents' ? (
            documents
          ) : tab === 'activity' ? (
            <DetailActivityList items={activity} />
          ) : (
            <DetailCommentsPanel
              comments={comments}
              draft={draft}
              onDraft={setDraft}
              onSubmit={onAddComment && postComment(onAddComment)}
              viewerUserId={me?.user.id}
              onEditComment={props.onEditComment}
              onDeleteComment={props.onDeleteComment}
            />
          )
        }
      />
      {dialog}
    </>
  );
}

function HeaderActions({ bill, accessUser, teamMembers, onSaveAccess, onAction }: BillDetailProps) {
  const { id, ownerName, visibility, access, ownerUserId } = bill;
  const owners = ownerDisplayNames(ownerName, access);
  return (
    <>
      {ownerName && (
        <p
          title="Owners get every notification about this bill."
          className="max-w-56 truncate text-ink-3 text-xs max-lg:hidden"
        >
          {owners.length > 1 ? 'Owners' : 'Owner'} <span className="font-medium text-ink">{owners.join(', ')}</span>
        </p>
      )}
      <CopyRecordLinkButton kind="bill" id={id} size="sm" />
      {onSaveAccess && (
        <ManageAccessButton
          size="sm"
          noun="bill"
          visibility={visibility}
          access={access}
          ownerUserId={ownerUserId}
          teamMembers={teamMembers}
          user={accessUser}
          onSave={(patch) => onSaveAccess(id, patch).catch(() => {})}
        />
      )}
      {bill.canDelete && (
        <DeleteButton size="sm" className="max-md:tap" onClick={() => onAction({ type: 'delete_bill', id })} />
      )}
    </>
  );
}
