import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { useSaving } from '../../kit/use-saving';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { type AccessPatch, hasLeft, ownerIdsOf, type Shareable } from '../../state/sharing';
import { ShareAccessEditor } from './ShareAccessEditor';
import { useAccessDraft } from './use-access-draft';

type ManageAccessProps = Pick<Shareable, 'visibility' | 'access' | 'ownerUserId'> & {
  /** The noun for the record, such as "company". */
  noun: string;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  /** Saves the change and reports its own failure. Once it resolves, the record's props must hold the new access. */
  onSave: (patch: AccessPatch) => unknown;
};

/**
 * A button that opens the dialog for changing a record's owners and access. The dialog closes at once, but opens again
 * only after its save: started from the old access, the next save would undo the last one.
 */
export function ManageAccessButton({ size, onSave, ...dialog }: ManageAccessProps & { size?: 'sm' | 'md' }) {
  const [isOpen, setOpen] = useState(false);
  const { busy, save } = useSaving();
  return (
    <>
      <SecondaryButton size={size} className="max-md:tap" busy={busy} onClick={() => setOpen(true)}>
        Manage access
      </SecondaryButton>
      {isOpen && (
        <AccessDialog {...dialog} onSave={(patch) => save(() => onSave(patch))} onClose={() => setOpen(false)} />
      )}
    </>
  );
}

/** The dialog is mounted on each opening, so its draft always starts from the saved record. */
function AccessDialog(props: ManageAccessProps & { onClose: () => void }) {
  const { noun, user, teamMembers, onSave, onClose } = props;
  // The record may load again while the dialog is open. What a colleague has changed by then is no change of this person.
  const [{ visibility = 'public', access = [], ownerUserId, teamMembers: known }] = useState(props);
  const savedOwners = ownerIdsOf(ownerUserId, access);
  // The server refuses people who have left, so they must not be sent along when somebody takes the record over.
  const isHere = (id: string) => !hasLeft(known, id);
  const firstOwners = savedOwners.filter(isHere);
  const { viewer, isAdministrator, owners, patch, editor } = useAccessDraft(user, teamMembers, () => ({
    visibility,
    owners: firstOwners,
    grants: access.filter(({ userId }) => !savedOwners.includes(userId) && isHere(userId)),
  }));
  const hasOwners = savedOwners.length > 0;
  const owns = savedOwners.includes(viewer.id);
  const save = () => {
    const isSame = owners.length === firstOwners.length && owners.every((id) => firstOwners.includes(id));
    onClose();
    onSave({ ...patch(!isSame), seen: { visibility, access, ownerUserId } });
  };

  return (
    <Dialog
      title="Manage access"
      detail={`Choose who owns this ${noun} and who else can open it.`}
      onClose={onClose}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <PrimaryButton onClick={save}>Save</PrimaryButton>
        </>
      }
    >
      <ShareAccessEditor
        {...editor}
        noun={noun}
        ownerIds={hasOwners ? owners : undefined}
        canChangeOwner={hasOwners && (owns || isAdministrator)}
      />
    </Dialog>
  );
}
