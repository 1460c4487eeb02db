/*
 * Checks which currency a strip of cards adds up and what its note says about the rest.
 */
import { expect, it } from 'vitest';
import { metric } from '../kit/MetricStrip';
import { sumsInOneCurrency } from './one-currency';

// In the last case all three currencies occur once, so the usual EUR wins the tie, and "usd" is
// counted as USD.
it.each([
  [['USD', undefined], 'USD', '$2', undefined],
  [['EUR'], 'USD', '€1', undefined],
  [[], 'USD', '$0', undefined],
  [['JPY', 'USD', 'USD'], 'EUR', '$2', 'Totals are in USD. 1 invoice in another currency is left out.'],
  [['JPY', 'EUR', 'usd'], 'EUR', '€1', 'Totals are in EUR. 2 invoices in other currencies are left out.'],
])('one of each of %j, where %s is usual, adds up to %s', (currencies, usual, sum, note) => {
  const invoices = currencies.map((currency) => ({ currency }));
  // The amount is the number of rows kept, so "$2" means two invoices.
  const strip = sumsInOneCurrency(invoices, usual, ({ length }) => [
    metric('', length, '', ['', 'info'], ['', 'info']),
  ]);
  expect([strip.format(strip.metrics[0]?.amount ?? Number.NaN), strip.note]).toEqual([sum, note]);
});
