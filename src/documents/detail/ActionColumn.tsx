import { use } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { RequestSignatureContext } from '../../esign/signature-contexts';
import type { LibraryDocument } from '../../files/file-api';
import { maySeeSensitive } from '../../files/sensitive';
import { DeleteButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { joinParts } from '../../lib/formats/names';
import { CopyRecordLinkButton } from '../../records/page/CopyRecordLinkButton';
import { isUnattachedDocument } from '../library/document-labels';
import type { DetailActions } from './use-document-actions';

type ActionColumnProps = {
  document: LibraryDocument;
  actions: DetailActions;
  isVoided: boolean;
  deleting: boolean;
  hasReview: boolean;
  onReview: () => void;
  onConnect: () => void;
};

/** The head of the sidebar: where the document comes from, and what can be done with it. */
export function ActionColumn({
  document,
  actions,
  isVoided,
  deleting,
  hasReview,
  onReview,
  onConnect,
}: ActionColumnProps) {
  const { me } = useAuth();
  const requestSignature = use(RequestSignatureContext);
  const { id, subject_kind, uploaded_by, sensitive, can_delete } = document;
  return (
    <div className="grid gap-2">
      <p className="mb-1 text-ink-2 text-xs [overflow-wrap:anywhere]">
        {joinParts([subject_kind, uploaded_by && `uploaded by ${uploaded_by}`])}
      </p>
      <CopyRecordLinkButton kind="file" id={id} />
      <PrimaryButton disabled={isVoided} onClick={() => requestSignature({ fileIds: [id] })}>
        Send for e-signature
      </PrimaryButton>
      <SecondaryButton disabled={actions.busy || isVoided} onClick={onReview}>
        {hasReview ? 'Review' : 'Ask for review'}
      </SecondaryButton>
      {maySeeSensitive(me) && (
        <SecondaryButton disabled={actions.busy} onClick={actions.toggleSensitive}>
          {sensitive ? 'Unmark sensitive' : 'Mark sensitive'}
        </SecondaryButton>
      )}
      {isUnattachedDocument(document) && <SecondaryButton onClick={onConnect}>Connect</SecondaryButton>}
      <SecondaryButton disabled={actions.busy || isVoided} onClick={actions.markVoid}>
        Void
      </SecondaryButton>
      {can_delete && <DeleteButton busy={deleting} onClick={actions.remove} />}
    </div>
  );
}
