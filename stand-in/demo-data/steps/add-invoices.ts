/*
 * Turns the milestones of the works and the single invoices into invoices with lines, payments and
 * approval details. They are first built without a number. Those that were issued are then sorted
 * by issue date and numbered in that order, and each gets its mail right after its number, which
 * the subject quotes. The counter in business.template is advanced along the way, so it ends at
 * the next free number.
 */
import type { InvoiceRecordStatus } from '../../../src/invoices/invoice-record.ts';
import { type Business, type Company, contactOf, type Invoice, type Owned, type Work } from '../../data/business.ts';
import { isPayable, mailOf, scheduleReminders } from '../../data/invoicing.ts';
import { COMPANIES, type CompanyKey } from '../companies.ts';
import { day, moment } from '../days.ts';
import { entries, owned, type Team } from '../team.ts';
import { type Milestone, SINGLE_INVOICES, WORKS, type WorkKey } from '../works.ts';

/**
 * An invoice with one of these statuses gets an issue date, and through it a number and reminders.
 */
const ISSUED: InvoiceRecordStatus[] = ['issued', 'sent', 'partially_paid', 'paid', 'voided'];

type Billed = { client: CompanyKey; companyId: number; owner: Owned; milestone: Milestone };

/** Builds a milestone's invoice, with dates that fit its status and due date. */
function invoiceFor({ nextId }: Business, team: Team, { client, companyId, owner, milestone }: Billed): Invoice {
  const [label, amount, status, due, more = {}] = milestone;
  const { net } = COMPANIES[client];
  // With net 30, a paid invoice due on day -10 is created on -40.05, issued on -40 and paid on
  // -12. A draft due on day 45 would be issued on 15, so its creation is held at -3 to stay in the
  // past.
  const issuedOn = due - net;
  const createdOn = Math.min(issuedOn - 0.05, -3);
  const issued = ISSUED.includes(status);
  const paid = status === 'paid' ? amount : (more.paid ?? 0);
  // The later assignments win, so a payment, even a partial one, hides the sending.
  let lastChange = { label: 'Edited', on: createdOn };
  if (issued) lastChange = { label: status === 'issued' ? 'Issued' : 'Sent', on: issuedOn };
  if (paid) lastChange = { label: 'Paid', on: due - 2 };
  // Approval of a milestone is requested two weeks before its invoice goes out.
  const asked = ['in_review', 'changes_requested', 'rejected'].includes(status) || (more.confirm && issuedOn <= 14);
  // Stays undefined until someone has answered, and then approval_decisions does too. An answer
  // comes 0.1 days after the request: asked 3 days ago means a decision at -2.9.
  const answer = status === 'changes_requested' || status === 'rejected' ? status : undefined;
  // Without lines of its own, a milestone becomes a single line with its label and full amount.
  // Lines that are given must add up to the amount, because the payment of a paid invoice uses the
  // amount and nothing compares the two.
  return {
    id: nextId(),
    owners: owner.owners,
    guests: owner.guests,
    visibility: owner.visibility,
    status,
    number: null,
    company_id: companyId,
    terms: `net_${net}`,
    currency: 'USD',
    due_date: day(due),
    lines: (more.lines ?? [[label, 1, amount]]).map(([description, qty, unit_price]) => ({
      id: nextId(),
      sku: '',
      description,
      qty,
      unit_price,
      amount: qty * unit_price,
      discount_pct: 0,
      tax_pct: 0,
    })),
    payments: paid
      ? [{ id: nextId(), amount: paid, confirmed: true, needs_refund: false, created_at: moment(due - 2) }]
      : [],
    created_at: moment(createdOn),
    updated_at: moment(lastChange.on),
    last_activity: lastChange.label,
    last_activity_at: moment(lastChange.on),
    issued_at: issued ? moment(issuedOn) : null,
    submitted_at: asked ? moment(-(more.asked ?? 1)) : null,
    approvedBy: (more.approvedBy ?? []).map((colleague) => team[colleague]),
    approval_decisions: answer && [
      {
        id: nextId(),
        decision: answer,
        decided_at: moment(0.1 - (more.asked ?? 1)),
        decided_by: team.finance.name,
        comment: more.answer ?? '',
        via: '',
      },
    ],
    billing_event_bill_when: more.confirm ? 'confirm' : null,
    disputed_at: more.disputed ? moment(-3.5) : null,
    dispute_note: more.disputed,
    promise_to_pay_on: more.promised ? day(more.promised) : null,
    stripe_payment_action_required: more.unverified,
    stripe_payment_processing: Boolean(more.arriving),
    stripe_payment_expected_on: more.arriving ? day(more.arriving) : null,
    stripe_payment_expected_by_stripe: Boolean(more.arriving),
  };
}

type Companies = Record<CompanyKey, Company>;

/** Adds an invoice for each milestone of each work, and a few that belong to no work. */
export function addInvoices(business: Business, team: Team, companies: Companies, works: Record<WorkKey, Work>) {
  const { invoices, template } = business;
  for (const [key, work] of entries(works)) {
    const { client, milestones } = WORKS[key];
    // The label must be unique within a work, since comments and notices find the invoice by work
    // and label and take the first match.
    for (const [position, milestone] of milestones.entries()) {
      invoices.push({
        ...invoiceFor(business, team, { client, companyId: companies[client].id, owner: work, milestone }),
        work_id: work.id,
        billing_event_label: milestone[0],
        billing_event_position: position,
        billing_schedule_id: work.id,
      });
    }
  }
  for (const { client, owner: colleague, milestone } of SINGLE_INVOICES) {
    const owner = owned(business, team, colleague);
    invoices.push(invoiceFor(business, team, { client, companyId: companies[client].id, owner, milestone }));
  }
  // filter returns a new array, so the sort leaves the order of business.invoices alone. Invoices
  // issued at the same time keep the order in which they were added.
  const issued = invoices.filter(({ issued_at }) => issued_at);
  issued.sort((a, b) => (a.issued_at ?? '').localeCompare(b.issued_at ?? ''));
  for (const invoice of issued) {
    // Uses the number and then advances it: a next_number of 40 gives INV-40 and leaves 41.
    invoice.number = `INV-${template.next_number++}`;
    addMail(business, invoice);
  }
}

/** Adds the e-mail with which an issued invoice went out, and its reminders. */
function addMail(business: Business, invoice: Invoice) {
  // Comes before the return, so that an invoice which was issued but not yet mailed has its
  // reminders scheduled too.
  scheduleReminders(business, invoice);
  if (invoice.status === 'issued') return;
  const { sends, reminders } = mailOf(invoice);
  const to = contactOf(business, invoice.company_id)?.email;
  sends.push({
    id: business.nextId(),
    created_at: invoice.issued_at ?? '',
    status: 'accepted',
    recipients: to ? [to] : [],
    subject: `Invoice ${invoice.number}`,
    message: '<p>Your invoice is attached.</p>',
  });
  // The reminders of an invoice that can't be paid stay as they were scheduled, and none is marked
  // as sent.
  if (!isPayable(invoice)) return;
  // A reminder planned for today is not yet counted as sent. Earlier ones are recorded as sent on
  // their planned day.
  for (const reminder of reminders.filter(({ send_on }) => send_on < day(0))) {
    Object.assign(reminder, { status: 'sent', sent_on: reminder.send_on });
  }
  // Takes the first unsent reminder in list order, or null when none is left.
  invoice.next_reminder_on = reminders.find(({ status }) => status === 'unsent')?.send_on ?? null;
}
