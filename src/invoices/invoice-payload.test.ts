import { expect, it } from 'vitest';
import { invoiceLinesToApi } from './invoice-payload';

const EMPTY = { sku: '', description: ' ', qty: 3, unitPrice: 0 };
const LINES = [
  EMPTY,
  { ...EMPTY, qty: 1, unitPrice: -200 },
  { ...EMPTY, unitPrice: 12.5, amount: 0 },
  { ...EMPTY, unitPrice: 9.99, discountPct: 15, taxPct: 7 },
];

it('empty lines are left out but not a credit, an amount of its own stands, and the default rate fills in', () => {
  expect(invoiceLinesToApi(LINES, false, 20)).toMatchObject([
    { amount: -200, discount_pct: 0, tax_pct: 20 },
    { amount: 0, discount_pct: 0, tax_pct: 20 },
    { amount: 25.47, discount_pct: 15, tax_pct: 7 },
  ]);
});

it('an exempt invoice has no tax on any line', () => {
  expect(invoiceLinesToApi(LINES, true, 20).map(({ tax_pct }) => tax_pct)).toEqual([0, 0, 0]);
});
