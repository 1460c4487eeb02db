/*
 * Checks which options a column's values give, and which values a selection lets through.
 */
import { expect, test } from 'vitest';
import { columnFilterValues, matchesColumnFilter } from './column-filter';

test('a column filter offers each value once, and the rows without one', () => {
  // Trimming turns 'b ' and 'b' into one option, and the empty text and undefined share "(Blank)".
  expect(columnFilterValues(['b ', 'Á', '', undefined, 'b', 'a 10', 'a 9'])).toEqual([
    '(Blank)',
    'Á',
    'a 9',
    'a 10',
    'b',
  ]);
  expect(matchesColumnFilter(' b', ['b'])).toBe(true);
  expect(matchesColumnFilter(null, ['(Blank)'])).toBe(true);
  expect(matchesColumnFilter(null, ['b'])).toBe(false);
  // An empty selection means no filter.
  expect(matchesColumnFilter('anything', [])).toBe(true);
});
