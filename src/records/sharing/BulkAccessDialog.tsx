import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Dialog } from '../../kit/pop-ups/Dialog';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import type { AccessPatch } from '../../state/sharing';
import { ShareAccessEditor } from './ShareAccessEditor';
import { useAccessDraft } from './use-access-draft';

type BulkAccessDialogProps = {
  noun: string;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  /** The count and noun of the selected rows, such as "3 selected clients". */
  rows: string;
  isSaving: boolean;
  onClose: () => void;
  onSave: (patch: AccessPatch) => void;
};

/** The draft starts with only the viewer as owner, because the selected rows may each have different access. */
export function BulkAccessDialog({ rows, noun, user, teamMembers, isSaving, onClose, onSave }: BulkAccessDialogProps) {
  const { viewer, isAdministrator, owners, patch, editor } = useAccessDraft(user, teamMembers, (viewerId) => ({
    visibility: 'public',
    owners: viewerId ? [viewerId] : [],
    grants: [],
  }));
  return (
    <Dialog
      title="Change access"
      detail={`Sets the same visibility, owners, and sharing on all ${rows}. This replaces what each one had.`}
      onClose={onClose}
      busy={isSaving}
      footer={
        <>
          <SecondaryButton disabled={isSaving} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton busy={isSaving} disabled={owners.length === 0} onClick={() => onSave(patch(true))}>
            {isSaving ? 'Saving…' : 'Save'}
          </PrimaryButton>
        </>
      }
    >
      <ShareAccessEditor {...editor} noun={noun} canChangeOwner={viewer.id !== '' || isAdministrator} />
    </Dialog>
  );
}
