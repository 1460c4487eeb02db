import type { OrganizationProfile } from '../lib/requests/organization-api';
import type { PlatformBill } from './bill';
import type { PlatformCompany, PlatformContact } from './company';
import type { PlatformInvoice } from './invoice';
import type { InvoiceTemplate } from './invoice-template';
import type { ArLedger } from './ledger';
import type { Shared } from './sharing';
import type { PlatformWork } from './work';

export type WorkspaceUser = { firstName: string; lastName: string; email: string; role: string };

export type WorkspaceCapabilities = Record<
  | 'quotes'
  | 'sales_orders'
  | 'purchase_requests'
  | 'purchase_orders'
  | 'receiving'
  | 'customer_invoices'
  | 'supplier_bills'
  | 'payments'
  | 'approvals',
  boolean
>;

export type TeamMember = {
  id: string;
  name: string;
  email: string;
  role: string;
  roleId?: number;
  department: string;
  status: 'Active' | 'Invited' | 'Disabled';
  lastActive: string;
  mfaEnrolled?: boolean;
};

export type Team = { id: string; name: string; memberIds: string[] };

export type Product = {
  id: string;
  kind: 'product' | 'service';
  name: string;
  sku?: string;
  unitPrice: number;
  unitCost: number;
  supplierId?: string;
  available: boolean;
  leadTimeDays: number;
};

export type AttentionItem = {
  id: string;
  filter: string[];
  workId?: string;
  companyId?: string;
  workName: string;
  companyName: string;
  event: string;
  aiExplanation: string;
  recommendedAction: string;
  primaryAction: string;
  secondaryAction: string;
  severity: 'info' | 'warning' | 'urgent';
};

export type Playbook = {
  id: string;
  name: string;
  trigger: string;
  enabled: boolean;
  steps: { id: string; action: string; mode: 'Automatic' | 'Requires approval' }[];
  runs: { id: string; at: string; workName: string; result: string; status: 'waiting' | 'success' }[];
};

export type AuditEntry = {
  id: string;
  at: string;
  actor: string;
  action: string;
  objectType: string;
  objectLabel: string;
  before?: string;
  after?: string;
  source: 'user' | 'system' | 'portal';
};

/** A notice of the feed, with the record that it opens, if any. */
export type Notification = {
  id: string;
  kind: string;
  title: string;
  body: string;
  at: string;
  /** The server's time; a local notice has none. */
  createdAt?: string;
  read: boolean;
  /** The server's word for the kind of record, also for a notice that names none. */
  subjectType?: string;
  workId?: string;
  billId?: string;
  invoiceId?: string;
  companyId?: string;
  expenseReportId?: number;
  documentId?: number;
  chatConversationId?: number;
  chatThreadId?: number;
  approvalId?: string;
};

export type ApprovalStatus = 'pending' | 'approved' | 'rejected' | 'changes_requested';

export type ApprovalProgressStep = {
  id: string;
  approverName: string;
  role?: string;
  status: ApprovalStatus;
  decidedAt?: string;
  comment?: string;
};

export type Approval = {
  id: string;
  objectType:
    | 'offer'
    | 'purchase_request'
    | 'invoice'
    | 'invoice_confirm'
    | 'milestone'
    | 'billing_event'
    | 'bill'
    | 'expense_report'
    | 'exception';
  objectId: string;
  objectLabel: string;
  companyName: string;
  workId?: string;
  workName?: string;
  amount?: number;
  marginPct?: number;
  reason: string;
  aiSummary: string;
  requestedBy: string;
  requestedAt: string;
  /** Sent back with a decision, so that the server can refuse it if the record has changed since. */
  version?: string;
  status: ApprovalStatus;
  steps: ApprovalProgressStep[];
  ageLabel: string;
  canDecide?: boolean;
  requestedByMe?: boolean;
  forecastDate?: string;
};

export type ApprovalStep = {
  approverName: string;
  approverUserId?: string;
  minAmount?: number;
  required: boolean;
  role?: string;
};

export type ApprovalRule = {
  id: string;
  name: string;
  objectType: string;
  conditionLabel: string;
  steps: ApprovalStep[];
  enabled: boolean;
  /** The older form of `steps`: only the approvers' names. */
  approverChain?: string[];
};

export type PurchaseRequest = Shared & {
  id: string;
  requester: string;
  supplierId: string;
  supplierName: string;
  description: string;
  estimatedCost: number;
  reason: string;
  workId: string;
  workName: string;
  requiredDate: string;
  approvalStatus: string;
};

export type PurchaseOrder = Shared & {
  id: string;
  number: string;
  supplierId: string;
  supplierName: string;
  items: string;
  quantity: string;
  cost: number;
  deliveryDate: string;
  workId: string;
  workName: string;
  status: string;
};

export type NotificationChannel = 'inApp' | 'email' | 'slack';
export type NotificationPref = {
  key: string;
  label: string;
  inApp: boolean;
  email: boolean;
  slack?: boolean;
  /** The channels that the event offers. The default is in-app and e-mail. */
  channels?: NotificationChannel[];
};

/** A document that was found in somebody's mail. */
export type InboxItem = {
  id: string;
  fileName: string;
  detectedType: string;
  companyName: string;
  amount?: number;
  likelyMatch?: string;
  aiSummary: string;
  primaryAction: string;
  at: string;
  status: 'unprocessed' | 'processed';
};

/**
 * The workspace's data. With a server it holds only the person, the organization and its rules; the sample keeps all
 * its records here.
 */
export type PlatformData = {
  user: WorkspaceUser;
  organization: OrganizationProfile;
  workspace: { preset: string; capabilities: WorkspaceCapabilities };
  teamMembers: TeamMember[];
  teams: Team[];
  companies: PlatformCompany[];
  contacts: PlatformContact[];
  products: Product[];
  works: PlatformWork[];
  attention: AttentionItem[];
  invoices: PlatformInvoice[];
  bills: PlatformBill[];
  purchaseRequests: PurchaseRequest[];
  purchaseOrders: PurchaseOrder[];
  playbooks: Playbook[];
  approvals: Approval[];
  /** Newest first, at most 100. */
  notifications: Notification[];
  /** Newest first, at most 200. */
  auditLog: AuditEntry[];
  approvalRules: ApprovalRule[];
  notificationPrefs: NotificationPref[];
  invoiceTemplate: InvoiceTemplate;
  inbox: InboxItem[];
  ar?: ArLedger;
};
