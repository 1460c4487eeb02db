/*
 * Lets a person edit the roles as a local draft and stores the whole matrix with one press of the
 * save button. The draft begins as the starting matrix and is replaced when the stored one has
 * loaded. Flips, additions and removals all pass through `show`, which marks the draft as dirty,
 * and saving replaces it with the server's answer. The last stored matrix is kept beside the draft
 * because a save needs both. Without `live` nothing is loaded or sent, and saving only marks the
 * draft as clean.
 */
import { type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { LinkButton, PrimaryButton, SecondaryButton, SubmitButton } from '../../kit/Button';
import { FormError, TextField } from '../../kit/fields/Field';
import { Spinner } from '../../kit/states';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { roleName } from '../../state/roles';
import {
  getPermissionMatrix,
  type PermissionMatrix,
  STARTING_MATRIX,
  savePermissionMatrix,
  withGrantFlipped,
} from '../../team/permission-matrix';
import { SettingsCard } from '../SettingsCard';
import { useMarkSaved } from '../SettingsSectionBody';
import { type Live, teamRightsOf } from '../team-rights';
import { MatrixGrid } from './MatrixGrid';

type RolesSectionProps = {
  live: Live | null;
  /** Called after the server has stored the matrix, which may have changed the person's own rights. */
  onSaved: () => void;
  onOpenUsers: () => void;
};

export function RolesSection({ live, onSaved, onOpenUsers }: RolesSectionProps) {
  const getToken = live?.getToken;
  // With no `me` record this grants editing, so the section can be tried out without an account.
  const { mayEditRoles } = teamRightsOf(live?.me);
  const markSaved = useMarkSaved();
  const [matrix, setMatrix] = useState(STARTING_MATRIX);
  // Records that an edit was made, not that the draft differs: flipping one cell twice still
  // leaves it true.
  const [isDirty, setIsDirty] = useState(false);
  const [isAdding, setIsAdding] = useState(false);
  const addButton = useRef<HTMLButtonElement>(null);
  const saving = useSaving();
  // The flag is withdrawn while a save runs. If that save fails, `isDirty` is still true, so the
  // flag returns with the edits intact.
  useUnsaved(isDirty && !saving.busy);
  const area = useKeptFocus<HTMLDivElement>(saving.busy);

  // The single way to replace the draft. Leave `isEdit` off for a matrix that matches what is
  // stored, because that disables the save button. An error from an earlier save goes too, since
  // it spoke of another draft.
  function show(next: PermissionMatrix, isEdit = false) {
    setMatrix(next);
    setIsDirty(isEdit);
    saving.setError(null);
  }
  const stored = useLoad(getToken ? () => getPermissionMatrix(getToken) : null, [getToken], {
    onLoaded: show,
  });
  // True while a signed-in person has no stored matrix yet, including after a failed load. Saving
  // is blocked then, as the draft rests on the starting matrix and there is nothing to compare it
  // with.
  const isUnread = getToken !== undefined && stored.value === undefined;

  const save = () =>
    saving.save(async () => {
      if (getToken && stored.value) {
        // If this rejects, none of the steps below run, so the draft stays dirty and can be saved
        // again.
        const saved = await savePermissionMatrix(matrix, stored.value, getToken);
        // Makes the answer the base that the next save is compared with. Without it, a second save
        // would still pass the older matrix.
        stored.put(saved);
        show(saved);
        // Comes after the draft and its base are updated, since the person's own rights may change
        // as a result.
        onSaved();
      } else show(matrix);
      markSaved();
    });
  function closeNewRole() {
    // The add button is not rendered while the form is open. The update has to be flushed at once
    // so that the ref is filled before the next line uses it.
    flushSync(() => setIsAdding(false));
    addButton.current?.focus();
  }
  function addRole(name: string) {
    // Every role that has not been saved gets the id 0, so several may share it. Tell roles apart
    // here by object or by name, not by id.
    show([...matrix, { id: 0, name, isBuiltin: false, permissions: [] }], true);
    closeNewRole();
  }
  const isBusy = stored.loading || saving.busy;

  return (
    <div ref={area}>
      <SettingsCard
        title="Roles & permissions"
        detail={
          mayEditRoles
            ? 'Click a cell to grant or revoke access. Add a role to create a new permission set, then assign it to people under Users.'
            : `Read-only — editing roles needs the "Manage users & roles" permission, which your ${roleName(live?.me.user.role)} role does not have.`
        }
        action={
          <div className="flex gap-2">
            {mayEditRoles && !isAdding && (
              <SecondaryButton ref={addButton} disabled={isBusy} onClick={() => setIsAdding(true)}>
                + Add role
              </SecondaryButton>
            )}
            <PrimaryButton busy={saving.busy} disabled={!isDirty || !mayEditRoles || isUnread} onClick={save}>
              {saving.busy ? 'Saving…' : 'Save roles'}
            </PrimaryButton>
          </div>
        }
      >
        <FormError>{saving.error}</FormError>
        {stored.error && (
          <FormError>
            {stored.error} <LinkButton onClick={stored.reload}>Try again</LinkButton>
          </FormError>
        )}
        {stored.loading && <Status>Loading permission matrix…</Status>}
        {isUnread && isDirty && (
          <p className="text-ink-2">Permission matrix is not loaded yet. Wait for it, or refresh and try again.</p>
        )}
        {isAdding && (
          <NewRoleRow
            isFree={(name) => !isBusy && matrix.every((role) => role.name !== name)}
            onCreate={addRole}
            onCancel={closeNewRole}
          />
        )}
        <MatrixGrid
          matrix={matrix}
          mayEdit={mayEditRoles}
          isBusy={isBusy}
          onFlip={(role, key) => show(withGrantFlipped(matrix, role, key), true)}
          onRemove={(role) => {
            // Compares objects, so `role` must come from the current `matrix`. The removal stays
            // in the draft until it is saved.
            show(
              matrix.filter((one) => one !== role),
              true,
            );
            // The pressed button vanishes with its role, so the focus is moved to a control that
            // remains. While the new-role form is open there is no add button, and the call is
            // skipped.
            addButton.current?.focus();
          }}
        />
        <p className="text-ink-3 text-xs">
          Built-in roles stay in the matrix; custom roles can be removed. Assign a role to a user under{' '}
          <LinkButton onClick={onOpenUsers}>Users</LinkButton>.
        </p>
      </SettingsCard>
    </div>
  );
}

const Status = ({ children }: { children: ReactNode }) => (
  <p role="status" className="flex items-center gap-2 text-ink-2">
    <Spinner size={14} />
    {children}
  </p>
);

type NewRoleRowProps = { isFree: (name: string) => boolean; onCreate: (name: string) => void; onCancel: () => void };

function NewRoleRow({ isFree, onCreate, onCancel }: NewRoleRowProps) {
  const [typed, setTyped] = useState('');
  // The trimmed name is both checked and handed on, so "  Lead " is created as "Lead" and blanks
  // alone count as empty.
  const name = typed.trim();
  // `isFree` also answers false during a load or a save, so no role can be added to a draft that
  // is about to be replaced.
  const canCreate = name !== '' && isFree(name);
  return (
    <form
      className="flex flex-wrap items-end gap-2 *:first:min-w-0 *:first:flex-1 *:first:basis-full sm:*:first:basis-56"
      onSubmit={(event) => {
        // Keeps the browser from submitting the form itself, which would reload the page and lose
        // the draft.
        event.preventDefault();
        if (canCreate) onCreate(name);
      }}
    >
      <TextField
        label="New role name"
        placeholder="e.g. Operations lead"
        autoFocus
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      <SubmitButton className="mb-0.5" disabled={!canCreate}>
        Create role
      </SubmitButton>
      <SecondaryButton className="mb-0.5" onClick={onCancel}>
        Cancel
      </SecondaryButton>
    </form>
  );
}
