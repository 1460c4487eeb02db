/*
 * Checks how invoice amounts read in several currencies and which signs are accepted for which
 * currency.
 */
import { expect, test } from 'vitest';
import { formatMoneyExact, formatMoney as formatWhole } from '../lib/formats/money';
import { formatInvoiceMoney, formatWholeInvoiceMoney, isSignOf } from './currencies';

test.each([
  [500_000, 'JPY', '¥500,000'],
  [-12.5, 'EUR', '-€12.50'],
  [1200, 'CHF', 'CHF 1,200.00'],
  [Number.NaN, 'EUR', '—'],
])("an invoice's %d %s reads %s", (amount, currency, text) => {
  expect(formatInvoiceMoney(amount, currency)).toBe(text);
});

// -0.001 rounds to "$0.00" and so shows no minus sign, while NaN becomes a dash.
test.each([1234.5, -80, -0.5, -0.001, Number.NaN])('%d dollars read the same as everywhere else', (amount) => {
  expect(formatInvoiceMoney(amount, 'USD')).toBe(formatMoneyExact(amount));
  expect(formatWholeInvoiceMoney(amount, 'USD')).toBe(formatWhole(amount));
});

test.each([
  ['GBP', '£ GBP'],
  ['CAD', 'C$ CA$ CAD'],
  ['CNY', '¥ ￥ CN¥'],
  ['INR', '₹ Rs.'],
])('%s is written as %s, and not as other currencies are', (currency, signs) => {
  // The filter keeps this order, so the expected signs must be listed in the same order.
  const all = '£ GBP C$ CA$ CAD ¥ ￥ CN¥ ₹ Rs. A$ €'.split(' ');
  expect(all.filter((sign) => isSignOf(sign, currency)).join(' ')).toBe(signs);
});
