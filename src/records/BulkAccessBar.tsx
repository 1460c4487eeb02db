/*
 * Applies one change to all selected rows, either an access patch or an active flag. Each action
 * hands `run` a function for a single id; `run` gives it to `applyToEach` with the selected ids,
 * reports the result and then clears the selection if anything was updated. One `state` value
 * steers both the buttons and the dialog, so the dialog is mounted only while access is being
 * chosen or saved, and its form starts afresh at each opening. The dialog builds a single patch,
 * which goes to each row as it is.
 */
import { useRef, useState } from 'react';
import { GhostButton, PrimaryButton, SecondaryButton } from '../kit/Button';
import { Dialog } from '../kit/Dialog';
import { applyToEach, type BulkResult, bulkResultMessage } from '../kit/list/bulk';
import type { TeamMember, WorkspaceUser } from '../state/data';
import { can, normalizeRole } from '../state/roles';
import { type AccessGrant, type AccessPatch, grantsToSave, sharePeopleFor, type Visibility } from '../state/sharing';
import { ShareAccessEditor } from './ShareAccessEditor';
import { useViewer } from './use-viewer';

type Run = (apply: (id: string) => unknown) => Promise<void>;

type BulkAccessBarProps = {
  selectedIds: string[];
  /** Empties the selection. */
  onClear: () => void;
  /** What one row is: "client", "bill". */
  noun: string;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  /** Saves the access of one row; what it throws is told. */
  applyOne?: (id: string, patch: AccessPatch) => unknown;
  onSetActive?: (id: string, isActive: boolean) => unknown;
  /** How many rows were changed, how many were not, and why. */
  onResult?: (summary: string, result: BulkResult) => void;
};

/** Changes all selected rows of a list at once. Shows while there are any. */
export function BulkAccessBar({
  selectedIds,
  onClear,
  noun,
  user,
  teamMembers,
  applyOne,
  onSetActive,
  onResult,
}: BulkAccessBarProps) {
  // Saving access has a value of its own because the dialog must stay mounted while it runs; with
  // 'running' it would vanish at the press of Save.
  const [state, setState] = useState<'idle' | 'choosing access' | 'running' | 'saving access'>('idle');
  // The second press of a double click may come before the buttons are drawn as disabled.
  const isRunning = useRef(false);
  // Takes the state to show first and the change for one id second, so that both kinds of change
  // share the same lock, report and clean-up.
  const run =
    (during: typeof state): Run =>
    async (apply) => {
      if (isRunning.current) return;
      isRunning.current = true;
      setState(during);
      const result = await applyToEach(selectedIds, apply);
      isRunning.current = false;
      setState('idle');
      onResult?.(bulkResultMessage(result), result);
      // One success is enough to clear: with 3 rows selected and 1 updated, the selection goes.
      // With 0 updated it stays, so the person can try again on the same rows.
      if (result.updated > 0) onClear();
    };

  // Must stay below the hooks, since React needs them to run in the same order in each render,
  // with or without a selection.
  if (selectedIds.length === 0) return null;
  const isBusy = state === 'running' || state === 'saving access';
  const setActive = (isActive: boolean) => run('running')((id) => onSetActive?.(id, isActive));
  return (
    <div
      role="status"
      className="no-scrollbar flex h-10 items-center gap-2 overflow-x-auto rounded-md border border-accent-line bg-accent-soft pr-2 pl-3 *:shrink-0 max-md:h-12 max-md:[&>button]:h-8"
    >
      <span className="figures font-medium text-accent-ink">{selectedIds.length} selected</span>
      <span className="mx-1 h-4 border-accent-line border-l" />
      {applyOne && (
        <SecondaryButton size="sm" disabled={isBusy} onClick={() => setState('choosing access')}>
          Change access
        </SecondaryButton>
      )}
      {onSetActive && (
        <>
          <SecondaryButton size="sm" busy={isBusy} onClick={() => setActive(true)}>
            {isBusy ? 'Saving…' : 'Set active'}
          </SecondaryButton>
          <SecondaryButton size="sm" disabled={isBusy} onClick={() => setActive(false)}>
            Set inactive
          </SecondaryButton>
        </>
      )}
      <GhostButton size="sm" disabled={isBusy} onClick={onClear}>
        Clear
      </GhostButton>
      {applyOne && (state === 'choosing access' || state === 'saving access') && (
        <AccessDialog
          rows={selectedIds.length === 1 ? `1 selected ${noun}` : `${selectedIds.length} selected ${noun}s`}
          noun={noun}
          user={user}
          teamMembers={teamMembers}
          isSaving={state === 'saving access'}
          onClose={() => setState('idle')}
          onSave={(patch) => run('saving access')((id) => applyOne(id, patch))}
        />
      )}
    </div>
  );
}

type AccessDialogProps = Pick<BulkAccessBarProps, 'noun' | 'user' | 'teamMembers'> & {
  /** How many of what. */
  rows: string;
  isSaving: boolean;
  onClose: () => void;
  onSave: (patch: AccessPatch) => void;
};

/** Starts from the person alone: what the rows have at present may differ from one to the next. */
function AccessDialog({ rows, noun, user, teamMembers, isSaving, onClose, onSave }: AccessDialogProps) {
  const viewer = useViewer(user, teamMembers);
  const role = normalizeRole(user.role);
  const people = sharePeopleFor(teamMembers, viewer, role);
  // Builds the grant for an id. Someone who is not in `people` gets an empty name and whatever
  // role `normalizeRole` gives for undefined.
  const grantOf = (id: string) => {
    const person = people.find((one) => one.id === id);
    return { userId: id, name: person?.name ?? '', role: normalizeRole(person?.role) };
  };

  const [visibility, setVisibility] = useState<Visibility>('public');
  // Without a viewer id the list starts empty, and Save stays disabled until an owner is chosen.
  const [owners, setOwners] = useState(viewer.id ? [viewer.id] : []);
  const [grants, setGrants] = useState<AccessGrant[]>(() => owners.map(grantOf));
  const lockedIds = [viewer.id, ...owners];

  // Ignores an empty list, so the last owner can't be removed. Going from owners A and B to B and
  // C leaves A over, who gets a grant unless there is one already.
  const changeOwners = (next: string[]) => {
    if (next.length === 0) return;
    // Who no longer owns the records can still open them, until somebody unticks them.
    const left = owners.filter((id) => !next.includes(id) && !grants.some(({ userId }) => userId === id));
    setGrants([...grants, ...left.map(grantOf)]);
    setOwners(next);
  };
  const save = () => {
    // Owners are sent even if untouched, because the rows may have had different ones. `access` is
    // set for private records only and leaves out the owners, whom `ownerUserIds` names already.
    const patch: AccessPatch = { visibility, ownerUserIds: owners };
    if (visibility === 'private') {
      patch.access = grantsToSave(lockedIds, grants, people).filter(({ userId }) => !owners.includes(userId));
    }
    onSave(patch);
  };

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
          <PrimaryButton busy={isSaving} disabled={owners.length === 0} onClick={save}>
            {isSaving ? 'Saving…' : 'Save'}
          </PrimaryButton>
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
        ownerIds={owners}
        onOwners={changeOwners}
        canChangeOwner={can(role, 'manage_users_roles') || viewer.id !== ''}
      />
    </Dialog>
  );
}
