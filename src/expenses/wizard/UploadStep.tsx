import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ReadFromEmailButton } from '../../connections/ReadFromEmailButton';
import { FileButton } from '../../files/FileButton';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Dialog } from '../../kit/pop-ups/Dialog';
import type { Load } from '../../kit/use-load';
import { useIsMounted } from '../../kit/use-saving';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import { ShareAccessEditor } from '../../records/sharing/ShareAccessEditor';
import { useAccessDraft } from '../../records/sharing/use-access-draft';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { fromApiGrants } from '../../state/sharing';
import { putExpenseReportAccess } from '../expense-api';
import type { ExpenseReport } from '../expense-report';
import { ReceiptChooser, UploadStatus } from './ReceiptChooser';
import { readReceipts } from './read-receipts';
import type { ReceiptUploads } from './use-receipt-uploads';

const FALLBACK_USER: WorkspaceUser = { firstName: '', lastName: '', email: '', role: 'Business' };

export type UploadInputs = {
  getToken: TokenGetter;
  /** Files to begin with. Their upload starts by itself. */
  seedFiles?: File[];
  onSeedFilesConsumed?: () => void;
  /** Without `accessUser`, there is no sharing editor. */
  accessUser?: WorkspaceUser;
  teamMembers: TeamMember[];
  onCancel: () => void;
};

type UploadStepProps = UploadInputs & {
  start: Load<ExpenseReport>;
  uploads: ReceiptUploads;
  onRead: (report: ExpenseReport) => void;
};

function busyLabel(progress: string | null) {
  if (progress?.startsWith('Uploading')) return 'Uploading…';
  return progress?.startsWith('Saving') ? 'Saving…' : 'Reading receipts…';
}

/** The dialog in which a report gets its first receipts and its sharing. */
export function UploadStep(props: UploadStepProps) {
  const { start, uploads, getToken, seedFiles, accessUser, onCancel, onRead } = props;
  const { files, busy, opening, addReceiptFiles } = uploads;
  const report = start.value;
  const isMounted = useIsMounted();
  const access = useAccessDraft(accessUser ?? FALLBACK_USER, props.teamMembers, () => ({
    visibility: report?.visibility ?? 'public',
    owners: [],
    grants: fromApiGrants(report?.access),
  }));
  const { ownerIds, onOwners, ...editor } = access.editor;
  const isReady = report !== undefined && files.length > 0 && !opening;

  async function uploadAndExtract() {
    if (!report) return;
    await uploads.upload(async () => {
      uploads.setProgress('Saving access…');
      await putExpenseReportAccess(report.id, access.patch(false), getToken);
      await uploads.attachAll(report.id);
      uploads.setProgress(`Reading ${pluralize(files.length, 'receipt')}…`);
      const read = await readReceipts(report.id, {}, getToken);
      if (isMounted.current) onRead(read);
    });
  }

  // The upload does not start by itself after an archive has failed, because that would wipe the error unseen.
  const [startsByItself, setStartsByItself] = useState(false);
  const hasSeeded = useRef(false);
  const seed = useEffectEvent(() => {
    if (hasSeeded.current || !seedFiles) return;
    hasSeeded.current = true;
    void addReceiptFiles(seedFiles).then(setStartsByItself);
  });
  const uploadSeeds = useEffectEvent(() => {
    setStartsByItself(false);
    props.onSeedFilesConsumed?.();
    void uploadAndExtract();
  });
  useEffect(() => seed(), []);
  useEffect(() => {
    if (startsByItself && isReady) uploadSeeds();
  }, [startsByItself, isReady]);

  return (
    <Dialog
      title="New expense report"
      detail="Upload receipts. We extract them, you confirm once, then we fill the Excel expense form."
      busy={busy}
      onClose={onCancel}
      footer={
        <>
          <UploadStatus uploads={uploads} fallback="Reading receipts…" />
          {start.loading && (
            <p role="status" className="flex-1 self-center text-ink-2 text-xs">
              Preparing expense report…
            </p>
          )}
          <SecondaryButton disabled={busy} onClick={onCancel}>
            Cancel
          </SecondaryButton>
          <PrimaryButton busy={busy} disabled={!isReady} onClick={uploadAndExtract}>
            {busy ? busyLabel(uploads.progress) : 'Continue to review'}
          </PrimaryButton>
        </>
      }
    >
      <div className="grid grid-cols-1 gap-4">
        {start.error && (
          <div className="flex items-center justify-between gap-3">
            <FormError>Could not start the report: {start.error}</FormError>
            <SecondaryButton size="sm" onClick={start.reload}>
              Retry
            </SecondaryButton>
          </div>
        )}
        <ReceiptChooser uploads={uploads}>
          <FileButton
            capture
            accept="image/*"
            label="Take photo"
            className="md:hidden"
            disabled={busy || opening}
            onFiles={addReceiptFiles}
          />
          <ReadFromEmailButton getToken={getToken} disabled={busy || opening} onFiles={addReceiptFiles} />
        </ReceiptChooser>
        {accessUser && (
          <div inert={busy}>
            <ShareAccessEditor noun="expense" {...editor} />
          </div>
        )}
      </div>
    </Dialog>
  );
}
