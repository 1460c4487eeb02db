import { isEqual } from '../../lib/is-equal';
import type { ListName, Loaded, Workspace } from '../state';
import type { ListValues } from './values';

export const updateList = (w: Workspace, name: ListName, changes: Partial<Loaded<unknown>>) =>
  w.setState(({ lists }) => ({ lists: { ...lists, [name]: { ...lists[name], ...changes } } }));

/** Changes what a list shows until it is loaded the next time. */
export const changeList = <Name extends ListName>(
  w: Workspace,
  name: Name,
  change: (value: ListValues[Name]) => ListValues[Name],
) => updateList(w, name, { value: change(w.getState().lists[name].value) });

/** What a list has told of a record, by the row that a press has found and shown in its place. */
const toldBefore = new WeakMap<object, object>();

/** Shows what a press has found changed in a record, because the next press goes by that. */
export const showFound = <Name extends 'bills' | 'invoices' | 'works'>(
  w: Workspace,
  name: Name,
  id: string,
  found: Partial<ListValues[Name][number]>,
) =>
  changeList(w, name, (rows) => {
    const shown = rows.map((row) => {
      if (row.id !== id) return row;
      const now = { ...row, ...found };
      toldBefore.set(now, toldBefore.get(row) ?? row);
      return now;
    });
    return shown as typeof rows;
  });

/**
 * Keeps what presses have found when a list is loaded again and only repeats itself: it can be a moment behind, or tell a
 * record otherwise than the record's own answer.
 */
export function keepFound(loaded: unknown, shown: unknown) {
  if (!Array.isArray(loaded) || !Array.isArray(shown)) return loaded;
  const rows = [...loaded];
  for (const found of shown.filter((row) => toldBefore.has(row))) {
    const at = rows.findIndex((row) => isEqual(row, toldBefore.get(found)));
    if (at >= 0) rows[at] = found;
    // The list tells something new. If it now tells what was found, this row stays, and is the list's own from here on.
    else toldBefore.delete(found);
  }
  return rows;
}
