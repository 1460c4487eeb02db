import type { ApiExpenseReport, ExpenseReview } from '../../src/expenses/expense-report.ts';
import { sumOf } from '../data/business.ts';
import { connectionsOf } from '../data/connections.ts';
import {
  addExpense,
  claimsOf,
  decideExpense,
  type Expense,
  formRows,
  judge,
  logExpense,
  policyOf,
  readReceipt,
  tellAbout,
  waitsFor,
  writeForm,
} from '../data/expenses.ts';
import { demand, may } from '../data/rights.ts';
import { NO_RECIPIENT, recipientOf, stripeOf } from '../data/stripe.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { findFile, maySeeExpense } from '../files/access.ts';
import { readText } from '../files/pages.ts';
import { invalid, isObject, orNull, read, refuse } from '../routing/answers.ts';
import { readChanges } from '../routing/changes.ts';
import { type Call, records } from '../routing/records.ts';
import { downloadAddress } from './files/downloads.ts';

const EDITABLE = ['draft', 'review'];
const DECISIONS = { approve: 'approved', 'request-changes': 'changes_requested', reject: 'rejected' } as const;
const MAIL = { subject: 'string', message: 'string', cc: 'string', send_me_a_copy: 'boolean' } as const;
const ONE = '/expense-reports/:id{\\d+}';

/** Vendors stand for the people who have not connected a bank for their expenses, until they go through Stripe. */
const bankOf = ({ var: { organization } }: Call, { claimant }: Expense) =>
  organization.members.get(claimant) === 'Vendor'
    ? (stripeOf(organization).recipients.get(claimant) ?? NO_RECIPIENT)
    : recipientOf(organization, claimant);

function show(c: Call, expense: Expense) {
  const { id, number, status, claimant, created_at, review, workbook, approvers, approvals, qbo_bill_id } = expense;
  const text = (cell: string | number) => (typeof cell === 'number' ? cell.toFixed(2) : cell);
  return {
    id,
    number,
    status,
    created_at,
    review,
    qbo_bill_id,
    qbo_bill_doc_number: qbo_bill_id && number,
    claimant_name: claimant.name,
    claimant_email: claimant.email,
    owner_name: expense.owners[0]?.name,
    total_usd: sumOf(claimsOf(expense)),
    receipts: orNull(
      expense.receipts.map((file) => ({
        id: file.id,
        file_id: file.id,
        filename: file.filename,
        content_type: file.content_type,
        download_url: downloadAddress(c, file),
      })),
    ),
    ...(workbook &&
      !EDITABLE.includes(status) && {
        workbook_file_id: workbook.id,
        workbook_download_url: downloadAddress(c, workbook),
        workbook_preview: formRows(expense).map((cells) => cells.map(text)),
      }),
    approval_steps: approvers.map(({ name }, at) => ({
      approver_name: name,
      status: at < approvals ? ('approved' as const) : ('pending' as const),
    })),
    approvers: waitsFor(expense).map(({ name }) => name),
    can_decide: waitsFor(expense)[0] === c.var.person,
    can_pay: status === 'approved' && may(c, 'manage_payments'),
    approval_bypass_available: true,
    claimant_payouts_ready: bankOf(c, expense).ready,
    claimant_bank_connected: bankOf(c, expense).connected,
    reimbursement_failure: null,
    reimbursement_retryable: false,
  };
}

const { routes, find, answer } = records<Expense, ApiExpenseReport>({
  path: '/expense-reports',
  noun: 'expense report',
  all: ({ expenses }) => expenses,
  see: ['view_bills', 'view_own_bills', 'manage_bills'],
  manage: 'manage_bills',
  ownerField: 'claimant_user_id',
  isFor: maySeeExpense,
  canDelete: (_, { status }) => status !== 'approved' && status !== 'paid',
  show,
});
export const findExpense = find;

