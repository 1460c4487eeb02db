/*
 * Handles what follows once an invoice is issued. Changing routes go through openInvoice, which
 * demands the right and an open invoice, while reading routes need only findInvoice. Sends and
 * reminders share readMail and deliver, which records each attempt in the invoice's list of sends.
 * Disputes, promises, voiding and the reminder switch share change, which also writes the history.
 * Payments compare amounts in whole cents and read the balance again after each new entry.
 */
import { Hono } from 'hono';
import type { InvoiceSend } from '../../../src/invoices/invoice-record.ts';
import type { Invoice } from '../../data/business.ts';
import { connectionsOf } from '../../data/connections.ts';
import { isPayable, logActivity, mailOf, touch, unlockNext } from '../../data/invoicing.ts';
import { demand } from '../../data/rights.ts';
import { mailboxOf, settingsOf } from '../../data/templates.ts';
import { day } from '../../demo-data/days.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, read, readBody, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { findInvoice, invoiceAnswer } from './invoices.ts';

const PATH = '/invoices/:id{\\d+}';
/**
 * Sums of decimals drift: 0.1 + 0.2 is slightly more than 0.3, but both become 30 here and compare
 * as equal.
 */
const cents = (amount: number) => Math.round(amount * 100);
/**
 * A missing balance counts as 0, and an overpaid invoice shows 0, not a negative amount.
 */
const balanceOf = (c: Call, invoice: Invoice) => Math.max(0, cents(invoiceAnswer(c, invoice).balance ?? 0)) / 100;

/**
 * An unknown invoice is refused first, then a missing right, then an invoice that is not open.
 */
function openInvoice(c: Call) {
  const invoice = findInvoice(c);
  demand(c, 'manage_invoices', 'collect invoices');
  return isPayable(invoice) ? invoice : refuse(409, 'This invoice is not open.');
}

/** Changes an open invoice, notes that in its history, and answers with it. */
function change(c: Call, label: string, changes: Partial<Invoice>, detail?: string) {
  // openInvoice runs before the changes are assigned, so the check sees the old status. Voiding
  // relies on this, as it overwrites that status.
  const invoice = Object.assign(openInvoice(c), changes);
  logActivity(businessOf(c.var.organization), invoice, c.var.person, label, detail);
  return c.json(invoiceAnswer(c, invoice));
}

async function readMail(c: Call) {
  // The recipients are a list, so they are taken from the raw body and checked by hand; the text
  // fields and the flag are read by type further down.
  const { recipients } = await readBody(c);
  const to = Array.isArray(recipients) ? recipients.map(String) : [];
  // Wants one @, no spaces and a dot somewhere after the @. The first address that fails is named
  // in the answer.
  const wrong = to.find((address) => !/^[^@\s]+@[^@\s]+\.[^@\s]+$/.test(address));
  if (to.length === 0) invalid('recipients', 'Field required');
  if (wrong) invalid('recipients', `${wrong} is not an e-mail address`);
  const mail = await read(c, { message: 'string' }, { subject: 'string', cc: 'string', send_me_a_copy: 'boolean' });
  return { to, ...mail };
}

/** The person whose Gmail sends an invoice's e-mails, and whether it still can. */
function senderOf(c: Call, invoice: Invoice) {
  // The owner comes from the settings of the invoice's template, so it need not be the person who
  // presses send. There may be no owner at all.
  const { owner } = mailboxOf(settingsOf(businessOf(c.var.organization), invoice.template_id));
  return { owner, canSend: owner && connectionsOf(c.var.organization).google(owner).has('gmail') };
}

const ENDED = { status: 'failed', error: 'Google has ended the access.', error_code: 'google_reconnect' };

/** Without its Gmail, an invoice does not go out, and a reminder leaves from the site's own address. */
function deliver(
  c: Call,
  invoice: Invoice,
  mail: Awaited<ReturnType<typeof readMail>>,
  isReminder = false,
): InvoiceSend {
  const { person, organization, messages } = c.var;
  const { to, message, cc = '', send_me_a_copy } = mail;
  const subject = mail.subject || `Invoice ${invoice.number}`;
  const { owner, canSend } = senderOf(c, invoice);
  const entry = { id: businessOf(organization).nextId(), recipients: to, subject, message };
  // A failed send is answered and kept in the list like any other, but it returns before any
  // message goes out and before the status changes. An invoice without an owner does not stop
  // here.
  if (owner && !canSend && !isReminder) {
    const failed = { ...entry, ...ENDED, created_at: new Date().toISOString() };
    mailOf(invoice).sends.push(failed);
    return failed;
  }
  // Copies are sent but do not appear in the recorded recipients.
  const copies = [...cc.split(/[\s,;]+/).filter(Boolean), ...(send_me_a_copy ? [person.email] : [])];
  for (const address of [...to, ...copies]) messages.send(address, subject, `${invoice.number}.pdf`);
  // Moves on from issued alone, so a later send does not turn a partially paid invoice back into a
  // sent one.
  if (invoice.status === 'issued') invoice.status = 'sent';
  touch(invoice, 'Sent');
  // created_at is taken from updated_at after touch. The sender's fields are added only if Gmail
  // can send; spreading a false value adds nothing.
  const sent = {
    ...entry,
    created_at: invoice.updated_at,
    status: 'accepted',
    ...(canSend && { sent_from: owner?.email, sent_via: 'gmail' }),
  };
  mailOf(invoice).sends.push(sent);
  return sent;
}

