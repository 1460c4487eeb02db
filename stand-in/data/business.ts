import type { ApiBill } from '../../src/bills/bill-list.ts';
import type { BillRequest } from '../../src/bills/bill-request-list.ts';
import type { ApiCompany, ApiContact } from '../../src/companies/company-list.ts';
import type { VendorBillSchedule } from '../../src/companies/vendor-api.ts';
import type {
  InvoiceLineRecord,
  InvoicePayment,
  InvoiceRecord,
  StripeAccountChoice,
} from '../../src/invoices/invoice-record.ts';
import type { ReportSchedule } from '../../src/invoices/list/report-api.ts';
import type { ApiStatusReport } from '../../src/invoices/status-report-api.ts';
import type { ApiPurchaseOrder, ApiPurchaseRequest } from '../../src/purchasing/purchase-api.ts';
import type { ApiComment } from '../../src/records/comments/comment-list.ts';
import type { ApiSharing, Visibility } from '../../src/state/sharing.ts';
import type { ApprovalChainKind } from '../../src/team/approval-chain-list.ts';
import type { InvoiceTemplateRecord } from '../../src/templates/invoice-template-list.ts';
import type { FullWork } from '../../src/work/work-list.ts';
import type { ApiNotification } from '../../src/workspace/notifications/notification-api.ts';
import { startingTemplate } from '../demo-data/template.ts';
import type { KeptFile } from '../files/store.ts';
import type { KeptRequest } from '../signatures/requests.ts';
import type { Schedule } from './billing.ts';
import type { KeptEmployee } from './employees.ts';
import type { Expense } from './expenses.ts';
import { wantsNotice } from './notification-prefs.ts';
import type { Organization, Person } from './people.ts';
import type { NamedTemplate } from './templates.ts';

/** A record's sharing. Lists show the first owner. */
export type Owned = { id: number; owners: Person[]; guests: Person[]; visibility: Visibility };

/** A record as stored: without the `Told` fields, which are computed from other records or depend on the caller. */
type Kept<Wire, Told extends keyof Wire> = Owned & Omit<Wire, keyof ApiSharing | Told>;

export type Company = Kept<ApiCompany, 'owner_name'>;
export type Contact = ApiContact;
export type Work = Kept<
  FullWork,
  'company_id' | 'company_name' | 'companies' | 'owner' | 'purchases' | 'comments' | 'documents'
> & {
  company_ids: number[];
};
export type Invoice = Kept<
  InvoiceRecord,
  | 'company_name'
  | 'work_name'
  | 'contact_name'
  | 'contact_email'
  | 'owner_name'
  | 'creator_name'
  | 'created_by_user_id'
  | 'subtotal'
  | 'discount_amount'
  | 'tax_amount'
  | 'total'
  | 'balance'
  | 'approval_steps'
  | 'can_decide'
> & {
  terms: string;
  updated_at: string;
  lines: InvoiceLineRecord[];
  payments: InvoicePayment[];
  approvedBy: Person[];
  /** Set when the first owner did not write the invoice. */
  creator?: Person;
};
export type Bill = Kept<
  ApiBill,
  | 'supplier_name'
  | 'work_name'
  | 'amount'
  | 'match'
  | 'comments'
  | 'owner_name'
  | 'contact_name'
  | 'vendor_email'
  | 'supplier_address'
  | 'organization_name'
  | 'organization_address'
  | 'approver_user_id'
> & {
  lines: NonNullable<ApiBill['lines']>;
  activity: NonNullable<ApiBill['activity']>;
  approver: Person;
  /** The day on which it was paid. */
  paid_on?: string;
};
export type PurchaseOrder = Kept<ApiPurchaseOrder, 'supplier_name' | 'work_name'>;
export type PurchaseRequest = Kept<ApiPurchaseRequest, 'supplier_name' | 'work_name' | 'owner_name'> & {
  requested_at: string;
};
/** A finished status report, with the invoices that it covers. */
type StatusReport = Omit<ApiStatusReport, 'invoice_count'> & { invoices: Invoice[] };
/** With `url`, a click on the browser notice leads there and not to its record. */
export type Notice = ApiNotification & { kind: string; to: Person; url?: string };
export type Chain = { enabled: boolean; steps: { approver: Person; min_amount: number }[] };

/** All the records of an organization. */
export type Business = {
  companies: Company[];
  contacts: Contact[];
  works: Work[];
  /** Confirmed payment plans, by work id. */
  billingSchedules: Map<number, Schedule>;
  invoices: Invoice[];
  stripeAccounts: StripeAccountChoice[];
  bills: Bill[];
  /** Newest first. */
  expenses: Expense[];
  employees: KeptEmployee[];
  billRequests: BillRequest[];
  /** Monthly bill reminders, by vendor id. */
  billSchedules: Map<number, VendorBillSchedule>;
  /** Every version of every document, oldest first. */
  files: KeptFile[];
  /** Files that were uploaded together. */
  documentBatches: (Owned & { name: string })[];
  signatureRequests: KeptRequest[];
  purchaseOrders: PurchaseOrder[];
  purchaseRequests: PurchaseRequest[];
  comments: ApiComment[];
  notices: Notice[];
  /** Publishes a new notice over the realtime connection. */
  announce?: (notice: Notice) => void;
  chains: Record<ApprovalChainKind, Chain>;
  template: InvoiceTemplateRecord;
  templates: NamedTemplate[];
  statusReports: StatusReport[];
  reportSchedule?: { settings: ReportSchedule; nextAt: string };
  /** All kinds of record share one id sequence, so that a mixed-up id finds nothing instead of another record. */
  nextId: () => number;
};

