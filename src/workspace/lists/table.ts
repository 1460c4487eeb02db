import { billFromApi, listBills } from '../../bills/bill-list';
import { billRequestFromApi, listBillReminders, listBillRequests } from '../../bills/bill-request-list';
import { listAllContacts, listCompanies, toPlatformCompany, toPlatformContact } from '../../companies/company-list';
import { invoiceRowFromApi, listInvoices } from '../../invoices/invoice-list';
import { listReadyStatusReports } from '../../invoices/status-report-api';
import { ApiError, emptyIfForbidden, UNREACHABLE } from '../../lib/requests/api-error';
import { getOrganization } from '../../lib/requests/organization-api';
import { listComments, toPlatformComment } from '../../records/comments/comment-list';
import type { PlatformData } from '../../state/data';
import { isLiveId, liveId, liveNumber } from '../../state/ids';
import type { InvoiceTemplate } from '../../state/invoice-template';
import { withOrganization, withSender } from '../../state/organization-template';
import { getApprovalChain } from '../../team/approval-chain-list';
import { approvalFromApi, listApprovals } from '../../team/approval-list';
import { listMembers, memberFromApi } from '../../team/member-list';
import {
  getInvoiceTemplateSettings,
  type InvoiceTemplateRecord,
  invoiceTemplateFromApi,
  listInvoiceTemplates,
} from '../../templates/invoice-template-list';
import { listActiveBilling } from '../../work/billing-list';
import { listWorks, toPlatformWork } from '../../work/work-list';
import { marksBeingSaved } from '../notifications/feed';
import { listNotifications, notificationFromApi } from '../notifications/notification-api';
import { isMember, personMay } from '../person';
import { shownDirectory } from '../place/money-tabs';
import type { Nav } from '../place/place';
import type { State } from '../state';
import { loadInvoiceApprovals, withRule } from './approval-move';
import type { Late, Table } from './loader';

/** Reports a failed import as an unreachable server, in place of the browser's own error text. */
const unreachable = () => Promise.reject(new ApiError(0, UNREACHABLE));

const at =
  (...sections: Nav[]) =>
  ({ place }: State) =>
    sections.includes(place.nav);
/** Wants a list from the first visit to one of these sections. Never in the vendor navigation. */
const openedAt =
  (...sections: Nav[]) =>
  (state: State) =>
    isMember(state) && at(...sections)(state);
/** Like `openedAt`, but opening the search also counts. */
const searchedOrAt =
  (...sections: Nav[]) =>
  (state: State) =>
    isMember(state) && (state.searchOpened !== null || at(...sections)(state));

const isAtTemplates = ({ place }: State) => place.nav === 'settings' && place.settingsSection === 'Templates';

/** Stores a response in the workspace's `data` instead of in the list. */
const into =
  (change: (data: PlatformData) => PlatformData): Late<null> =>
  ({ data }) => ({ data: change(data) });

/** The settings that a template's record holds. The name and the logo in it can be older than the organization's. */
export function settingsIn(record: InvoiceTemplateRecord, now: InvoiceTemplate, { lists, data }: State) {
  const settings = invoiceTemplateFromApi(record, now);
  return lists.organization.state === 'ready' ? withSender(data.organization, settings) : settings;
}

/**
 * Every list that the workspace loads by itself, in the order in which the requests are sent. A list that the home does
 * not ask for imports its client inside `load`, which keeps that client out of the first load.
 */