type Reminder = { status: string; send_on: string };
/**
 * Compares the dates as text, which follows the calendar for the year-month-day form. A reminder
 * due today still counts as ahead.
 */
const isAhead = ({ status, send_on }: Reminder) => status === 'unsent' && send_on >= day(0);

/**
 * An unsent reminder whose day has passed is shown as skipped; the stored status stays unsent.
 */
function shownStatus(reminder: Reminder) {
  if (reminder.status === 'sent') return 'sent';
  return isAhead(reminder) ? 'scheduled' : 'skipped';
}

/** What happens to an issued invoice: e-mails, reminders, payments, disputes and promises. */
export const invoiceCollection = new Hono<Env>()
  .get(`${PATH}/sends`, (c) => c.json(mailOf(findInvoice(c)).sends.toReversed()))
  .post(`${PATH}/send`, async (c) => {
    const mail = await readMail(c);
    return c.json(deliver(c, openInvoice(c), mail));
  })
  .get(`${PATH}/reminders`, (c) =>
    c.json(
      mailOf(findInvoice(c)).reminders.map((reminder) => ({
        ...reminder,
        display_status: shownStatus(reminder),
      })),
    ),
  )
  .post(`${PATH}/reminders/send`, async (c) => {
    const mail = await readMail(c);
    const invoice = openInvoice(c);
    const { reminders } = mailOf(invoice);
    // Allows one reminder a day, whichever of them was sent.
    if (reminders.some(({ sent_on }) => sent_on === day(0))) refuse(409, 'A reminder was already sent today.');
    // Takes the first one ahead in list order, even if its own day has not come yet.
    const next = reminders.find(isAhead) ?? refuse(409, 'No reminder is left to send.');
    Object.assign(next, { status: 'sent', sent_on: day(0) });
    // The last argument marks a reminder, so it goes out even when the owner's Gmail has lost its
    // access.
    const sent = deliver(c, invoice, mail, true);
    logActivity(businessOf(c.var.organization), invoice, c.var.person, 'Reminder sent');
    return c.json(sent);
  })
  .post(`${PATH}/reminders/stop`, (c) => change(c, 'Reminders stopped', { reminders_stopped: true }))
  .post(`${PATH}/reminders/resume`, (c) => change(c, 'Reminders resumed', { reminders_stopped: false }))
  .get(`${PATH}/payments`, (c) => {
    const invoice = findInvoice(c);
    return c.json({ balance: balanceOf(c, invoice), payments: invoice.payments });
  })
  .post(`${PATH}/payments`, async (c) => {
    const { amount, confirmed } = await read(c, { amount: 'number', confirmed: 'boolean' }, { reference: 'string' });
    // Checks the rounded amount: 0.004 is above zero but comes to 0 cents and is refused.
    if (cents(amount) <= 0) invalid('amount', 'Input should be greater than 0');
    const invoice = openInvoice(c);
    const business = businessOf(c.var.organization);
    // Must be worked out before the payment is added, while the balance is still what was owed.
    // With 100 owed, a confirmed 120 is marked for a refund, because 12000 is more than 10000
    // cents; exactly 100 is not. An unconfirmed payment is never marked.
    const needs_refund = confirmed && cents(amount) > cents(balanceOf(c, invoice));
    const created_at = new Date().toISOString();
    invoice.payments.push({ id: business.nextId(), amount: cents(amount) / 100, confirmed, needs_refund, created_at });
    // Read again because the new payment is now on the invoice.
    const balance = balanceOf(c, invoice);
    // An unconfirmed payment is only an announcement and leaves the status alone.
    if (confirmed) invoice.status = balance > 0 ? 'partially_paid' : 'paid';
    touch(invoice, confirmed ? 'Paid' : 'Payment announced');
    // Runs after the status is settled, so a part payment unlocks nothing.
    if (invoice.status === 'paid') unlockNext(business, invoice);
    return c.json({ balance, invoice_status: invoice.status });
  })
  .post(`${PATH}/void`, (c) => change(c, 'Voided', { status: 'voided' }))
  .post(`${PATH}/dispute`, async (c) => {
    const { note = '' } = await read(c, {}, { note: 'string' });
    // The note is kept twice: on the invoice, where resolving the dispute clears it, and in the
    // history entry.
    return change(c, 'Disputed', { disputed_at: new Date().toISOString(), dispute_note: note }, note);
  })
  .delete(`${PATH}/dispute`, (c) => change(c, 'Dispute resolved', { disputed_at: null, dispute_note: null }))
  .post(`${PATH}/promise`, async (c) => {
    const { promise_on, note = '' } = await read(c, { promise_on: 'string' }, { note: 'string' });
    // Accepts only the form of four, two and two digits, such as 2030-01-31, the same form that
    // reminders compare as text.
    if (!/^\d{4}-\d\d-\d\d$/.test(promise_on)) invalid('promise_on', 'Input should be a valid date');
    return change(c, 'Promised to pay', { promise_to_pay_on: promise_on, promise_note: note }, note);
  })
  .delete(`${PATH}/promise`, (c) => change(c, 'Promise cleared', { promise_to_pay_on: null, promise_note: null }));
