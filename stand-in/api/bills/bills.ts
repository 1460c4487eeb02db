/*
 * Serves an organization's bills and moves them from one status to the next. The common routes,
 * the lookup and the answer come from `records`, which is told here who may see a bill and how it
 * is shown. The routes added below fetch the bill through openBill when they depend on its status.
 * Paying, marking as paid, voiding and asking for changes end in change, which sets the status,
 * logs it and tells people, while approving goes through decideBill.
 */
import type { ApiBill } from '../../../src/bills/bill-list.ts';
import { reopenBillLink } from '../../data/bill-links.ts';
import { type Bill, commentsOn, contactOf, matchOf, nameOf, notify, sumOf } from '../../data/business.ts';
import { decideBill } from '../../data/decisions.ts';
import { demand, may } from '../../data/rights.ts';
import { day } from '../../demo-data/days.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { pdf } from '../../files/make-pdf.ts';
import { read, refuse } from '../../routing/answers.ts';
import { type Call, records } from '../../routing/records.ts';

const UNAPPROVED = ['Bill Received', 'Needs Review', 'Needs Approval'];
/**
 * `Payment Processing`, `Paid` and `Voided` are left out, so a bill in one of them can be neither
 * deleted nor sent back.
 */
const OPEN = [...UNAPPROVED, 'Ready to Pay', 'Scheduled'];

const { routes, find, answer } = records<Bill, ApiBill>({
  path: '/bills',
  noun: 'bill',
  all: ({ bills }) => bills,
  see: ['view_bills', 'manage_bills'],
  manage: 'manage_bills',
  /** Without the right to view all bills, a person sees only those they own or are the vendor's contact for. */
  isFor: (c, { owners, supplier_id }) =>
    may(c, 'view_bills') || owners.includes(c.var.person) || isContactOf(c, supplier_id),
  canDelete: (_, { status }) => OPEN.includes(status),
  show(c, bill) {
    // Keeps whole Person objects out of `row`. The owner and the approver come back below as a
    // name and an id.
    const { owners, guests, visibility, approver, paid_on, ...row } = bill;
    const business = businessOf(c.var.organization);
    const vendor = business.companies.find(({ id }) => id === row.supplier_id);
    const contact = contactOf(business, row.supplier_id);
    // The amount is not stored on the bill but summed from its lines for each answer, so it cannot
    // drift from them.
    return {
      ...row,
      supplier_name: vendor?.name ?? '',
      supplier_address: [vendor?.billing_line1, vendor?.billing_city].filter((line) => typeof line === 'string'),
      work_name: nameOf(business.works, row.work_id),
      amount: sumOf(row.lines),
      match: matchOf(business, bill),
      comments: commentsOn(business, 'bill', row.id),
      evidence: row.evidence ?? null,
      owner_name: owners[0]?.name,
      approver_user_id: approver.id,
      contact_name: contact?.name,
      vendor_email: contact?.email,
      organization_name: c.var.organization.name,
    };
  },
});
export const findBill = find;

/**
 * `isFor` above refers to this before it is defined. That works because it is called with a
 * request, when the module has long been loaded.
 */
export const isContactOf = (c: Call, company: number) =>
  businessOf(c.var.organization).contacts.some(
    ({ company_id, email }) => company_id === company && email === c.var.person.email,
  );

/** The bill named in the path. Answers 409 unless it has one of `statuses`. */
function openBill(c: Call, statuses = OPEN) {
  const bill = find(c);
  if (!statuses.includes(bill.status)) refuse(409, `This bill has changed. It is now in the status “${bill.status}”.`);
  return bill;
}

type Change = { status: string; label: string; detail?: string };

/**
 * Checks neither the status nor any right, so the caller must have done both before. The activity
 * entry is visible to the supplier, which also holds for `detail`.
 */
function change(c: Call, bill: Bill, { status, label, detail }: Change) {
  const business = businessOf(c.var.organization);
  bill.status = status;
  bill.activity.push({
    id: business.nextId(),
    at: new Date().toISOString(),
    actor: c.var.person.name,
    label,
    detail,
    visibility: 'supplier',
    kind: 'bill_changed',
  });
  notify(business, [...bill.owners, bill.approver, c.var.person], {
    kind: 'bill_changed',
    title: label,
    body: `${bill.number}`,
    subject_type: 'bill',
    subject_id: bill.id,
  });
}

