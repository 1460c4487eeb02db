import { expect, test } from 'vitest';
import { formatMoney, formatMoneyExact } from './money';

test.each([
  [1234.5, '$1,235', '$1,234.50'],
  [0.5, '$1', '$0.50'],
  [-0.5, '-$1', '-$0.50'],
  [-80, '-$80', '-$80.00'],
  [-0.001, '$0', '$0.00'],
  [1.005, '$1', '$1.01'],
  [Number.NaN, '—', '—'],
])('%d dollars read %s and %s', (amount, whole, exact) => {
  expect([formatMoney(amount), formatMoneyExact(amount)]).toEqual([whole, exact]);
});
