/*
 * Tables of inputs and expected results for text search, money formatting and work labels, mostly
 * edge cases such as blank queries, amounts near zero and unknown names.
 */
import { expect, test } from 'vitest';
import { formatMoney, formatMoneyExact } from '../lib/formats/money';
import { attentionTone, stageLabel } from '../work/work-labels';
import { matchesQuery } from './matches-query';

test.each<[string, (string | undefined)[], boolean]>([
  ['  ', ['Acme'], true],
  ['', [], true],
  ['a', [], false],
  ['AB', [undefined, 'xaby'], true],
  [' acme co ', ['Acme Corp'], true],
  ['acme co', ['Corp Acme'], false],
])('the query "%s" in %j: %s', (query, fields, expected) => {
  expect(matchesQuery(query, ...fields)).toBe(expected);
});

// Halves round away from zero, so -0.5 reads -$1, and an amount that rounds to zero loses its
// minus. 1.005 must read $1.01 although its binary value lies slightly below that half.
test.each([
  [1234.5, '$1,235', '$1,234.50'],
  [0.5, '$1', '$0.50'],
  [-0.5, '-$1', '-$0.50'],
  [-80, '-$80', '-$80.00'],
  [-0.001, '$0', '$0.00'],
  [1.005, '$1', '$1.01'],
])('%d dollars read %s and %s', (amount, whole, exact) => {
  expect([formatMoney(amount), formatMoneyExact(amount)]).toEqual([whole, exact]);
});

test('a work shows its stage by name and its need for somebody by tone', () => {
  // Plain objects inherit `constructor`, so a bare property lookup would find a function there
  // instead of nothing.
  expect(['request', 'offer', 'constructor', 'Offer'].map(stageLabel)).toEqual([
    'Agreements',
    'Offer',
    undefined,
    undefined,
  ]);
  expect(['blocked', 'attention', 'ai', 'clear', undefined].map(attentionTone)).toEqual([
    'danger',
    'warning',
    'ai',
    'success',
    'success',
  ]);
});
