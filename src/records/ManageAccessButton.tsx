/*
 * Edits the owners and access of one record in a dialog that is mounted only while open. Choices
 * stay in the dialog's own state until Save turns them into a patch, closes the dialog and passes
 * the patch to `onSave` without waiting for the outcome. The owners as saved are kept beside the
 * edited ones, to tell whether they changed and whether the owner field is offered.
 */
import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../kit/Button';
import { Dialog } from '../kit/Dialog';
import type { TeamMember, WorkspaceUser } from '../state/data';
import { can, normalizeRole } from '../state/roles';
import { type AccessPatch, grantsToSave, ownerIdsOf, type Shareable, sharePeopleFor } from '../state/sharing';
import { ShareAccessEditor } from './ShareAccessEditor';
import { useViewer } from './use-viewer';

type ManageAccessProps = Pick<Shareable, 'visibility' | 'access' | 'ownerUserId'> & {
  /** What kind of record it is. */
  noun: string;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  /** Sends the change and tells when that fails; until the record itself has changed, the old state shows. */
  onSave: (patch: AccessPatch) => unknown;
};

/** Opens the dialog in which owners and access of one record are changed. */
export function ManageAccessButton({ size, ...dialog }: ManageAccessProps & { size?: 'sm' | 'md' }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <SecondaryButton size={size} className="max-md:tap" onClick={() => setOpen(true)}>
        Manage access
      </SecondaryButton>
      {isOpen && <AccessDialog {...dialog} onClose={() => setOpen(false)} />}
    </>
  );
}

/** Starts from the record each time it opens. */
function AccessDialog({
  noun,
  visibility: savedVisibility = 'public',
  access = [],
  ownerUserId,
  user,
  teamMembers,
  onSave,
  onClose,
}: ManageAccessProps & { onClose: () => void }) {
  const viewer = useViewer(user, teamMembers);
  const role = normalizeRole(user.role);
  const people = sharePeopleFor(teamMembers, viewer, role);
  const savedOwners = ownerIdsOf(ownerUserId, access);

  // An id that is not in `people` still gets a grant, with an empty name and the role that
  // `normalizeRole` gives for undefined.
  const grantOf = (id: string) => {
    const person = people.find((one) => one.id === id);
    return { userId: id, name: person?.name ?? '', role: normalizeRole(person?.role) };
  };
  const [visibility, setVisibility] = useState(savedVisibility);
  const [owners, setOwners] = useState(savedOwners);
  // Owners are left out, as they are edited in their own list. If nobody else has access, the list
  // starts with the viewer, provided the viewer has an id.
  const [grants, setGrants] = useState(() => {
    const others = access.filter(({ userId }) => !savedOwners.includes(userId));
    return others.length === 0 && viewer.id ? [grantOf(viewer.id)] : others;
  });
  const lockedIds = [viewer.id, ...owners];

  // If A and B own the record and B alone remains, A is added to the grants, unless a grant for A
  // is there already.
  const changeOwners = (next: string[]) => {
    // Who no longer owns the record can still open it, until somebody unticks them.
    const left = owners.filter((id) => !next.includes(id) && !grants.some(({ userId }) => userId === id));
    setGrants([...grants, ...left.map(grantOf)]);
    setOwners(next);
  };
  const save = () => {
    // Compares without regard to order: A, B and B, A count as the same owners. The length check
    // catches an owner who was only removed, which `every` alone would miss.
    const isSame = owners.length === savedOwners.length && owners.every((id) => savedOwners.includes(id));
    const patch: AccessPatch = { visibility };
    if (visibility === 'private') {
      // Someone may have a grant and then be made an owner, so owners are filtered out again here.
      // For other visibilities the patch has no `access` at all.
      patch.access = grantsToSave(lockedIds, grants, people).filter(({ userId }) => !owners.includes(userId));
    }
    // Unchanged owners stay out of the patch, so a change of visibility alone does not send them.
    if (!isSame) patch.ownerUserIds = owners;
    onClose();
    // Its sender has told of a failure already.
    Promise.resolve(onSave(patch)).catch(() => {});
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
        noun={noun}
        visibility={visibility}
        onVisibility={setVisibility}
        people={people}
        grants={grants}
        onGrants={setGrants}
        lockedIds={lockedIds}
        ownerIds={savedOwners.length > 0 ? owners : undefined}
        onOwners={changeOwners}
        canChangeOwner={savedOwners.includes(viewer.id) || (savedOwners.length > 0 && can(role, 'manage_users_roles'))}
      />
    </Dialog>
  );
}
