import type { BillReminder } from '../../bills/bill-request-list';
import type { VendorComplianceSummaryRow } from '../../companies/vendor-api';
import type { ReadyStatusReport } from '../../invoices/status-report-api';
import type { PlatformBill } from '../../state/bill';
import type { PlatformCompany, PlatformContact } from '../../state/company';
import type { Approval, Notification, PurchaseOrder, PurchaseRequest } from '../../state/data';
import type { PlatformInvoice } from '../../state/invoice';
import type { PlatformComment, PlatformWork } from '../../state/work';
import type { TemplateListEntry } from '../../templates/template-entry';

/** A work whose fees are being billed. */
type ActiveBilling = { id: number; workId: string; workName: string; companyName: string; fees: unknown };

/** The value of each list. It is null for lists whose response is stored in the workspace's `data`. */
export type ListValues = {
  notifications: { items: Notification[]; unread: number };
  members: null;
  expenseApprovals: null;
  invoiceApprovals: null;
  organization: null;
  invoiceDefaults: null;
  activeBilling: ActiveBilling[];
  works: PlatformWork[];
  /** Companies and contacts arrive together. */
  directory: { companies: PlatformCompany[]; contacts: PlatformContact[] };
  /** Contractors' document checklists, by company id. */
  vendorChecklists: ReadonlyMap<string, VendorComplianceSummaryRow>;
  invoices: PlatformInvoice[];
  /** Open bill requests first, then bills. */
  bills: PlatformBill[];
  billReminders: BillReminder[];
  statusReports: ReadyStatusReport[];
  approvals: Approval[];
  purchaseOrders: PurchaseOrder[];
  purchaseRequests: PurchaseRequest[];
  templates: TemplateListEntry[];
  companyComments: { companyId: string; comments: PlatformComment[] } | null;
};

export const NOTHING_YET: ListValues = {
  notifications: { items: [], unread: 0 },
  members: null,
  expenseApprovals: null,
  invoiceApprovals: null,
  organization: null,
  invoiceDefaults: null,
  activeBilling: [],
  works: [],
  directory: { companies: [], contacts: [] },
  vendorChecklists: new Map(),
  invoices: [],
  bills: [],
  billReminders: [],
  statusReports: [],
  approvals: [],
  purchaseOrders: [],
  purchaseRequests: [],
  templates: [],
  companyComments: null,
};
