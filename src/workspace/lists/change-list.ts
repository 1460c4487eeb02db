import { isEqual } from '../../lib/is-equal';
import type { ListName, Workspace } from '../state';
import type { ListValues } from './values';

/** Changes what a list shows until it is loaded the next time. */
export const changeList = <Name extends ListName>(
  w: Workspace,
  name: Name,
  change: (value: ListValues[Name]) => ListValues[Name],
) => w.setState(({ lists }) => ({ lists: { ...lists, [name]: { ...lists[name], value: change(lists[name].value) } } }));

/** Ends the watch over a record, by its list and id. */
const watches = new Map<string, () => void>();

/**
 * Shows what a press has found changed in a record, because the next press goes by that. It stays when the list is loaded
 * again and only repeats itself: a list can be a moment behind, or tell a record otherwise than the record's own answer.
 */
export function showFound<Name extends 'bills' | 'invoices' | 'works'>(
  w: Workspace,
  name: Name,
  id: string,
  found: Partial<ListValues[Name][number]>,
) {
  const rowNow = () => w.getState().lists[name].value.find((row) => row.id === id);
  const listed = rowNow();
  watches.get(`${name} ${id}`)?.();
  if (!listed || isEqual({ ...listed, ...found }, listed)) return;
  const show = () =>
    changeList(w, name, (rows) => rows.map((row) => (row.id === id ? { ...row, ...found } : row)) as typeof rows);
  show();
  const end = w.subscribe(({ lists }, before) => {
    if (lists[name].value !== before.lists[name].value && isEqual(rowNow(), listed)) show();
  });
  watches.set(`${name} ${id}`, end);
}
