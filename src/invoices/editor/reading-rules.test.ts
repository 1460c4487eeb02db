import { expect, it } from 'vitest';
import type { InvoiceRecord } from '../invoice-record';
import { submitButtonLabel } from './invoice-form';
import { lastInvoice, linesOfPayment } from './reading-rules';

it.each([
  ['Deposit', 100, ['Deposit — Design 2×25', 'First deposit 1×50']],
  ['Deposit', 100.01, ['Deposit 1×100.01']],
  [' ', Number.NaN, ['Contract installment 1×0']],
])('bills the payment "%s" over %d', (label, amount, expected) => {
  const lines = [
    { description: 'Design', qty: 2, unitPrice: 25 },
    { description: 'First deposit', qty: 0, unitPrice: 50 },
  ];
  const billed = linesOfPayment({ label, amount, lines });
  expect(billed.map(({ description, qty, unitPrice }) => `${description} ${qty}×${unitPrice}`)).toEqual(expected);
});

it.each([
  [['draft 2026-12-20', 'issued 2026-09-01', 'issued 2026-12-01'], 2],
  [['draft 2026-12-20', 'voided 2026-12-01', 'issued 2026-09-01'], 2],
  [['draft 2026-09-20', 'draft 2026-12-20', 'voided 2026-12-24'], 1],
  [['voided 2026-12-24'], -1],
])('of %j, repeats the invoice at %d', (invoices, expected) => {
  const rows = invoices.map((text, id) => {
    const [status, day] = text.split(' ');
    return { id, status, created_at: day, issued_at: status === 'draft' ? null : day, lines: [{}] };
  });
  expect(lastInvoice(rows as unknown as InvoiceRecord[])?.id ?? -1).toBe(expected);
});

const template = { require_approval: true, approval_threshold: 500 };
it.each([
  [{ workAsks: true }, 1, 'Submit for approval'],
  [{ isChainOn: true, template }, 1, 'Submit for approval'],
  [{ template }, 500, 'Submit'],
  [{ isChainOn: false }, 500, 'Submit'],
  [{ isChainOn: false, template }, 500, 'Submit for approval'],
  [{ isChainOn: false, template }, 499.99, 'Issue invoice'],
])('with %j and a total of %d, offers "%s"', (approval, total, label) => {
  expect(submitButtonLabel(approval, total)).toBe(label);
});