/** An empty business, without records. */
export function newBusiness({ id, name }: Organization): Business {
  // Each organization has its own id range, so that an id from another organization finds nothing.
  let lastId = id * 1000;
  return {
    companies: [],
    contacts: [],
    works: [],
    billingSchedules: new Map(),
    invoices: [],
    stripeAccounts: [],
    bills: [],
    expenses: [],
    employees: [],
    billRequests: [],
    billSchedules: new Map(),
    files: [],
    documentBatches: [],
    signatureRequests: [],
    purchaseOrders: [],
    purchaseRequests: [],
    comments: [],
    notices: [],
    chains: { invoice: { enabled: false, steps: [] }, expense_report: { enabled: false, steps: [] } },
    template: startingTemplate(name),
    templates: [],
    statusReports: [],
    nextId: () => ++lastId,
  };
}

export const nameOf = (records: { id: number; name: string }[], id?: number | null) =>
  records.find((record) => record.id === id)?.name ?? '';

export const sumOf = (rows: { amount: number | null }[]) =>
  Math.round(rows.reduce((sum, { amount }) => sum + (amount ?? 0), 0) * 100) / 100;

/** The contact who receives the company's e-mail. */
export const contactOf = ({ contacts }: Business, companyId: number) =>
  contacts.find(({ company_id }) => company_id === companyId);

/** Compares a bill with its purchase order. Null if it has none. */
export function matchOf({ purchaseOrders }: Business, { related_po_id, lines }: Bill) {
  const order = purchaseOrders.find(({ id }) => id === related_po_id);
  if (!order) return null;
  const amount = sumOf(lines);
  const extra = amount - order.cost;
  return {
    po_amount: order.cost,
    received: order.status,
    invoice_amount: amount,
    matches: extra === 0,
    exception_reason: extra ? `$${extra} more than ordered` : null,
  };
}

export const commentsOn = ({ comments }: Business, type: ApiComment['subject_type'], id: number) =>
  comments.filter(({ subject_type, subject_id }) => subject_type === type && subject_id === id);

/** Creates a notice for each of `people`. */
export function notify(
  { notices, nextId, announce }: Business,
  people: Person[],
  notice: Omit<Notice, 'id' | 'read' | 'created_at' | 'to'>,
  created_at = new Date().toISOString(),
) {
  const sent = [...new Set(people)]
    .filter((to) => wantsNotice(to, notice.kind))
    .map((to) => ({ ...notice, id: nextId(), read: false, created_at, to }));
  notices.push(...sent);
  if (announce) sent.forEach(announce);
  return sent;
}

/** Ends what has been shared with a person. A record keeps its only owner. */
export function endGrants(business: Business, person: Person) {
  const { companies, works, invoices, bills, purchaseOrders, purchaseRequests, expenses, documentBatches } = business;
  const purchases = [...purchaseOrders, ...purchaseRequests];
  for (const record of [companies, works, invoices, bills, purchases, expenses, documentBatches].flat<Owned[][]>()) {
    const others = record.owners.filter((owner) => owner !== person);
    if (others.length > 0) record.owners = others;
    record.guests = record.guests.filter((guest) => guest !== person);
  }
}

type Linked = {
  id: number;
  company_id?: number | null;
  company_ids?: number[];
  supplier_id?: number;
  subject_id?: number | null;
  work_id?: number | null;
  related_po_id?: number | null;
};

/** Deletes a record and those that depend on it, and clears other links to it. */
export function forget(business: Business, id: number) {
  const { companies, contacts, works, invoices, bills, billRequests, purchaseOrders, purchaseRequests } = business;
  const records = [companies, contacts, works, invoices, bills, billRequests, purchaseOrders, purchaseRequests];
  const lists: Linked[][] = [
    ...records,
    business.expenses,
    business.employees,
    business.files,
    business.comments,
    business.notices,
  ];
  const gone: number[] = [];
  for (const rows of lists) {
    const stay = rows.filter(({ id: own, company_id, company_ids, supplier_id, subject_id }) => {
      const belongs = [own, company_id, company_ids?.[0], supplier_id, subject_id].includes(id);
      if (belongs) gone.push(own);
      return !belongs;
    });
    for (const row of stay) {
      if (row.work_id === id) row.work_id = null;
      if (row.related_po_id === id) row.related_po_id = null;
    }
    rows.splice(0, rows.length, ...stay);
  }
  business.billSchedules.delete(id);
  business.billingSchedules.delete(id);
  for (const other of gone) if (other !== id) forget(business, other);
}
