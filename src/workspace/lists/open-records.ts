import { isLiveId } from '../../state/ids';
import type { ListName, State, Workspace } from '../state';
import { reload } from './loader';

/** The lists from which an open record is taken, with the field of the place that names it. */
const RECORDS = [
  ['works', 'openWorkId'],
  ['directory', 'openCompanyId'],
  ['invoices', 'selectedInvoiceId'],
  ['bills', 'selectedBillId'],
  ['purchaseOrders', 'selectedPurchaseOrderId'],
  ['purchaseRequests', 'selectedPurchaseRequestId'],
] as const;

function isListed({ lists }: State, name: (typeof RECORDS)[number][0], id: string) {
  const rows: { id: string }[] = name === 'directory' ? lists.directory.value.companies : lists[name].value;
  return rows.some((row) => row.id === id);
}

/** How long the server's lists may take to name a record that was just created. */
const BEHIND_MS = 2000;

/** The search for an open record that its list lacks. It is over once the list was loaded after the wait. */
type Search = { id: string; stage: 'first look' | 'waiting' | 'over' };

/**
 * Loads a list again when the open record is missing from it: at once, because a link or a notice can be newer than the
 * list, and after a moment, because the server's own list can be behind.
 */
export function watchOpenRecords(w: Workspace): () => void {
  const searches = new Map<ListName, Search>();

  // While the list counts as loading, the screen says that the record is being loaded, and not that it is missing.
  const countAsLoading = (name: ListName) =>
    w.setState(({ lists }) => ({ lists: { ...lists, [name]: { ...lists[name], state: 'loading' } } }));

  function lookFor(id: string, name: ListName) {
    const search = searches.get(name);
    if (search?.stage === 'over') return;
    countAsLoading(name);
    if (!search) {
      searches.set(name, { id, stage: 'first look' });
      reload(w, name);
    } else if (search.stage === 'first look') {
      search.stage = 'waiting';
      setTimeout(() => {
        search.stage = 'over';
        reload(w, name);
      }, BEHIND_MS);
    }
  }

  function check() {
    for (const [name, field] of RECORDS) {
      const state = w.getState();
      const id = state.place[field];
      const search = searches.get(name);
      if (search && (search.id !== id || isListed(state, name, search.id))) {
        searches.delete(name);
        // The list itself is shown now, and must not go on waiting.
        if (search.stage === 'waiting') reload(w, name);
      }
      if (id === null || !isLiveId(id) || state.lists[name].state !== 'ready') continue;
      if (!isListed(state, name, id)) lookFor(id, name);
    }
  }
  check();
  return w.subscribe((now, before) => {
    if (now.place !== before.place || now.lists !== before.lists) check();
  });
}
