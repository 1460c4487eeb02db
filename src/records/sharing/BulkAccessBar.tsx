import { useState } from 'react';
import { flushSync } from 'react-dom';
import { GhostButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { applyToEach, type BulkResult, bulkResultMessage } from '../../kit/list/bulk';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { useSaving } from '../../kit/use-saving';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import { can, normalizeRole } from '../../state/roles';
import type { AccessPatch } from '../../state/sharing';
import { ShareAccessEditor } from './ShareAccessEditor';
import { useAccessDraft } from './use-access-draft';

type BulkAccessBarProps = {
  selectedIds: string[];
  /** Empties the selection. */
  onClear: () => void;
  /** The noun for one row, such as "client" or "bill". */
  noun: string;
  user: WorkspaceUser;
  teamMembers: TeamMember[];
  /** Saves the access of one row. Errors that it throws are reported through `onResult`. */
  applyOne?: (id: string, patch: AccessPatch) => unknown;
  onSetActive?: (id: string, isActive: boolean) => unknown;
  /** Receives how many rows were changed, how many failed, and why. */
  onResult?: (summary: string, result: BulkResult) => void;
};

/** A bar that changes all selected rows at once. It unmounts with an empty selection, which resets its state. */
export const BulkAccessBar = (props: BulkAccessBarProps) => props.selectedIds.length > 0 && <Bar {...props} />;

function Bar({ selectedIds, onClear, noun, user, teamMembers, applyOne, onSetActive, onResult }: BulkAccessBarProps) {
  const [isChoosingAccess, setIsChoosingAccess] = useState(false);
  const { busy: isBusy, save } = useSaving();
  const run = async (apply: (id: string) => unknown) => {
    let updated = 0;
    const hasRun = await save(async () => {
      const result = await applyToEach(selectedIds, apply);
      updated = result.updated;
      onResult?.(bulkResultMessage(result), result);
    });
    if (!hasRun) return;
    // The focus must return to the bar before the bar unmounts, or the next Tab starts at the top of the page.
    flushSync(() => setIsChoosingAccess(false));
    await Promise.resolve();
    if (updated > 0) onClear();
  };

  const setActive = (isActive: boolean) => run((id) => onSetActive?.(id, isActive));
  return (
    <div
      role="status"
      data-above-list
      className="no-scrollbar -top-4 md:-top-5 sticky z-sticky flex h-10 items-center gap-2 overflow-x-auto rounded-md border border-accent-line bg-accent-soft pr-2 pl-3 *:shrink-0 max-md:h-12 max-md:gap-1 max-md:pr-1 max-md:pl-2.5 max-md:[&>button]:h-8 max-md:[&>button]:px-1.5"
    >
      <span className="figures font-medium text-accent-ink max-md:mr-1">{selectedIds.length} selected</span>
      <span className="mx-1 h-4 border-accent-line border-l max-md:hidden" />
      {applyOne && (
        <SecondaryButton size="sm" disabled={isBusy} onClick={() => setIsChoosingAccess(true)}>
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
      {applyOne && isChoosingAccess && (
        <AccessDialog
          rows={selectedIds.length === 1 ? `1 selected ${noun}` : `${selectedIds.length} selected ${noun}s`}
          noun={noun}
          user={user}
          teamMembers={teamMembers}
          isSaving={isBusy}
          onClose={() => setIsChoosingAccess(false)}
          onSave={(patch) => run((id) => applyOne(id, patch))}
        />
      )}
    </div>
  );
}

type AccessDialogProps = Pick<BulkAccessBarProps, 'noun' | 'user' | 'teamMembers'> & {
  /** The count and noun of the selected rows, such as "3 selected clients". */
  rows: string;
  isSaving: boolean;
  onClose: () => void;
  onSave: (patch: AccessPatch) => void;
};

/** The draft starts with only the viewer as owner, because the selected rows may each have different access. */
function AccessDialog({ rows, noun, user, teamMembers, isSaving, onClose, onSave }: AccessDialogProps) {
  const { viewer, owners, patch, editor } = useAccessDraft(user, teamMembers, (viewerId) => ({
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
      <ShareAccessEditor
        {...editor}
        noun={noun}
        canChangeOwner={viewer.id !== '' || can(normalizeRole(user.role), 'manage_users_roles')}
      />
    </Dialog>
  );
}
