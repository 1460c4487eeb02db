import type { ApprovalStatus } from '../../src/state/data.ts';
import type { ApiApproval } from '../../src/team/approval-list.ts';
import { refuse } from '../routing/answers.ts';
import { closeBillLink } from './bill-links.ts';
import { waitsForPayment } from './billing.ts';
import {
  type Bill,
  type Business,
  type Invoice,
  matchOf,
  nameOf,
  notify,
  type Owned,
  type PurchaseRequest,
  sumOf,
  type Work,
} from './business.ts';
import { claimsOf, decideExpense, waitsFor as expenseWaitsFor } from './expenses.ts';
import { totalsOf } from './invoice-totals.ts';
import { issue } from './invoicing.ts';
import type { Organization, Person } from './people.ts';
import type { Right } from './rights.ts';

export type Decision = Exclude<ApprovalStatus, 'pending'>;

/** Something that waits for a decision. The first person of `waitsFor` is next, or with `isForAny`, any of them. */
export type Waiting = Omit<ApiApproval, 'id' | 'status' | 'steps' | 'can_decide' | 'requested_by_me'> & {
  record: Owned;
  /** The right needed to see the record, for anybody but its owner. */
  see: Right;
  approved: Person[];
  waitsFor: Person[];
  isForAny?: boolean;
  decide: (decision: Decision, by: Person, comment: string, forecastDate?: string) => void;
};

export const mayDecide = ({ waitsFor, isForAny }: Pick<Waiting, 'waitsFor' | 'isForAny'>, person: Person) =>
  isForAny ? waitsFor.includes(person) : waitsFor[0] === person;

/** Who still has to approve an invoice, in order. Without a chain, any member who was asked approves, or the founder. */
export function approversLeft({ chains }: Business, { members }: Organization, invoice: Invoice) {
  const { approvedBy, approval_sent_to: sentTo } = invoice;
  const { enabled, steps } = chains.invoice;
  const invited = enabled ? [] : [...members.keys()].filter(({ email }) => sentTo?.includes(email));
  if (invited.length) return invited;
  const asked = enabled ? steps.filter(({ min_amount }) => totalsOf(invoice).total >= min_amount) : [];
  const left = asked.map(({ approver }) => approver).filter((person) => !approvedBy.includes(person));
  return left.length ? left : [...members.keys()].slice(0, 1);
}

const TEXTS = { approved: 'approved', changes_requested: 'sent back', rejected: 'rejected' };

type Told = { decision: Decision; by: Person; what: string; type?: string };

/** Tells the owners of a record what was decided about it. Without a `type`, the notice leads nowhere. */
function tell(business: Business, record: Owned, { decision, by, what, type }: Told) {
  const title = `${what} ${TEXTS[decision]}`;
  const subject = type ? { subject_type: type, subject_id: record.id } : { subject_id: null };
  notify(business, [...record.owners, by], { kind: 'approval_completed', title, body: `By ${by.name}.`, ...subject });
}

type Decided = { decision: Decision; by: Person; comment: string; next?: Person };

function decideInvoice(business: Business, invoice: Invoice, { decision, by, comment, next }: Decided) {
  const now = new Date().toISOString();
  const entry = { id: business.nextId(), decision, decided_at: now, decided_by: by.name, comment, via: '' };
  invoice.approval_decisions = [...(invoice.approval_decisions ?? []), entry];
  Object.assign(invoice, { updated_at: now, last_activity: 'Decided', last_activity_at: now });
  invoice.approvedBy = decision === 'approved' ? [...invoice.approvedBy, by] : [];
  const label = invoice.billing_event_label ?? invoice.lines[0]?.description ?? 'Invoice';
  tell(business, invoice, { decision, by, what: label, type: 'invoice' });
  if (decision === 'approved' && next) {
    const body = `${label} has been approved by ${by.name}.`;
    notify(business, [next], {
      kind: 'approval_requested',
      title: 'Approval requested',
      body,
      subject_type: 'invoice',
      subject_id: invoice.id,
    });
  } else if (decision === 'approved') issue(business, invoice);
  else invoice.status = decision;
}

const BILL_STATUS = { approved: 'Ready to Pay', changes_requested: 'Needs Review', rejected: 'Voided' };

export function decideBill(business: Business, bill: Bill, { decision, by, comment }: Decided) {
  bill.status = BILL_STATUS[decision];
  if (decision === 'approved') closeBillLink(business, bill);
  const label = `Bill ${TEXTS[decision]}`;
  bill.activity.push({
    id: business.nextId(),
    at: new Date().toISOString(),
    actor: by.name,
    label,
    detail: comment,
    visibility: 'internal',
    kind: 'bill_decided',
  });
  tell(business, bill, { decision, by, what: `Bill ${bill.number}`, type: 'bill' });
}

/** Records the decision on a purchase request. Approval creates a purchase order that is ready to send. */
export function decidePurchase(business: Business, request: PurchaseRequest, decision: Decision, by: Person) {
  request.approval_status = decision === 'approved' ? 'Approved' : 'Rejected';
  if (decision === 'approved') {
    const { owners, guests, visibility, supplier_id, work_id, description, estimated_cost, required_date } = request;
    business.purchaseOrders.push({
      id: business.nextId(),
      owners,
      guests,
      visibility,
      supplier_id,
      work_id,
      number: '',
      status: 'Draft',
      items: description,
      quantity: '—',
      cost: estimated_cost,
      delivery_date: required_date,
    });
  }
  tell(business, request, { decision, by, what: request.description });
}