export const TABLE: Table = {
  notifications: {
    load: async ({ getToken }) => {
      const marks = marksBeingSaved();
      if (marks) await marks;
      const { items, unread } = await listNotifications(getToken, 100);
      return { items: items.map((row) => notificationFromApi(row)), unread };
    },
  },
  members: {
    wanted: () => true,
    neverEmpty: true,
    load: async ({ getToken }) => {
      const teamMembers = (await listMembers(getToken)).map((row) => memberFromApi(row));
      return into((data) => ({ ...data, teamMembers }));
    },
  },
  expenseApprovals: {
    load: async ({ getToken }) => into(withRule(await getApprovalChain('expense_report', getToken))),
  },
  invoiceApprovals: { load: async (server) => into(await loadInvoiceApprovals(server)) },
  organization: {
    neverEmpty: true,
    load: async ({ getToken }) => {
      const organization = await getOrganization(getToken);
      return (state) => {
        const data = withOrganization(organization)(state.data);
        const isToBeSetUp = organization.onboardingCompleted === false && personMay(state, 'manage_settings');
        return isToBeSetUp ? { data, onboardingOpen: true } : { data };
      };
    },
  },
  invoiceDefaults: {
    load: async ({ getToken }) => {
      const record = await getInvoiceTemplateSettings(getToken);
      return (state) => ({
        data: { ...state.data, invoiceTemplate: settingsIn(record, state.data.invoiceTemplate, state) },
      });
    },
  },
  activeBilling: {
    about: ({ place }) => place.nav,
    load: async ({ getToken }) =>
      (await listActiveBilling(getToken)).map(({ id, work_id, work_name, company_name, fees }) => ({
        id,
        workId: liveId(work_id),
        workName: work_name ?? '',
        companyName: company_name ?? '',
        fees,
      })),
    emptyWhenFailed: true,
  },
  works: {
    wanted(state) {
      if (!isMember(state)) return false;
      const isOffered = Boolean(state.createDialog || state.smartCreate || state.invoicePanel);
      return isOffered || shownDirectory(state) !== null || searchedOrAt('home', 'orders', 'companies')(state);
    },
    load: async ({ getToken }) => (await listWorks(getToken)).map(toPlatformWork),
  },
  directory: {
    wanted: isMember,
    load: async ({ getToken }) => {
      const [companies, contacts] = await Promise.all([
        listCompanies(getToken),
        listAllContacts(getToken).catch(emptyIfForbidden),
      ]);
      return { companies: companies.map(toPlatformCompany), contacts: contacts.map(toPlatformContact) };
    },
  },
  vendorChecklists: {
    wanted: isMember,
    about(state) {
      const { nav, companyType } = state.place;
      const shown = nav === 'companies' ? companyType : shownDirectory(state);
      return shown === 'vendors' ? 'vendors' : null;
    },
    load: async ({ getToken }) => {
      const { listVendorChecklists } = await import('../../companies/vendor-api').catch(unreachable);
      return new Map((await listVendorChecklists(getToken)).map((row) => [liveId(row.company_id), row]));
    },
    follows: ['directory'],
  },
  invoices: {
    // The next number of a template must not be one that an invoice has.
    wanted: (state) =>
      searchedOrAt('home', 'orders', 'companies', 'money')(state) || (isMember(state) && isAtTemplates(state)),
    load: async ({ getToken }) => (await listInvoices(getToken)).map(invoiceRowFromApi),
  },
  bills: {
    wanted(state) {
      // The search loads bills for vendors too: bills are all that they can search.
      if (state.searchOpened !== null) return true;
      return isMember(state) ? at('home', 'orders', 'companies', 'money')(state) : at('money')(state);
    },
    load: async ({ getToken }) => {
      const requests = listBillRequests(getToken).catch(() => []);
      const bills = await listBills(getToken);
      return [...(await requests).map(billRequestFromApi), ...bills.map(billFromApi)];
    },
  },
  billReminders: {
    wanted: (state) => openedAt('home', 'money')(state) && personMay(state, 'manage_bills'),
    load: async ({ getToken }) =>
      (await listBillReminders(getToken)).map(({ company_id, company_name, day_of_month, last_sent_on }) => ({
        companyId: liveId(company_id),
        companyName: company_name ?? '',
        dayOfMonth: day_of_month,
        lastSentOn: last_sent_on,
      })),
    emptyWhenFailed: true,
  },
  statusReports: {
    wanted: openedAt('home', 'money'),
    load: async ({ getToken }) =>
      (await listReadyStatusReports(getToken)).map(({ id, filename, invoice_count, created_at, format }) => ({
        id,
        filename: filename || `invoice-status-report-${id}`,
        invoiceCount: invoice_count ?? 0,
        createdAt: created_at,
        format: format === 'pdf' ? 'pdf' : 'xlsx',
      })),
    emptyWhenFailed: true,
  },
  approvals: {
    wanted: isMember,
    load: async ({ getToken }) => (await listApprovals(getToken)).map(approvalFromApi),
    follows: ['invoices', 'bills', 'purchaseRequests'],
  },
  purchaseOrders: {
    wanted(state) {
      if (openedAt('orders', 'money')(state)) return true;
      // The bills on a company's Money tab name their orders.
      const isAtCompanyMoney = openedAt('companies')(state) && state.place.companyTab === 'financials';
      return isAtCompanyMoney && personMay(state, 'view_purchase_orders');
    },
    load: async ({ getToken }) => {
      const { listPurchaseOrders, purchaseOrderFromApi } = await import('../../purchasing/purchase-api').catch(
        unreachable,
      );
      return (await listPurchaseOrders(getToken)).map(purchaseOrderFromApi);
    },
  },
  purchaseRequests: {
    wanted: openedAt('orders'),
    load: async ({ getToken }) => {
      const { listPurchaseRequests, purchaseRequestFromApi } = await import('../../purchasing/purchase-api').catch(
        unreachable,
      );
      return (await listPurchaseRequests(getToken)).map(purchaseRequestFromApi);
    },
  },
  templates: {
    wanted: (state) => state.newDocument !== null || state.place.nav === 'documents' || isAtTemplates(state),
    // Templates take their settings from the invoice defaults, so they reload when the defaults change.
    about: ({ data }) => data.invoiceTemplate,
    load: async ({ getToken }) => {
      const [rows, { mergeTemplates }] = await Promise.all([
        listInvoiceTemplates(getToken),
        import('./templates').catch(unreachable),
      ]);
      return ({ lists, data }) => ({ value: mergeTemplates(rows, lists.templates.value, data) });
    },
  },
  companyComments: {
    about: ({ place }) => (place.openCompanyId && isLiveId(place.openCompanyId) ? place.openCompanyId : null),
    load: async ({ getToken }, { place }) => {
      const companyId = place.openCompanyId ?? '';
      const rows = await listComments('company', liveNumber(companyId), getToken).catch(emptyIfForbidden);
      return { companyId, comments: rows.map((row) => toPlatformComment(row)) };
    },
    follows: ['works'],
  },
};