/** The report of the path. Answers 409 unless it has one of these statuses. */
function findIn(c: Call, ...statuses: string[]) {
  const expense = find(c);
  return statuses.includes(expense.status)
    ? expense
    : refuse(409, 'This report has changed since you opened it. Look at it again.');
}

function findEditable(c: Call) {
  demand(c, 'manage_bills', 'change expense reports');
  return findIn(c, ...EDITABLE);
}

async function saveReview(c: Call) {
  const { receipts = [], ...rest } = await readChanges<ExpenseReview>(c, {
    mileage: 'list',
    manual_entries: 'list',
    receipts: 'list',
  });
  if (!receipts.every((row) => isObject(row) && typeof row.amount_usd === 'number'))
    invalid('receipts', 'Every receipt needs an amount');
  const expense = findEditable(c);
  const judged = receipts.map((row) => judge(row, policyOf(businessOf(c.var.organization))));
  const review = { mileage: [], manual_entries: [], ...rest, receipts: judged };
  return Object.assign(expense, { status: 'review', review });
}

type Mail = { to: string; cc?: string; subject?: string; message?: string; send_me_a_copy?: boolean };

/** Sends an e-mail about a report. Gives the members among its recipients. */
function sendMail(c: Call, expense: Expense, summary: string, mail: Mail) {
  const { person, organization, messages } = c.var;
  const { subject = summary, message } = mail;
  const addressesIn = (list = '') => list.split(/[,;\s]+/).filter(Boolean);
  const to = addressesIn(mail.to);
  const cc = addressesIn(mail.cc);
  if (to.length === 0 || [...to, ...cc].some((address) => !/^\S+@\S+$/.test(address))) {
    invalid('to', 'value is not a valid email address');
  }
  for (const address of [...to, ...cc, ...(mail.send_me_a_copy ? [person.email] : [])]) {
    messages.send(address, subject, `/app/money?section=payables&expense=${expense.id}`);
  }
  const plain = message
    ?.replace(/<\/p>|<br>/g, '\n')
    .replace(/<[^>]*>/g, '')
    .trim();
  logExpense(expense, person, summary, {
    kind: 'email_sent',
    detail: { subject, to, cc, status: 'sent', message: plain },
  });
  return [...organization.members.keys()].filter(({ email }) => to.includes(email));
}

