import { isLiveId } from '../../state/ids';
import type { ListName, State, Workspace } from '../state';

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

/** Loads a list once more when the open record is missing from it: a link or a notice can be newer than the list. */
export function watchOpenRecords(w: Workspace): () => void {
  const sought = new Map<ListName, string>();
  function check() {
    const state = w.getState();
    for (const [name, field] of RECORDS) {
      const id = state.place[field];
      if (id === null) sought.delete(name);
      if (id === null || !isLiveId(id) || state.lists[name].state !== 'ready') continue;
      if (sought.get(name) === id || isListed(state, name, id)) continue;
      sought.set(name, id);
      // While the list counts as loading, the screen says that the record is being loaded, and not that it is missing.
      const list = { ...state.lists[name], state: 'loading', asked: state.lists[name].asked + 1 };
      w.setState(({ lists }) => ({ lists: { ...lists, [name]: list } }));
    }
  }
  check();
  return w.subscribe((now, before) => {
    if (now.place !== before.place || now.lists !== before.lists) check();
  });
}
