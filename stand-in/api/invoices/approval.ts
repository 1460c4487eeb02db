/*
 * Takes an invoice through submission and decision. Submitting either issues it at once or puts it
 * in review, with e-mails to the addresses given and a notice to the first approver. Approve,
 * reject and request-changes all end in decide, which looks for the invoice among the records that
 * are waiting and lets that entry carry out the decision. Once it waits no longer, a second
 * decision answers 409.
 */
import { Hono } from 'hono';
import { nameOf, notify } from '../../data/business.ts';
import { approversLeft, type Decision, mayDecide, waitingIn } from '../../data/decisions.ts';
import { issue, touch } from '../../data/invoicing.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';
import { findInvoice, invoiceAnswer } from './invoices.ts';

const PATH = '/invoices/:id{\\d+}';
/**
 * Tells an empty request from one with content. Hono keeps the body it has read, so it can still
 * be parsed afterwards.
 */
const hasBody = async (c: Call) => (await c.req.text()) !== '';

function decide(c: Call, decision: Decision, comment: string, seenAt?: string) {
  const invoice = findInvoice(c);
  // Matches the record by identity and by type, so the entry has to hold the very object that
  // findInvoice returns.
  const waiting = waitingIn(businessOf(c.var.organization), c.var.organization).find(
    ({ record, object_type }) => record === invoice && object_type === 'invoice',
  );
  if (!waiting) return refuse(409, 'Somebody has already decided about this invoice.');
  // A caller who sends the updated_at they saw is refused if the invoice has changed since;
  // without it the decision goes ahead unchecked.
  if (seenAt && seenAt !== invoice.updated_at)
    refuse(409, 'This invoice has changed since you opened it. Look at it again.');
  if (!mayDecide(waiting, c.var.person)) refuse(403, `This waits for ${waiting.waitsFor[0]?.name}.`);
  waiting.decide(decision, c.var.person, comment);
  return c.json(invoiceAnswer(c, invoice));
}

async function sendBack(c: Call, decision: Decision) {
  const { comment } = await read(c, { comment: 'string' });
  // A comment of nothing but spaces counts as missing. One that passes is handed on as typed, not
  // trimmed.
  return comment.trim() ? decide(c, decision, comment) : invalid('comment', 'Field required');
}

/** An invoice's way from draft to issued. */
export const invoiceApproval = new Hono<Env>()
  .post(`${PATH}/submit`, async (c) => {
    const mail = (await hasBody(c)) ? await read(c, { to: 'string', subject: 'string' }) : undefined;
    const invoice = findInvoice(c);
    demand(c, 'manage_invoices', 'submit invoices');
    if (invoice.issued_at) refuse(409, 'This invoice has already been issued.');
    if (invoice.lines.length === 0) refuse(409, 'Add a line before you submit this invoice.');
    const business = businessOf(c.var.organization);
    // Any one of these is enough. An invoice that was rejected or is still in review goes to
    // approval again, even if approval has been switched off in the meantime.
    const needsApproval =
      business.chains.invoice.enabled ||
      business.template.require_approval ||
      invoice.ask_for_approval ||
      invoice.billing_event_bill_when === 'confirm' ||
      ['rejected', 'in_review'].includes(invoice.status);
    // Giving addresses always leads to review, even where no rule demands approval.
    if (!mail && !needsApproval) {
      issue(business, invoice);
      return c.json(invoiceAnswer(c, invoice));
    }

    touch(invoice, 'Submitted');
    // Splits at spaces, commas and semicolons and drops empty pieces, so "a, b;" gives a and b.
    // Without a mail the list is empty and nothing is sent.
    const approval_sent_to = mail?.to.split(/[\s,;]+/).filter(Boolean) ?? [];
    Object.assign(invoice, { status: 'in_review', submitted_at: invoice.updated_at, approval_sent_to });
    const link = `${new URL(c.req.url).origin}/app/money?invoice=live-${invoice.id}`;
    for (const to of approval_sent_to) c.var.messages.send(to, mail?.subject ?? '', link);
    // Tells only the first approver who is left, not the whole chain; if nobody is left, the list
    // is empty.
    notify(business, approversLeft(business, c.var.organization, invoice).slice(0, 1), {
      kind: 'approval_requested',
      title: 'Approval requested',
      subject_type: 'invoice',
      subject_id: invoice.id,
      body: `${c.var.person.name} asks you to approve an invoice for ${nameOf(business.companies, invoice.company_id)}.`,
    });
    return c.json(invoiceAnswer(c, invoice));
  })
  .post(`${PATH}/approve`, async (c) => {
    const seen = (await hasBody(c)) ? await read(c, {}, { updated_at: 'string' }) : undefined;
    return decide(c, 'approved', '', seen?.updated_at);
  })
  .post(`${PATH}/request-changes`, (c) => sendBack(c, 'changes_requested'))
  .post(`${PATH}/reject`, (c) => sendBack(c, 'rejected'));