/** The estimated dates of a work's milestones that its project manager has yet to approve or move. */
function estimatesWaiting({ billingSchedules, companies }: Business, work: Work): Waiting[] {
  const schedule = billingSchedules.get(work.id);
  if (schedule?.status !== 'active') return [];
  return schedule.events
    .filter(({ schedule_approval_status }) => schedule_approval_status === 'pending')
    .map((event) => ({
      record: work,
      object_type: 'billing_event',
      object_id: event.id,
      object_label: event.label,
      company_name: nameOf(companies, work.company_ids[0]),
      work_id: work.id,
      work_name: work.name,
      requested_by: work.owners[0]?.name ?? '',
      requested_at: schedule.confirmed_at,
      amount: event.amount_cents / 100,
      reason: 'Confirm the estimated date',
      forecast_date: event.forecast_date,
      see: 'view_works',
      approved: [],
      waitsFor: [schedule.manager],
      decide(decision, _by, _comment, forecastDate) {
        event.forecast_date = forecastDate ?? event.forecast_date;
        event.schedule_approval_status = decision === 'rejected' ? null : 'approved';
      },
    }));
}

/** Everything that waits for somebody's decision. With `withUnasked`, also the milestones that can be confirmed early. */
export function waitingIn(business: Business, organization: Organization, withUnasked = false): Waiting[] {
  const { companies, works, invoices, bills, purchaseRequests } = business;
  const about = (record: Owned & { work_id?: number | null }, company: number) => ({
    record,
    object_id: record.id,
    company_name: nameOf(companies, company),
    work_id: record.work_id ?? null,
    work_name: nameOf(works, record.work_id),
    requested_by: record.owners[0]?.name ?? '',
  });
  return [
    ...invoices.flatMap((invoice): Waiting[] => {
      const { status, billing_event_bill_when: when, billing_event_label: label, submitted_at, approvedBy } = invoice;
      const milestone = when === 'confirm' && status !== 'in_review' && !invoice.issued_at;
      const isAsked = submitted_at && status === (milestone ? 'scheduled' : 'in_review');
      if (!isAsked && !(milestone && withUnasked)) return [];
      if (milestone && !withUnasked && waitsForPayment(business, invoice)) return [];
      const isForAny = !milestone && !business.chains.invoice.enabled;
      const waitsFor = milestone ? invoice.owners.slice(0, 1) : approversLeft(business, organization, invoice);
      return [
        {
          ...about(invoice, invoice.company_id),
          object_type: milestone ? 'milestone' : 'invoice',
          object_label: invoice.number ?? label ?? 'Invoice',
          amount: totalsOf(invoice).total,
          reason: milestone ? 'Confirm that the milestone is reached' : 'Every invoice is approved before it goes out',
          requested_at: submitted_at ?? invoice.created_at,
          forecast_date: invoice.due_date,
          see: 'view_invoices',
          approved: approvedBy,
          waitsFor,
          isForAny,
          decide(decision, by, comment) {
            const isEarly = milestone && decision === 'approved' && waitsForPayment(business, invoice);
            if (isEarly) refuse(409, 'This milestone waits until the invoices before it are paid.');
            decideInvoice(business, invoice, { decision, by, comment, next: isForAny ? undefined : waitsFor[1] });
          },
        },
      ];
    }),
    ...works.flatMap((work) => estimatesWaiting(business, work)),
    ...bills
      .filter(({ status }) => status === 'Needs Approval')
      .map(
        (bill): Waiting => ({
          ...about(bill, bill.supplier_id),
          object_type: 'bill',
          object_label: bill.number ?? 'Bill',
          amount: sumOf(bill.lines),
          reason: matchOf(business, bill)?.exception_reason ?? null,
          requested_at: bill.created_at,
          see: 'view_bills',
          approved: [],
          waitsFor: [bill.approver],
          decide: (decision, by, comment) => decideBill(business, bill, { decision, by, comment }),
        }),
      ),
    ...business.expenses
      .filter(({ status }) => status === 'awaiting_approval')
      .map(
        (expense): Waiting => ({
          ...about(expense, 0),
          object_type: 'expense_report',
          object_label: expense.number,
          amount: sumOf(claimsOf(expense)),
          reason: 'Expenses are approved before they are reimbursed',
          requested_at: expense.submitted_at ?? expense.created_at,
          see: 'view_bills',
          approved: expense.approvers.slice(0, expense.approvals),
          waitsFor: expenseWaitsFor(expense),
          decide: (decision, by) => decideExpense(business, expense, decision, by),
        }),
      ),
    ...purchaseRequests
      .filter(({ approval_status }) => approval_status === 'Pending')
      .map(
        (request): Waiting => ({
          ...about(request, request.supplier_id),
          object_type: 'purchase_request',
          object_label: request.description,
          amount: request.estimated_cost,
          reason: request.reason,
          requested_at: request.requested_at,
          forecast_date: request.required_date,
          see: 'view_purchase_requests',
          approved: [],
          waitsFor: [...organization.members.keys()].slice(0, 1),
          decide: (decision, by) => decidePurchase(business, request, decision, by),
        }),
      ),
  ];
}
