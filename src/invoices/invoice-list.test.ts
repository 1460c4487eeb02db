import { describe, expect, it, vi } from 'vitest';
import { apiGet } from '../lib/requests/api';
import type { PlatformInvoice } from '../state/invoice';
import { invoiceRowFromApi, listInvoices } from './invoice-list';
import type { InvoiceRecord } from './invoice-record';
import { receivablesSummary } from './receivables-summary';

vi.mock('../lib/requests/api');

const invoice: InvoiceRecord = {
  id: 5,
  number: null,
  status: 'draft',
  company_id: 4,
  company_name: 'Orvik',
  terms: 'net_30',
  currency: 'USD',
  due_date: null,
  lines: [],
  subtotal: 100,
  discount_amount: 0,
  tax_amount: 0,
  total: 100,
  created_at: '2026-03-07T12:00:00',
  updated_at: '2026-03-08T12:00:00',
  created_by_user_id: 7,
};

const lines = (...descriptions: (string | null)[]) => ({
  lines: descriptions.map((description, id) => ({
    id,
    description,
    sku: '',
    qty: 1,
    unit_price: 1,
    amount: null,
    discount_pct: 0,
    tax_pct: 0,
  })),
});

it('reads an invoice whose names, texts and lines the server left out', () => {
  const bare = { ...invoice, company_name: null, lines: null, terms: null, currency: null };
  expect(invoiceRowFromApi(bare)).toMatchObject({ companyName: '—', milestoneName: '', paymentTerms: '' });
  const row = invoiceRowFromApi({ ...invoice, status: '__proto__' as never, terms: '__proto__', ...lines(null) });
  expect(row).toMatchObject({ status: undefined, milestoneName: '', paymentTerms: '__proto__' });
});

it('reads a draft', () => {
  expect(invoiceRowFromApi(invoice)).toMatchObject({
    id: 'live-5',
    number: '',
    companyId: 'live-4',
    workId: '',
    workName: '—',
    balance: 100,
    dueDate: '—',
    sentDate: '2026-03-07',
    status: 'Draft',
    lastActivity: 'Updated Mar 8',
    nextAction: '—',
    paymentTerms: 'Net 30',
    owner: '—',
    ownerUserId: '7',
    milestoneName: '',
    waitsForApproval: false,
  });
});

it.each<[string, Partial<InvoiceRecord>, Partial<PlatformInvoice>]>([
  ['waits for an approval', { status: 'in_review' }, { nextAction: 'Awaiting approval', waitsForApproval: true }],
  ['waits for a milestone', { billing_event_bill_when: 'confirm' }, { waitsForApproval: true }],
  ['is sent', { status: 'sent', issued_at: '2026-03-09T12:00:00' }, { status: 'Sent', sentDate: '2026-03-09' }],
  ['is paid in part', { status: 'partially_paid', balance: 40 }, { status: 'Sent', balance: 40 }],
  ['is paid in full', { status: 'paid', balance: 0 }, { status: 'Paid', balance: 0, nextAction: '—' }],
  [
    'is disputed and promised',
    { status: 'sent', disputed_at: '2026-03-09', promise_to_pay_on: '2026-03-20' },
    { nextAction: 'Disputed' },
  ],
  ['is promised', { status: 'sent', promise_to_pay_on: '2026-03-20' }, { nextAction: 'Promised by Mar 20' }],
  ['is left alone', { status: 'sent', reminders_stopped: true }, { nextAction: 'Reminders stopped' }],
  ['is reminded', { status: 'sent', next_reminder_on: '2026-03-20' }, { nextAction: 'Reminder Mar 20' }],
  ['was never changed', { updated_at: null }, { lastActivity: 'Updated Mar 7' }],
  ['is issued', { status: 'issued' }, { status: 'Approved', nextAction: 'Awaiting payment' }],
  ['has a status of a newer server', { status: 'split' as never }, { status: undefined, nextAction: '—' }],
  [
    'is being paid',
    {
      stripe_payment_processing: true,
      stripe_payment_expected_on: '2026-03-20',
      stripe_payment_expected_by_stripe: true,
    },
    { paymentProcessing: true, paymentExpectedOn: '2026-03-20', paymentExpectedByStripe: true },
  ],
  [
    'is no longer being paid',
    { stripe_payment_expected_on: '2026-03-20', stripe_payment_expected_by_stripe: true },
    { paymentProcessing: false, paymentExpectedOn: undefined, paymentExpectedByStripe: false },
  ],
])('an invoice that %s', (_, changes, row) => {
  expect(invoiceRowFromApi({ ...invoice, ...changes })).toMatchObject(row);
});

describe('the milestone', () => {
  it.each<[Partial<InvoiceRecord>, string]>([
    [{ billing_event_label: ' Launch ', ...lines('Kickoff') }, 'Launch'],
    [lines('Kickoff — contract installment', 'Design — Phase 1'), 'Kickoff; Design'],
    [lines('Re-design - Phase 1', 'Follow-up–contract installment'), 'Re-design; Follow-up'],
    [lines('A', ' ', 'B', 'C', 'D'), 'A +3 more'],
    [{ notes: 'scheduled from milestone: Launch ' }, 'Launch'],
    [{ notes: 'Thank you' }, ''],
  ])('of %j is "%s"', (changes, name) => {
    expect(invoiceRowFromApi({ ...invoice, ...changes }).milestoneName).toBe(name);
  });
});

it('asks for the invoices of one kind', async () => {
  const getToken = async () => '';
  await listInvoices(getToken);
  await listInvoices(getToken, { status: 'sent', companyId: 4 });
  expect(vi.mocked(apiGet).mock.calls.map(([path]) => path)).toEqual([
    '/invoices',
    '/invoices?status=sent&company_id=4',
  ]);
});

it('adds up what is owed, paid and not billed yet', () => {
  const rows: Pick<PlatformInvoice, 'amount' | 'balance' | 'status' | 'isIssued'>[] = [
    { amount: 1, status: 'Overdue' },
    { amount: 0.5, balance: 0.25, status: 'Sent' },
    { amount: 20, balance: 15, status: 'Partially Paid' },
    { amount: 300, status: 'Paid' },
    { amount: 4000, balance: 5000, status: 'Closed' },
    { amount: 50_000, status: 'Approved' },
    { amount: 3000, balance: 2000, status: 'Approved', isIssued: true },
    { amount: 600_000, status: 'Void' },
    { amount: 7_000_000 },
  ];
  expect(receivablesSummary(rows)).toEqual({ outstanding: 2016.25, confirmed: 1305.25, unbilled: 50_000 });
});
