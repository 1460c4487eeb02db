import { Suspense, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { GhostButton, SecondaryButton } from '../../kit/Button';
import { late } from '../../kit/late';
import { applyToEach, type BulkResult, bulkResultMessage } from '../../kit/list/bulk';
import { emptySelection, type Selection } from '../../kit/list/selection';
import { useSaving } from '../../kit/use-saving';
import { pluralize } from '../../lib/formats/plural';
import type { TeamMember, WorkspaceUser } from '../../state/data';
import type { AccessPatch } from '../../state/sharing';

const AccessDialog = late(async () => (await import('./BulkAccessDialog')).BulkAccessDialog);

type BulkAccessBarProps = {
  selectedIds: string[];
  /** Gets the rows that stay selected. */
  onSelect: (selection: Selection) => void;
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

function Bar({ selectedIds, onSelect, noun, user, teamMembers, applyOne, onSetActive, onResult }: BulkAccessBarProps) {
  const [isChoosingAccess, setIsChoosingAccess] = useState(false);
  const { busy: isBusy, save } = useSaving();
  useEffect(() => void AccessDialog.fetch(), []);
  const run = async (apply: (id: string) => unknown) => {
    let refused = selectedIds;
    const hasRun = await save(async () => {
      const result = await applyToEach(selectedIds, apply);
      refused = result.failed;
      onResult?.(bulkResultMessage(result), result);
    });
    if (!hasRun) return;
    // The focus must return to the bar before the bar unmounts, or the next Tab starts at the top of the page.
    flushSync(() => setIsChoosingAccess(false));
    await Promise.resolve();
    // They show which rows the change has left as they were.
    onSelect(new Set(refused));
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
      <GhostButton size="sm" disabled={isBusy} onClick={() => onSelect(emptySelection())}>
        Clear
      </GhostButton>
      {applyOne && isChoosingAccess && (
        <Suspense>
          <AccessDialog
            rows={pluralize(selectedIds.length, `selected ${noun}`)}
            noun={noun}
            user={user}
            teamMembers={teamMembers}
            isSaving={isBusy}
            onClose={() => setIsChoosingAccess(false)}
            onSave={(patch) => run((id) => applyOne(id, patch))}
          />
        </Suspense>
      )}
    </div>
  );
}
