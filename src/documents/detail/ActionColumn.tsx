import { useAuth } from '../../auth/AuthProvider';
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
  /** Whether there is a newer version, which a deletion would remove too. Undefined until that is known. */
  hasNewer: boolean | undefined;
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
  hasNewer,
  hasReview,
  onReview,
  onConnect,
}: ActionColumnProps) {
  const { me } = useAuth();
  const { id, subject_kind, uploaded_by, sensitive, can_delete } = document;
  return (
    <div className="grid gap-2">
      <p className="mb-1 text-ink-2 text-xs [overflow-wrap:anywhere]">
        {joinParts([subject_kind, uploaded_by && `uploaded by ${uploaded_by}`])}
      </p>
      <CopyRecordLinkButton kind="file" id={id} />
      <PrimaryButton busy={actions.isSending} disabled={isVoided} onClick={actions.send}>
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
      {can_delete && !hasNewer && (
        <DeleteButton busy={deleting} disabled={hasNewer === undefined} onClick={actions.remove} />
      )}
    </div>
  );
}