export const expenseReports = routes
  .post('/expense-reports', (c) => {
    const { person, organization } = c.var;
    const business = businessOf(organization);
    const expense = addExpense(
      business,
      { id: business.nextId(), owners: [person], guests: [], visibility: 'public' },
      person,
    );
    return c.json(answer(c, expense), 201);
  })
  .get(`${ONE}/activity`, (c) => c.json(find(c).activity))
  .post(`${ONE}/receipts/:fileId{\\d+}`, (c) => {
    const expense = findEditable(c);
    const file = findFile(c, Number(c.req.param('fileId')));
    if (!expense.receipts.includes(file)) expense.receipts.push(file);
    return c.json(answer(c, expense));
  })
  /** Reads every receipt anew, also those that the claimant has corrected. */
  .post(`${ONE}/extract`, async (c) => {
    const expense = findEditable(c);
    const policy = policyOf(businessOf(c.var.organization));
    const receipts = expense.receipts.map(async (file) => readReceipt(file, await readText(file.bytes), policy));
    const review = { mileage: [], manual_entries: [], ...expense.review, receipts: await Promise.all(receipts) };
    return c.json(answer(c, Object.assign(expense, { review, status: 'review' })));
  })
  .put(`${ONE}/review`, async (c) => c.json(answer(c, await saveReview(c))))
  .post(`${ONE}/confirm`, async (c) => {
    const expense = await saveReview(c);
    if (claimsOf(expense).length === 0) refuse(409, 'Include at least one receipt.');
    writeForm(businessOf(c.var.organization), expense);
    logExpense(expense, c.var.person, 'Excel form created');
    return c.json(answer(c, expense));
  })
  .post(`${ONE}/notify-approval`, async (c) => {
    const mail = await read(c, { to: 'string' }, MAIL);
    const expense = findIn(c, 'ready', 'awaiting_approval');
    const business = businessOf(c.var.organization);
    const named = sendMail(c, expense, 'Approval request sent', mail);
    if (expense.status === 'ready') {
      const { enabled, steps } = business.chains.expense_report;
      const chain = steps.filter(({ min_amount }) => enabled && min_amount <= sumOf(claimsOf(expense)));
      const [fallback] = [...named, ...c.var.organization.members.keys()];
      const approvers = chain.length > 0 ? chain.map(({ approver }) => approver) : [fallback];
      Object.assign(expense, { status: 'awaiting_approval', approvers, submitted_at: new Date().toISOString() });
    }
    const next = waitsFor(expense).slice(0, 1);
    tellAbout(business, expense, {
      people: next,
      kind: 'approval_requested',
      what: 'needs your approval',
      by: c.var.person,
    });
    return c.json({ from: c.var.person.email, notified: next.map(({ name }) => name) });
  })
  .post(`${ONE}/:decision{(?:approve|request-changes|reject)}`, (c) => {
    const expense = findIn(c, 'awaiting_approval');
    const [next] = waitsFor(expense);
    if (next !== c.var.person) refuse(403, `This waits for ${next?.name}.`);
    const decision = DECISIONS[c.req.param('decision') as keyof typeof DECISIONS];
    decideExpense(businessOf(c.var.organization), expense, decision, c.var.person);
    return c.json(answer(c, expense));
  })
  .post(`${ONE}/skip-approval`, (c) => {
    demand(c, 'approve_bills', 'skip an approval');
    const expense = findIn(c, 'ready');
    decideExpense(businessOf(c.var.organization), expense, 'approved', c.var.person);
    return c.json(answer(c, expense));
  })
  .post(`${ONE}/notify-payment`, async (c) => {
    const mail = await read(c, { to: 'string' }, MAIL);
    const expense = findIn(c, 'approved');
    const named = sendMail(c, expense, 'Payment notice sent', mail);
    tellAbout(businessOf(c.var.organization), expense, {
      people: named,
      kind: 'payment_requested',
      what: 'is ready to pay',
      by: c.var.person,
    });
    return c.json({ from: c.var.person.email, notified: named.map(({ name }) => name) });
  })
  .post(`${ONE}/pay`, (c) => {
    demand(c, 'manage_payments', 'make payments');
    const expense = findIn(c, 'approved');
    if (!stripeOf(c.var.organization).debit.connected)
      refuse(409, 'Authorize the company bank under Payment methods first.');
    if (!bankOf(c, expense).ready) refuse(409, `${expense.claimant.name} has not connected a bank.`);
    expense.status = 'paid';
    logExpense(expense, c.var.person, 'Reimbursement sent');
    return c.json(answer(c, expense));
  })
  .post(`${ONE}/mark-paid`, async (c) => {
    demand(c, 'manage_payments', 'make payments');
    const { email_claimant, ...mail } = await read(c, { email_claimant: 'boolean' }, MAIL);
    const expense = findIn(c, 'approved');
    if (email_claimant) sendMail(c, expense, 'Claimant notified', { ...mail, to: expense.claimant.email });
    expense.status = 'paid';
    logExpense(expense, c.var.person, 'Marked as paid');
    return c.json(answer(c, expense));
  })
  .post(`${ONE}/quickbooks-bill`, (c) => {
    const expense = findIn(c, 'approved', 'paid');
    if (!connectionsOf(c.var.organization).quickBooks.connected) refuse(409, 'Connect QuickBooks first.');
    if (!expense.qbo_bill_id) logExpense(expense, c.var.person, 'Recorded in QuickBooks');
    expense.qbo_bill_id ??= String(businessOf(c.var.organization).nextId());
    return c.json(answer(c, expense));
  });
