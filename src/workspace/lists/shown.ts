import { UNPAID_BILL_STATUSES } from '../../bills/bill-rules';
import type { MoneySection } from '../../money/money-sections';
import { isPendingId } from '../../state/ids';
import { canSeeShared, fullName, viewerIdFor } from '../../state/sharing';
import { derived } from '../derived';
import { effectiveMoneyTab } from '../place/money-tabs';
import { isDetailOpen, type Nav } from '../place/place';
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

export type OpenRecord = {
  field: 'openWorkId' | 'openCompanyId' | 'selectedInvoiceId' | 'selectedBillId';
  list: ListName;
  name: string;
  find: (state: State) => unknown;
};
const WORK: OpenRecord = { field: 'openWorkId', list: 'works', name: 'project', find: openWorkShown };
const INVOICE: OpenRecord = { field: 'selectedInvoiceId', list: 'invoices', name: 'invoice', find: openInvoiceShown };
const BILL: OpenRecord = { field: 'selectedBillId', list: 'bills', name: 'bill', find: openBillShown };
const COMPANY: OpenRecord = {
  field: 'openCompanyId',
  list: 'directory',
  name: 'company',
  find: (state) => companyRows(state).find(({ id }) => id === state.place.openCompanyId),
};

/** The record that is open in the current section, if it is one that opens in place of its list. */
function openRecord(state: State): OpenRecord | undefined {
  const { nav, moneyDirectory } = state.place;
  const inMoney: Partial<Record<MoneySection, OpenRecord>> = { receivables: INVOICE, bills: BILL };
  const inSection: Partial<Record<Nav, OpenRecord>> = {
    orders: WORK,
    companies: COMPANY,
    money: moneyDirectory ? COMPANY : inMoney[effectiveMoneyTab(state)],
  };
  const record = inSection[nav];
  return record && state.place[record.field] === null ? undefined : record;
}

/** Whether one record fills the screen. */
export function isRecordShown(state: State): boolean {
  const record = openRecord(state);
  if (record) return isArriving(state, record.list) || record.find(state) !== undefined;
  return isDetailOpen({ ...state.place, moneyTab: effectiveMoneyTab(state) });
}

/**
 * The open record that its list lacks, also after `watchOpenRecords` has had the list loaded again for it. A bill request
 * is not missing: it ends when its bill arrives, and the list then shows that.
 */
export function missingRecord(state: State): OpenRecord | undefined {
  const record = openRecord(state);
  if (!record || !state.server || isPendingId(state.place[record.field] ?? '')) return undefined;
  const isMissing = state.lists[record.list].state === 'ready' && record.find(state) === undefined;
  return isMissing ? record : undefined;
}
