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

/** The search for an open record that its list lacks. After the last look, the record counts as missing. */
type Search = { id: string; stage: 'first look' | 'waiting' | 'last look' };

/**
 * Loads a list again when the open record is missing from it: at once, because a link or a notice can be newer than the
 * list, and after a moment, because the server's own list can be behind.
 */
export function watchOpenRecords(w: Workspace): () => void {
  const searches = new Map<ListName, Search>();

  // While the list counts as loading, the screen says that the record is being loaded, and not that it is missing.
  const countAs = (state: 'loading' | 'ready', name: ListName) =>
    w.setState(({ lists }) => ({ lists: { ...lists, [name]: { ...lists[name], state } } }));

  function begin(name: ListName, id: string) {
    searches.set(name, { id, stage: 'first look' });
    countAs('loading', name);
    reload(w, name);
  }

  /** Called when the list was loaded again and still lacks the record. */
  function goOn(name: ListName, search: Search) {
    if (search.stage === 'last look') return;
    countAs('loading', name);
    if (search.stage === 'waiting') return;
    search.stage = 'waiting';
    setTimeout(() => {
      search.stage = 'last look';
      reload(w, name);
    }, BEHIND_MS);
  }

  /** Called when the record was found or left. The list's rows are there, so nobody has to wait for them. */
  function end(name: ListName) {
    searches.delete(name);
    if (w.getState().lists[name].state === 'loading') countAs('ready', name);
  }

  function check() {
    for (const [name, field] of RECORDS) {
      const id = w.getState().place[field];
      const isSought = id !== null && isLiveId(id) && !isListed(w.getState(), name, id);
      if (searches.has(name) && !(isSought && searches.get(name)?.id === id)) end(name);
      if (!isSought || w.getState().lists[name].state !== 'ready') continue;
      const search = searches.get(name);
      if (search) goOn(name, search);
      else begin(name, id);
    }
  }
  check();
  return w.subscribe((now, before) => {
    if (now.place !== before.place || now.lists !== before.lists) check();
  });
}
