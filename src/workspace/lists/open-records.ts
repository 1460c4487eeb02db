import { isLiveId } from '../../state/ids';
import type { ListName, State, Workspace } from '../state';
import { updateList } from './change-list';
import { reload } from './loader';

/** The lists from which an open record is taken, with the field of the place that names it. */
const RECORDS = [
  { name: 'works', field: 'openWorkId' },
  { name: 'directory', field: 'openCompanyId' },
  { name: 'invoices', field: 'selectedInvoiceId' },
  { name: 'bills', field: 'selectedBillId' },
  { name: 'purchaseOrders', field: 'selectedPurchaseOrderId' },
  { name: 'purchaseRequests', field: 'selectedPurchaseRequestId' },
] as const;

/** The id of the open record, if its list lacks it. */
function unlistedId({ place, lists }: State, { name, field }: (typeof RECORDS)[number]) {
  const id = place[field];
  const rows: { id: string }[] = name === 'directory' ? lists.directory.value.companies : lists[name].value;
  const isListed = rows.some((row) => row.id === id);
  return id !== null && isLiveId(id) && !isListed ? id : null;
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

  /** While the list counts as loading, the screen says that the record is being loaded, and not that it is missing. */
  const countAsLoading = (name: ListName) => updateList(w, name, { state: 'loading' });

  function begin(name: ListName, id: string) {
    searches.set(name, { id, stage: 'first look' });
    countAsLoading(name);
    reload(w, name);
  }

  /** Called when the list was loaded again and still lacks the record. */
  function goOn(name: ListName, search: Search) {
    if (search.stage === 'last look') return;
    countAsLoading(name);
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
    if (w.getState().lists[name].state === 'loading') updateList(w, name, { state: 'ready' });
  }

  function check() {
    for (const record of RECORDS) {
      const { name } = record;
      const id = unlistedId(w.getState(), record);
      const search = searches.get(name);
      if (search && search.id !== id) end(name);
      if (id === null || w.getState().lists[name].state !== 'ready') continue;
      if (search?.id === id) goOn(name, search);
      else begin(name, id);
    }
  }
  check();
  return w.subscribe((now, before) => {
    if (now.place !== before.place || now.lists !== before.lists) check();
  });
}
