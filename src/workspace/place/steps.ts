import type { Directory, MoneySection } from '../../money/money-sections';
import type { SettingsSection } from '../../settings/settings-sections';
import type { Nav, Place } from './place';

/** A change to the place. Several can be combined in one navigation: `go(w, closeCompany, openMoneyTab('bills'))`. */
export type Step = Partial<Place>;

/** The fields that are reset when a section is opened from the navigation. */
const AFRESH: Partial<Record<Nav, Step>> = {
  orders: { openWorkId: null },
  companies: { openCompanyId: null },
  people: { selectedEmployeeId: null },
  chat: { chatConversationId: null, chatThreadId: null },
  settings: { settingsPanel: 'main', settingsList: true },
};
export const openSection = (nav: Nav): Step => ({ nav, previewBack: null, ...AFRESH[nav] });

export const openSettingsSection = (settingsSection: SettingsSection): Step => ({
  nav: 'settings',
  settingsPanel: 'main',
  settingsList: false,
  settingsSection,
});

export const closeCompany: Step = { openCompanyId: null, companyTab: 'overview' };
export const openCompany = (id: string): Step => ({
  nav: 'companies',
  openCompanyId: id,
  companyTab: 'overview',
});
export const openClients: Step = { ...openSection('companies'), ...closeCompany, companyType: 'clients' };
export const openVendors: Step = { ...openClients, companyType: 'vendors' };

export const openWork = (id: string, detailTab: Place['detailTab'] = 'financials'): Step => ({
  nav: 'orders',
  openWorkId: id,
  detailTab,
});
export const openProjects: Step = {
  ...openSection('orders'),
  ordersTab: 'work',
  // An order left open on another tab would hide the phone's navigation on this tab.
  selectedPurchaseOrderId: null,
  selectedPurchaseRequestId: null,
};

export function openMoneyTab(moneyTab: MoneySection): Step {
  const step: Step = {
    nav: 'money',
    moneyTab,
    moneyDirectory: null,
    previewBack: null,
    expenseWizard: null,
    selectedInvoiceId: null,
    selectedBillId: null,
  };
  if (moneyTab !== 'payables') step.selectedExpenseId = null;
  return step;
}
/** Opens a Money tab afresh, or the clients or vendors beside it. */
export const openMoneyDirectory = (tab: MoneySection, moneyDirectory: Directory | null = null): Step => ({
  ...openMoneyTab(tab),
  ...closeCompany,
  moneyDirectory,
});
export const openInvoice = (id: string): Step => ({ ...openMoneyTab('receivables'), selectedInvoiceId: id });
export const openBill = (id: string): Step => ({ ...openMoneyTab('bills'), selectedBillId: id });
export const openExpense = (id: number): Step => ({ ...openMoneyTab('payables'), selectedExpenseId: id });

export const openDocument = (id: number): Step => ({
  nav: 'documents',
  openDocId: id,
  openBatchKey: null,
  previewBack: null,
});

export const openConversation = (id: number, thread: number | null = null): Step => ({
  nav: 'chat',
  chatConversationId: id,
  chatThreadId: thread,
});
