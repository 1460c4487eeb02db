/*
 * Checks the timeline, the progress steps and several of the label and name helpers against tables
 * of cases. Each row gives only the fields that matter to it, and the builders below merge them
 * into a base invoice of 1000 USD. The expected amounts are formatted by the runtime's default
 * locale, so the tests need one that writes $300.00 and ¥600.
 */
import { expect, it } from 'vitest';
import type { InvoiceRecord, InvoiceReminder } from '../invoice-record';
import { approvalSentTo, approveButtonLabel, ownerNames, reminderTimingLabel } from './invoice-facts';
import { invoiceProgress, invoiceTimeline } from './invoice-history';

/**
 * Takes one digit only, since the zero before it is fixed: on(4) is 2026-03-04T12:00:00Z. The
 * strings share one shape, so they sort as text in order of time.
 */
const on = (day: number) => `2026-03-0${day}T12:00:00Z`;
/**
 * The row's fields are spread last so that they win over the defaults. The cast lets the record go
 * without the rest.
 */
const invoice = (fields: Partial<InvoiceRecord>) =>
  ({
    status: 'sent',
    currency: 'USD',
    total: 1000,
    company_name: 'Osterby',
    created_at: on(1),
    ...fields,
  }) as InvoiceRecord;
/**
 * The day doubles as the id, so payments within one row need different days to get different
 * timeline keys.
 */
const payment = (day: number, amount: number, more = {}) => ({
  id: day,
  amount,
  confirmed: true,
  needs_refund: false,
  created_at: on(day),
  ...more,
});
/**
 * Dated like the issue date of the row that uses it, which also tests a tie: the approval must
 * stay ahead of the issue.
 */
const decision = { id: 1, decision: 'approved', decided_at: on(2), decided_by: 'Bea', comment: '', via: '' } as const;
const pending = (approver_name: string) => ({ approver_name, status: 'pending' });

// The less obvious rows: '__proto__' must not be found among the known decisions. 400 and 600 yen
// reach the total of 1000, while the unconfirmed 5 is left out. 'dollars' is no currency code, so
// the plain format is used, and 999.99 falls short of 1000, so the line doesn't say "Paid". After
// 900 only 100 is open, which makes 200 of the next 300 too much.
it.each<[Partial<InvoiceRecord>, string[]]>([
  [{ issued_at: on(2) }, ['Approved', 'Draft created']],
  [{ issued_at: on(2), approval_decisions: [decision] }, ['Approved', 'Issued', 'Draft created']],
  [{ approval_decisions: [{ ...decision, decision: '__proto__' as never }] }, ['Approved', 'Draft created']],
  [{ submitted_at: on(2), approval_steps: [pending('Bea')] }, ['Submitted to Bea', 'Draft created']],
  [
    {
      status: 'paid',
      currency: 'JPY',
      payments: [payment(2, 400), payment(3, 600), payment(4, 5, { confirmed: false })],
    },
    ['Paid · ¥600', 'Payment received · ¥400', 'Draft created'],
  ],
  [
    { status: 'paid', currency: 'dollars', payments: [payment(2, 999.99)] },
    ['Payment received · 999.99 dollars', 'Draft created'],
  ],
  [
    { status: 'voided', stripe_payment_processing: true, payments: [payment(2, 1000, { needs_refund: true })] },
    ['Payment received on a voided invoice. Refund it.', 'Draft created'],
  ],
  [
    {
      status: 'paid',
      stripe_accounts: [{ id: 1, nickname: null, primary: true }],
      payments: [payment(2, 900), payment(3, 300, { needs_refund: true })],
    },
    [
      'Payment received · $300.00, which is $200.00 more than the balance. Refund the extra in Stripe.',
      'Payment received · $900.00',
      'Draft created',
    ],
  ],
  [
    { stripe_payment_processing: true, stripe_payment_action_required: true },
    ['Draft created', 'Payment needs customer action.'],
  ],
])('the timeline of %j', (fields, labels) => {
  // Comparing whole lists checks the order as well as the wording, including the undated line at
  // the end.
  expect(invoiceTimeline(invoice(fields)).map(({ label }) => label)).toEqual(labels);
});

// A paid invoice without payments takes its issue date. With several, the last confirmed one dates
// "Paid", while "Processing" prefers the unconfirmed payment of day 4 to the confirmed one of day
// 3.
it.each<[Partial<InvoiceRecord>, string, string | undefined]>([
  [{ status: 'rejected', submitted_at: on(2) }, 'Draft', on(1)],
  [{ status: 'voided', issued_at: on(2) }, 'Issued', on(2)],
  [{ status: 'paid', issued_at: on(2) }, 'Paid', on(2)],
  [{ status: 'paid', payments: [payment(3, 400), payment(5, 600)] }, 'Paid', on(5)],
  [
    { stripe_payment_processing: true, payments: [payment(3, 1), payment(4, 1, { confirmed: false })] },
    'Processing',
    on(4),
  ],
])('the current step of %j', (fields, label, at) => {
  // toMatchObject compares just the label and the date, so other fields of the step may differ.
  expect(invoiceProgress(invoice(fields)).find(({ state }) => state === 'current')).toMatchObject({ label, at });
});

it.each<[Partial<InvoiceRecord>, string]>([
  [{ approval_steps: [pending('Ana'), pending('Bea')] }, 'Approve'],
  [{ total: 950, approval_steps: [pending('Ana')] }, 'Approve and issue $950.00 to Osterby'],
  [{ total: Number.NaN, contact_name: ' ' }, 'Approve and issue to the customer'],
])('the approve button of %j', (fields, label) => expect(approveButtonLabel(invoice(fields))).toBe(label));

it.each([
  ['before_due', 1, '1 day before due'],
  ['on_due', 0, 'On due date'],
  ['after_due', null, 'after due'],
] as const)('the time of a reminder: %s, %s', (timing, days, label) => {
  expect(reminderTimingLabel({ timing, days } as InvoiceReminder)).toBe(label);
});

it('names each owner once, and the requested approver when no step names one', () => {
  const access = ['ANA', 'Bea'].map((name, user_id) => ({ user_id, name, role: 'Owner' }));
  // 'ANA' is the same owner as ' Ana' once trimmed and compared without case.
  expect(ownerNames(invoice({ owner_name: ' Ana', access }))).toEqual(['Ana', 'Bea']);
  expect(approvalSentTo(invoice({ approval_sent_to: [''], requested_approver_name: 'Cleo' }))).toEqual(['Cleo']);
});