/** Lets the vendor send a new version of the bill, and gives the link for it. */
function reopen(c: Call, bill: Bill) {
  const business = businessOf(c.var.organization);
  const token = reopenBillLink(
    business,
    c.var.organization.id,
    bill,
    contactOf(business, bill.supplier_id)?.email ?? '',
  );
  // The link stays on the bill until the vendor submits the new version, which sets it back to
  // null.
  bill.revise_link = new URL(`/bill/${token}`, c.req.url).href;
  return bill.revise_link;
}

/**
 * Voiding and asking for changes share these steps. The bill is checked first, so nothing is
 * mailed about one that is already paid or voided.
 */
async function sendBack(c: Call, status: string, label: string) {
  const bill = openBill(c);
  const optional = { to: 'string', subject: 'string', message: 'string', note: 'string' } as const;
  const { to, subject, message, note } = await read(c, {}, optional);
  // When changes are requested, the mail contains the link for the new version and the caller's
  // `message` is not used. When voiding, it contains that message.
  const content = status === 'Needs Review' ? reopen(c, bill) : message;
  // Mailing is optional: without `to` the status still changes, and the link can be read from the
  // answer's `revise_link`.
  if (to) c.var.messages.send(to, subject ?? label, content ?? '');
  change(c, bill, { status, label, detail: note });
  return c.json(answer(c, bill));
}

export const bills = routes
  .post('/bills/:id{\\d+}/approve', async (c) => {
    const bill = openBill(c, UNAPPROVED);
    demand(c, 'approve_bills', 'approve bills');
    const { anyway = false } = await read(c, {}, { anyway: 'boolean' });
    const business = businessOf(c.var.organization);
    const match = matchOf(business, bill);
    // Only an explicit false stops the approval; a bill with nothing to compare passes. The code
    // `amounts_mismatch` lets the client ask the person and send the request again with `anyway`.
    if (match?.matches === false && !anyway)
      refuse(409, `${match.exception_reason}. Approve it anyway?`, 'amounts_mismatch');
    decideBill(business, bill, { decision: 'approved', by: c.var.person, comment: '' });
    return c.json(answer(c, bill));
  })
  .post('/bills/:id{\\d+}/pay', (c) => {
    const bill = openBill(c, ['Ready to Pay', 'Scheduled']);
    demand(c, 'manage_payments', 'pay bills');
    // The flag is set on the bill link, once the vendor's bank has a `last4`.
    if (!bill.payouts_ready) refuse(409, 'This vendor has not given their bank details yet.');
    bill.payment_expected_on = day(3);
    change(c, bill, { status: 'Payment Processing', label: 'Payment started' });
    return c.json({ status: 'processing', expected_on: bill.payment_expected_on });
  })
  .post('/bills/:id{\\d+}/mark-paid', (c) => {
    // `Payment Processing` is not in OPEN. Without adding it here, a bill whose payment was
    // started by the pay route could not be marked as paid.
    const bill = openBill(c, [...OPEN, 'Payment Processing']);
    demand(c, 'manage_payments', 'pay bills');
    // Set before the call to change, so the date is already there when people are told.
    bill.paid_on = day(0);
    change(c, bill, { status: 'Paid', label: 'Bill paid' });
    return c.json(answer(c, bill));
  })
  .post('/bills/:id{\\d+}/void', (c) => sendBack(c, 'Voided', 'Bill voided'))
  .post('/bills/:id{\\d+}/request-changes', (c) => sendBack(c, 'Needs Review', 'Changes requested'))
  .post('/bills/:id{\\d+}/start-revise', (c) => c.json({ revise_link: reopen(c, openBill(c, UNAPPROVED)) }))
  .get('/bills/:id{\\d+}/pdf', (c) => {
    const bill = find(c);
    // The bill stores only the supplier's id, so the name is taken from the same answer that the
    // client gets.
    const { supplier_name, number, due_date } = answer(c, bill);
    // A line without an amount prints as `$0.00`, and 1200 prints as `$1200.00`.
    const items = bill.lines.map((line) => `${line.description}: $${(line.amount ?? 0).toFixed(2)}`);
    const total = `Total: $${sumOf(bill.lines).toFixed(2)}`;
    return pdf(c, [`${supplier_name}, bill ${number}`, ...items, total, `Due ${due_date}`]);
  });
