import { UNPAID_BILL_STATUSES } from '../../bills/bill-rules';
import { canSeeShared, fullName, viewerIdFor } from '../../state/sharing';
import { derived } from '../derived';
import { effectiveMoneyTab } from '../place/money-tabs';
import { isDetailOpen } from '../place/place';
import type { ListName, State } from '../state';

// Selectors for the records that the workspace shows: the server's lists, or the sample's data.

export const companiesShown = ({ server, lists, data }: State) =>
  server ? lists.directory.value.companies : data.companies;
export const invoicesShown = ({ server, lists, data }: State) => (server ? lists.invoices.value : data.invoices);
/** The currency of the default invoice template. */
export const usualCurrency = ({ data }: State) => data.invoiceTemplate.currency;
export const billsShown = ({ server, lists, data }: State) => (server ? lists.bills.value : data.bills);
export const approvalsShown = ({ server, lists, data }: State) => (server ? lists.approvals.value : data.approvals);

export const viewer = derived(
  [({ server }) => server?.me.user.id, ({ data }) => data.user, ({ data }) => data.teamMembers],
  (meId, user, members) => ({ id: viewerIdFor(meId, user, members), name: fullName(user) }),
);

/** The projects that the person may see. The sample shows none. */
export const worksShown = derived([({ lists }) => lists.works.value, viewer], (works, person) =>
  works.filter((work) => canSeeShared(work, person)),
);

/** The sample lists no projects, but one that was just created there must open. */
export const openWorkShown = (state: State) =>
  (state.server ? worksShown(state) : state.data.works).find(({ id }) => id === state.place.openWorkId);

/** The invoices that the person may see. The sample shows none. */
export const invoiceRows = derived([({ lists }) => lists.invoices.value, viewer], (invoices, person) =>
  invoices.filter((invoice) => canSeeShared(invoice, person)),
);

export const openInvoiceShown = derived([invoiceRows, ({ place }) => place.selectedInvoiceId], (invoices, openId) =>
  openId === null ? undefined : invoices.find(({ id }) => id === openId),
);

export const openBillShown = ({ lists, place }: State) =>
  place.selectedBillId === null ? undefined : lists.bills.value.find(({ id }) => id === place.selectedBillId);

/** Clients and vendors that the person may see, each with what is owed to it. The sample shows none. */
export const companyRows = derived(
  [({ lists }) => lists.directory.value.companies, ({ lists }) => lists.bills.value, viewer],
  (companies, bills, person) => {
    const owed = new Map<string, number>();
    for (const { supplierId, amount, status } of bills) {
      if (status && UNPAID_BILL_STATUSES.includes(status)) owed.set(supplierId, (owed.get(supplierId) ?? 0) + amount);
    }
    return companies
      .filter((company) => canSeeShared(company, person))
      .map((company) => (owed.has(company.id) ? { ...company, outstandingAp: owed.get(company.id) ?? 0 } : company));
  },
);

/** The members who can be mentioned in a comment: everybody but the signed-in person. */
export const mentionMembers = derived([({ data }) => data.teamMembers, ({ data }) => data.user.email], (members, own) =>
  members
    .filter(({ status, email }) => status !== 'Disabled' && email !== own)
    .map(({ id, name, email }) => ({ id, name, email })),
);

/** Whether any of these lists is still waiting for its first response. */
export const isArriving = ({ server, lists }: State, ...names: ListName[]) =>
  server !== null && names.some((name) => ['waiting', 'loading'].includes(lists[name].state));

/** Whether one record fills the screen. A link to a deleted or hidden record shows the list instead. */
export function isRecordShown(state: State): boolean {
  const { nav, openCompanyId, openWorkId, selectedInvoiceId, moneyDirectory } = state.place;
  if (nav === 'money' && selectedInvoiceId && effectiveMoneyTab(state) === 'receivables') {
    return isArriving(state, 'invoices') || openInvoiceShown(state) !== undefined;
  }
  if (nav === 'money' && state.place.selectedBillId && effectiveMoneyTab(state) === 'bills') {
    return isArriving(state, 'bills') || openBillShown(state) !== undefined;
  }
  if (nav === 'orders' && openWorkId) return isArriving(state, 'works') || openWorkShown(state) !== undefined;
  const isMissing =
    (nav === 'companies' || (nav === 'money' && moneyDirectory !== null)) &&
    !isArriving(state, 'directory') &&
    !companyRows(state).some(({ id }) => id === openCompanyId);
  return isDetailOpen({ ...state.place, moneyTab: effectiveMoneyTab(state) }) && !isMissing;
}
