import type { InvoiceFilter } from '../../invoices/list/invoice-filters';
import type { Directory, MoneySection } from '../../money/money-sections';
import type { SettingsSection } from '../../settings/settings-sections';

/** `opening` differs for every opening, so that each gets a fresh wizard. */
export type ExpenseWizard = { opening: number; resumeReportId?: number; seedFiles?: File[]; isInReview?: boolean };

export type Nav =
  'home' | 'orders' | 'documents' | 'money' | 'companies' | 'people' | 'notifications' | 'chat' | 'settings';

/** The workspace's navigation state. It is written to the address, and read from it on Back and Forward. */
export type Place = {
  nav: Nav;

  settingsPanel: 'main' | 'approval-rule';
  settingsSection: SettingsSection;
  /** On narrow screens, shows the list of settings sections instead of the current section. */
  settingsList: boolean;
  approvalRuleId: string | null;
  templatesTab: 'mine' | 'provided';
  openTemplateId: string | null;

  chatConversationId: number | null;
  chatThreadId: number | null;

  openWorkId: string | null;
  detailTab: 'overview' | 'activity' | 'comments' | 'documents' | 'financials';
  ordersTab: 'work' | 'purchase_orders' | 'purchase_requests';
  selectedPurchaseOrderId: string | null;
  selectedPurchaseRequestId: string | null;

  openCompanyId: string | null;
  companyTab: 'overview' | 'work' | 'financials' | 'comments' | 'documents';
  companyType: 'all' | 'clients' | 'vendors';

  moneyTab: MoneySection;
  /** The clients or vendors, shown in place of the tab's own screen. It is not written to the address. */
  moneyDirectory: Directory | null;
  invoiceFilter: InvoiceFilter[];
  selectedInvoiceId: string | null;
  selectedBillId: string | null;
  selectedExpenseId: number | null;
  /** The open wizard for an expense report. It is not part of the address. */
  expenseWizard: ExpenseWizard | null;

  signatureFilter: 'all' | 'pending' | 'signed' | 'voided' | 'declined' | 'none';
  attachmentFilter: 'all' | 'attached' | 'unattached';
  openDocId: number | null;
  openBatchKey: string | null;

  selectedEmployeeId: number | null;

  /** Where the back button of a document, invoice or bill leads. It is not written to the address. */
  previewBack: BackTarget | null;
};

/** The company or project page that a record was opened from. `label` is the text of the back button. */
export type BackTarget =
  | { nav: 'companies' | 'vendors'; label: string; companyId: string; tab?: Place['companyTab'] }
  | { nav: 'orders'; label: string; workId: string; tab?: Place['detailTab'] };

export const START: Place = {
  nav: 'home',
  settingsPanel: 'main',
  settingsSection: 'Organization',
  settingsList: false,
  approvalRuleId: null,
  templatesTab: 'mine',
  openTemplateId: null,
  chatConversationId: null,
  chatThreadId: null,
  openWorkId: null,
  detailTab: 'financials',
  ordersTab: 'work',
  selectedPurchaseOrderId: null,
  selectedPurchaseRequestId: null,
  openCompanyId: null,
  companyTab: 'overview',
  companyType: 'clients',
  moneyTab: 'receivables',
  moneyDirectory: null,
  invoiceFilter: [],
  selectedInvoiceId: null,
  selectedBillId: null,
  selectedExpenseId: null,
  expenseWizard: null,
  signatureFilter: 'all',
  attachmentFilter: 'all',
  openDocId: null,
  openBatchKey: null,
  selectedEmployeeId: null,
  previewBack: null,
};

/** The company whose page is open. `openCompanyId` alone also remembers it behind the other sections. */
export const companyOnScreen = ({ nav, moneyDirectory, openCompanyId }: Place) =>
  nav === 'companies' || (nav === 'money' && moneyDirectory) ? openCompanyId : null;

/** Whether one record fills the screen. Phones then hide the navigation. */
export function isDetailOpen(place: Place): boolean {
  const inMoney: Record<MoneySection, unknown[]> = {
    receivables: [place.selectedInvoiceId],
    bills: [place.selectedBillId],
    payables: [place.selectedExpenseId, place.expenseWizard?.isInReview || null],
    approvals: [],
  };
  const open: Record<Nav, unknown[]> = {
    home: [],
    notifications: [],
    settings: [],
    orders: [place.openWorkId, place.selectedPurchaseOrderId, place.selectedPurchaseRequestId],
    documents: [place.openDocId],
    money: place.moneyDirectory ? [place.openCompanyId] : inMoney[place.moneyTab],
    companies: [place.openCompanyId],
    people: [place.selectedEmployeeId],
    chat: [place.chatConversationId],
  };
  return open[place.nav].some((id) => id !== null);
}
