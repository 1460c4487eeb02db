import { expect, it } from 'vitest';
import { submitButtonLabel } from './invoice-form';
import { linesOfPayment } from './reading-rules';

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
