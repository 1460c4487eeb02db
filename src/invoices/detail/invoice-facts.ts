/*
 * Turns an invoice record or its reminders into the small answers that other code shows or decides
 * by: yes/no states, people's names, button and reminder labels, and keys for telling whether an
 * invoice has changed. The functions keep no state and leave the record as it is, so they can be
 * called in whatever order. Most rest on two shared readings: isOpen for the status, and
 * pendingSteps for the approvals still to come. Fields the record may lack are treated as empty
 * lists or left out.
 */
import { pluralize } from '../../lib/formats/plural';
import { formatInvoiceMoney } from '../../state/currencies';
import type { InvoiceRecord, InvoiceRecordStatus, InvoiceReminder } from '../invoice-record';

/**
 * A status in neither list falls through to 'approved' in viewOf, apart from 'paid' and 'voided',
 * which it handles itself. A new status therefore has to be placed here on purpose.
 */
const DRAFT_STATUSES: InvoiceRecordStatus[] = ['draft', 'scheduled', 'changes_requested', 'in_review', 'rejected'];
const OPEN_STATUSES: InvoiceRecordStatus[] = ['issued', 'sent', 'partially_paid'];

/** Whether an invoice can still be paid. */
export const isOpen = ({ status }: InvoiceRecord) => OPEN_STATUSES.includes(status);
/**
 * The Stripe flag counts only while the invoice is open, so one left over on a paid or voided
 * invoice has no effect.
 */
export const isProcessing = (invoice: InvoiceRecord) => Boolean(invoice.stripe_payment_processing) && isOpen(invoice);
export const needsCustomerAction = (invoice: InvoiceRecord) =>
  Boolean(invoice.stripe_payment_action_required) && isOpen(invoice);

export function viewOf(invoice: InvoiceRecord) {
  if (isOpen(invoice) || invoice.status === 'paid' || invoice.status === 'voided') return 'issued';
  return DRAFT_STATUSES.includes(invoice.status) ? 'draft' : 'approved';
}

export const isMilestone = ({ billing_event_bill_when }: InvoiceRecord) => billing_event_bill_when === 'confirm';
export const needsApproval = (invoice: InvoiceRecord) =>
  Boolean(invoice.ask_for_approval) || isMilestone(invoice) || invoice.status === 'rejected';

export const pendingSteps = ({ approval_steps }: InvoiceRecord) =>
  (approval_steps ?? []).filter(({ status }) => status === 'pending');

/**
 * Steps without a name are dropped by the empty array that flatMap flattens away. The requested
 * approver stands in only when that leaves nobody.
 */
export function pendingApproverNames(invoice: InvoiceRecord): string[] {
  const names = pendingSteps(invoice).flatMap(({ approver_name }) => approver_name || []);
  return names.length > 0 || !invoice.requested_approver_name ? names : [invoice.requested_approver_name];
}

export function approvalSentTo(invoice: InvoiceRecord): string[] {
  // Dropping blanks first matters: a list of [''] would otherwise count as one recipient and block
  // the fallback.
  const sent = (invoice.approval_sent_to ?? []).filter(Boolean);
  return sent.length > 0 ? sent : pendingApproverNames(invoice);
}

export function approveButtonLabel(invoice: InvoiceRecord) {
  // With several steps pending, this approval doesn't yet issue the invoice, so the label mustn't
  // promise that.
  if (pendingSteps(invoice).length > 1) return 'Approve';
  const recipient = (invoice.contact_name || invoice.company_name)?.trim() || 'the customer';
  // A total that is NaN or missing leaves the amount out of the label.
  return Number.isFinite(invoice.total)
    ? `Approve and issue ${formatInvoiceMoney(invoice.total, invoice.currency)} to ${recipient}`
    : `Approve and issue to ${recipient}`;
}

/** The names of the owners, each once. */
export function ownerNames({ owner_name, access }: InvoiceRecord): string[] {
  const coOwners = (access ?? []).filter(({ role }) => role === 'Owner').map(({ name }) => name);
  const names = [owner_name, ...coOwners].flatMap((name) => name?.trim() || []);
  // Keeps a name only at the first place where it occurs, ignoring case. ' Ana' as owner with
  // co-owners 'ANA' and 'Bea' gives ['Ana', 'Bea'], in the owner's spelling.
  return names.filter((name, at) => names.findIndex((one) => one.toLowerCase() === name.toLowerCase()) === at);
}

/** A text that changes whenever the invoice's paper could look different. */
export function invoiceRevisionKey(invoice: InvoiceRecord, extra?: number) {
  // join writes null and undefined as empty text, so a field going from one to the other doesn't
  // change the key.
  const { status, number, edited_at, issued_at, due_date, notes, customer_po, terms, total } = invoice;
  const lines = (invoice.lines ?? []).map((line) =>
    [line.description, line.sku, line.qty, line.unit_price, line.discount_pct, line.tax_pct].join(':'),
  );
  return [
    status,
    number,
    edited_at,
    issued_at,
    due_date,
    notes,
    customer_po,
    terms,
    total,
    extra,
    lines.join('|'),
  ].join('~');
}

/**
 * What people agree to when they send, approve, void or delete an invoice. Sending it from here changes none of it, nor
 * does choosing the receiving account.
 */
export const agreedOf = (invoice: InvoiceRecord) => [
  invoiceRevisionKey({ ...invoice, status: isOpen(invoice) ? 'sent' : invoice.status, edited_at: null }),
  invoice.currency,
  invoice.submitted_at,
  invoice.balance ?? invoice.total,
  isProcessing(invoice),
  invoice.contact_id,
  invoice.contact_name,
  invoice.contact_email,
  // The last approval issues the invoice, which those before it don't.
  invoice.status === 'in_review' && pendingSteps(invoice).length,
];

/** The next step of the reminder schedule. */
export const nextReminder = (reminders: InvoiceReminder[]) =>
  reminders.find(({ status, display_status }) => status === 'unsent' && display_status !== 'skipped');

export function reminderTimingLabel({ timing, days }: InvoiceReminder) {
  // The day count is ignored here: a timing other than before or after counts as the due date
  // itself.
  if (timing !== 'before_due' && timing !== 'after_due') return 'On due date';
  const side = timing === 'before_due' ? 'before due' : 'after due';
  // The type check, unlike a test for truthiness, keeps a count of 0 and drops only a missing one.
  return typeof days === 'number' ? `${pluralize(days, 'day')} ${side}` : side;
}

export const reminderStatusLabel = ({ display_status }: InvoiceReminder) =>
  ['scheduled', 'pending', 'sending', 'skipped'].includes(display_status) ? display_status : 'sent';
