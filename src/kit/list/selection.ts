/** The ids of the selected rows, including rows that a filter hides. */
export type Selection = ReadonlySet<string>;

export const emptySelection = (): Selection => new Set();

export const toggleSelected = (selection: Selection, id: string) =>
  setSelectedMany(selection, [id], !selection.has(id));

/**
 * Works on a copy, so a new set comes back even when nothing changes. Adding a present id or
 * deleting an absent one has no effect, so duplicates in `ids` don't matter.
 */
export function setSelectedMany(selection: Selection, ids: readonly string[], isSelected: boolean): Selection {
  const next = new Set(selection);
  for (const id of ids) {
    if (isSelected) next.add(id);
    else next.delete(id);
  }
  return next;
}

type SelectionState = 'none' | 'some' | 'all';

export function selectionState(selection: Selection, visibleIds: readonly string[]): SelectionState {
  const count = selection.size && visibleIds.filter((id) => selection.has(id)).length;
  // Must come before the comparison below: with no visible rows, 0 === 0 would give 'all'.
  if (count === 0) return 'none';
  return count === visibleIds.length ? 'all' : 'some';
}
