/*
 * Gathers rows, loading states and rights from the store into the one object that a company's page
 * reads. Works, invoices and bills carry a status with a retry; purchase orders are passed as bare
 * rows.
 */
import type { CompanyRecords, Listed } from '../../company-screens/detail/company-records';
import { reload } from '../lists/loader';
import { billsShown, invoicesShown, isArriving, worksShown } from '../lists/shown';
import { personMay } from '../person';
import type { ListName, State } from '../state';
import { useHandle, useWorkspace } from '../workspace';

/**
 * `shown` picks the rows and `name` the list whose state is reported, so both must concern the
 * same records. All hooks run before the early return, which keeps their order the same in every
 * rendering.
 */
function useListed<Row>(name: ListName, shown: (state: State) => Row[]): Listed<Row> {
  const w = useHandle();
  const rows = useWorkspace(shown);
  const list = useWorkspace(({ lists }) => lists[name]);
  const isLoading = useWorkspace((state) => isArriving(state, name));
  // Failure is checked before loading, and the rows are still passed along with it.
  if (list.state === 'failed') return { rows, status: { failed: list.why, onRetry: () => reload(w, name) } };
  return { rows, status: isLoading ? 'loading' : 'ready' };
}

/** What the page of a company shows under its tabs. */
export function useCompanyRecords(): CompanyRecords {
  return {
    works: useListed('works', worksShown),
    invoices: useListed('invoices', invoicesShown),
    bills: useListed('bills', billsShown),
    purchaseOrders: useWorkspace(({ lists }) => lists.purchaseOrders.value),
    rights: {
      viewInvoices: useWorkspace((state) => personMay(state, 'view_invoices')),
      viewBills: useWorkspace((state) => personMay(state, 'view_bills')),
      manageBills: useWorkspace((state) => personMay(state, 'manage_bills')),
      assignRoles: useWorkspace((state) => personMay(state, 'manage_users_roles')),
    },
  };
}
