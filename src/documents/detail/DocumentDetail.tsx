import { Fragment, Suspense, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { DownloadVersionDialog } from '../../esign/DownloadVersionDialog';
import { signatureStatusLabel } from '../../esign/signature-labels';
import type { FileVersion, LibraryDocument } from '../../files/file-api';
import { OfficeEditorOverlay } from '../../files/office/OfficeEditorOverlay';
import { SensitiveBadge } from '../../files/SensitiveBadge';
import { sensitiveReadiness } from '../../files/sensitive';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { Edit3Icon } from '../../kit/icons';
import { late } from '../../kit/late';
import { AskForReviewDialog } from '../../negotiation/AskForReviewDialog';
import { ReviewPanel } from '../../negotiation/ReviewPanel';
import { useCommentDraft } from '../../records/comments/DetailCommentsPanel';
import { DetailSplitShell } from '../../records/page/DetailSplitShell';
import { ConnectDocumentsDialog } from '../library/ConnectDocumentsDialog';
import { SignaturePill } from '../library/document-cells';
import { documentSubjectOpener, type SubjectOpeners, versionGroupOf } from '../library/document-labels';
import { ActionColumn } from './ActionColumn';
import { DocumentPreview } from './DocumentPreview';
import { editorFor, isSentOrSigned } from './document-facts';
import { KeyPointsBody } from './KeyPointsBody';
import { ActivityBody, CommentsBody, VersionsBody } from './tab-bodies';
import { type DocumentCallbacks, useDocumentActions } from './use-document-actions';
import { useDocumentData } from './use-document-data';
import { useDocumentReview } from './use-document-review';

const PdfCoverEditor = late(async () => (await import('../pdf-editor/PdfCoverEditor')).PdfCoverEditor);

const NO_OFFICE_EDITOR =
  'Online Word editing needs the document editor (OnlyOffice). Configure it, or download the file to edit it locally.';

type DocumentDetailProps = DocumentCallbacks &
  SubjectOpeners & {
    document: LibraryDocument;
    /** Whether the online office editor is available. */
    editorOn?: boolean;
    backLabel?: string;
    onBack: () => void;
    onConnected: () => void;
    deleting?: boolean;
  };

/** A dialog names its file, because the page may go on to a new version while the dialog is still closing. */
type OpenDialog = { kind: 'connect' | 'pdf' | 'office' | 'download'; fileId: number; newestId?: number };

/** The page of one stored document. Its tab and typed texts stay when `document` changes to another version. */
export function DocumentDetail(props: DocumentDetailProps) {
  const { document, editorOn = false, backLabel = 'Documents', onBack, onConnected, deleting = false } = props;
  const { id, filename, sensitive } = document;
  const { me } = useAuth();
  const data = useDocumentData(id);
  const actions = useDocumentActions(document, data, props);
  const [chosenTab, setTab] = useState('activity');
  const review = useDocumentReview(document, data, actions, setTab);
  const tab = chosenTab === 'negotiation' && !review.panel ? 'activity' : chosenTab;
  const [draft, setDraft] = useCommentDraft(`document ${versionGroupOf(document)}`);
  const [showsAllPoints, setShowsAllPoints] = useState(false);
  const { versions, comments } = data.history.value ?? {};
  const [dialog, setDialog] = useState<OpenDialog | null>(null);
  const openDialog = (kind: OpenDialog['kind']) =>
    setDialog({ kind, fileId: id, newestId: actions.isVersionChosen ? versions?.[0]?.id : id });
  const closeDialog = () => setDialog(null);

  // The document may have been signed since it was opened. A void one keeps that signature, but stays void.
  const isSignedNow = data.signature?.status === 'signed' && document.signature_status !== 'voided';
  const status = isSignedNow ? 'signed' : document.signature_status || data.signature?.status;
  const editor = editorFor(document, status, sensitiveReadiness(me));
  const versionNumber = document.version_number ?? versions?.find((one) => one.id === id)?.version_number ?? 1;

  function edit() {
    if (editor === 'office' && !editorOn) actions.setError(NO_OFFICE_EDITOR);
    else if (editor) openDialog(editor);
  }

  return (
    <>
      <DetailSplitShell
        pinHeader
        backLabel={backLabel}
        onBack={onBack}
        title={filename}
        subtitle={
          <Subtitle
            subject={document.subject_label}
            onSubject={documentSubjectOpener(document, props.onOpenCompany, props.onOpenSubject)}
            versionNumber={versionNumber}
            otherVersions={versions?.filter((version) => version.id !== id) ?? []}
            onVersion={actions.openVersion}
          />
        }
        badge={
          <>
            <SignaturePill status={status} />
            {sensitive && <SensitiveBadge />}
          </>
        }
        docName={filename}
        docActions={
          editor && (
            <SecondaryButton size="sm" className="max-md:tap" disabled={actions.busy} onClick={edit}>
              <Edit3Icon size={12} className="text-ink-3" />
              Edit
            </SecondaryButton>
          )
        }
        onDownload={status === 'signed' ? () => openDialog('download') : actions.download}
        error={actions.error}
        preview={
          <DocumentPreview
            document={document}
            editorOn={editorOn}
            status={status}
            actions={actions}
            signing={data.signing}
            isEditing={dialog?.kind === 'office'}
          />
        }
        sidebarHeader={
          <ActionColumn
            document={document}
            actions={actions}
            deleting={deleting}
            hasNewer={data.hasNewer}
            isVoided={status === 'voided'}
            hasReview={review.panel !== null}
            onReview={review.open}
            onConnect={() => openDialog('connect')}
          />
        }
        tabs={[
          { id: 'activity', label: 'Activity', count: data.activity.value?.length || undefined },
          ...(review.panel
            ? [{ id: 'negotiation', label: 'Review', count: review.panel.review.comments.length || undefined }]
            : []),
          { id: 'keypoints', label: 'Key points' },
          { id: 'comments', label: 'Internal comments', count: comments?.length },
          { id: 'versions', label: 'Versions', count: versions?.length },
        ]}
        activeTab={tab}
        onTab={setTab}
        sidebarBody={
          <>
            {tab === 'activity' && <ActivityBody fileId={id} data={data} />}
            {tab === 'negotiation' && review.panel && <ReviewPanel {...review.panel} />}
            {tab === 'keypoints' && (
              <KeyPointsBody
                fileId={id}
                data={data}
                actions={actions}
                isOpen={showsAllPoints}
                onOpen={setShowsAllPoints}
              />
            )}
            {tab === 'comments' && (
              <CommentsBody fileId={id} data={data} actions={actions} draft={draft} onDraft={setDraft} />
            )}
            {tab === 'versions' && <VersionsBody fileId={id} data={data} actions={actions} />}
          </>
        }
      />
      {review.dialog && <AskForReviewDialog {...review.dialog} />}
      {dialog?.kind === 'connect' && (
        <ConnectDocumentsDialog
          fileIds={[dialog.fileId]}
          onClose={closeDialog}
          onDone={() => {
            closeDialog();
            onConnected();
          }}
        />
      )}
      {dialog?.kind === 'office' && (
        <OfficeEditorOverlay
          fileId={dialog.fileId}
          newestId={dialog.newestId}
          filename={filename}
          onClose={closeDialog}
          onSaved={() => actions.openEdited(dialog.newestId)}
        />
      )}
      {dialog?.kind === 'download' && (
        <DownloadVersionDialog
          fileId={dialog.fileId}
          filename={filename}
          sensitive={sensitive || data.signature?.sensitive}
          onClose={closeDialog}
        />
      )}
      <Suspense>
        {dialog?.kind === 'pdf' && (
          <PdfCoverEditor
            fileId={dialog.fileId}
            newestId={dialog.newestId}
            filename={filename}
            onClose={closeDialog}
            onSaved={actions.openWritten}
          />
        )}
      </Suspense>
    </>
  );
}

type SubtitleProps = {
  /** The name of the linked record, or an empty text. */
  subject: string;
  /** Given when that record can be opened. */
  onSubject?: () => void;
  versionNumber: number;
  otherVersions: FileVersion[];
  onVersion: (version: FileVersion) => void;
};

/** What the document is linked to, its version, and the other versions that were sent or signed. */
const Subtitle = ({ subject, onSubject, versionNumber, otherVersions, onVersion }: SubtitleProps) => (
  <>
    {subject && (
      <>
        {onSubject ? <LinkButton onClick={onSubject}>{subject}</LinkButton> : subject}
        {' · '}
      </>
    )}
    Version {versionNumber}
    {otherVersions.filter(isSentOrSigned).map((version) => (
      <Fragment key={version.id}>
        {' · '}
        <LinkButton onClick={() => onVersion(version)}>
          Version {version.version_number}: {signatureStatusLabel(version.signature_status)}
        </LinkButton>
      </Fragment>
    ))}
  </>
);
