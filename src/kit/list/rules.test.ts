/*
 * Checks the rules behind a list without drawing one: how cells turn into sortable values and rows
 * are ordered, how a selection changes, what a column filter offers, and how a bulk change copes
 * with failures. Each group calls plain functions with small inputs, so no state passes from one
 * test to the next.
 */
import { describe, expect, test } from 'vitest';
import { applyToEach, bulkResultMessage } from './bulk';
import { columnFilterValues, matchesColumnFilter } from './column-filter';
import { emptySelection, selectionState, setSelectedMany, toggleSelected } from './selection';
import { type CellValue, type SortState, sortRows, sortValue } from './sort';

// Blank cells and a lone dash become an empty text, and numbers that are not finite become 0. A
// written amount loses its dollar sign and commas, but a sign or a point without digits stays a
// text, as does a date. Other texts are put in lower case.
test.each<[CellValue, string | number]>([
  [undefined, ''],
  [null, ''],
  ['  ', ''],
  ['—', ''],
  [12, 12],
  [Number.NaN, 0],
  [Number.POSITIVE_INFINITY, 0],
  [' $1,200.50 ', 1200.5],
  ['-$40', -40],
  ['1e3', 1000],
  ['-', '-'],
  ['.', '.'],
  ['$', '$'],
  ['Infinity', 'infinity'],
  ['Net 30', 'net 30'],
  ['2026-03-07', '2026-03-07'],
])('%j sorts as %j', (cell, value) => expect(sortValue(cell)).toBe(value));

describe('rows sort', () => {
  // Wraps each cell in a row, because `sortRows` reads the value to compare through a function.
  const sorted = (cells: CellValue[], dir: SortState['dir']) =>
    sortRows(
      cells.map((cell, place) => ({ cell, place })),
      { key: 'cell', dir },
      (row) => row.cell,
    );
  // Each entry holds the name, the cells as given, then the ascending and the descending order.
  // Descending is not simply the reverse: blanks stay last, and equal cells such as 'Éa', 'EA' and
  // 'ea' keep their given order both ways.
  test.each<[string, CellValue[], CellValue[], CellValue[]]>([
    ['blanks last both ways', ['—', 'b', null, 'a'], ['a', 'b', '—', null], ['b', 'a', '—', null]],
    ['by the numbers within a text', ['No. 10', 'No. 9'], ['No. 9', 'No. 10'], ['No. 10', 'No. 9']],
    ['written amounts as numbers', ['$1,000', '$900', 20], [20, '$900', '$1,000'], ['$1,000', '$900', 20]],
    ['a number beside a text as a text', ['Net 30', 15], [15, 'Net 30'], ['Net 30', 15]],
    ['whatever the accents and case', ['Éa', 'eb', 'EA', 'ea'], ['Éa', 'EA', 'ea', 'eb'], ['eb', 'Éa', 'EA', 'ea']],
  ])('%s', (_, cells, asc, desc) => {
    expect(sorted(cells, 'asc').map(({ cell }) => cell)).toEqual(asc);
    expect(sorted(cells, 'desc').map(({ cell }) => cell)).toEqual(desc);
  });
});

test('a selection keeps what a filter hides and is never changed in place', () => {
  const one = toggleSelected(emptySelection(), 'hidden');
  const more = setSelectedMany(one, ['a', 'b'], true);
  expect([...more]).toEqual(['hidden', 'a', 'b']);
  // The first selection must still hold one id after the second was made from it.
  expect([...one]).toEqual(['hidden']);
  expect(selectionState(more, ['a', 'b'])).toBe('all');
  expect(selectionState(more, ['a', 'b', 'c'])).toBe('some');
  expect(selectionState(more, ['c'])).toBe('none');
  // No ids at all count as none selected, not as all.
  expect(selectionState(more, [])).toBe('none');
  expect([...setSelectedMany(more, ['a', 'b'], false)]).toEqual(['hidden']);
  expect([...toggleSelected(one, 'hidden')]).toEqual([]);
});

test('a column filter offers each value once, and the rows without one', () => {
  expect(columnFilterValues(['b ', 'Á', '', undefined, 'b', 'a 10', 'a 9'])).toEqual([
    '(Blank)',
    'Á',
    'a 9',
    'a 10',
    'b',
  ]);
  expect(matchesColumnFilter(' b', ['b'])).toBe(true);
  // A missing value is matched by its label, so blank rows can be chosen like any others.
  expect(matchesColumnFilter(null, ['(Blank)'])).toBe(true);
  expect(matchesColumnFilter(null, ['b'])).toBe(false);
  expect(matchesColumnFilter('anything', [])).toBe(true);
});

describe('a bulk change', () => {
  test('goes one by one and survives failures', async () => {
    // Each change pauses halfway, so changes running side by side would log several starts before
    // the first end.
    const log: string[] = [];
    const result = await applyToEach(['a', 'b', 'c', 'd', 'e'], async (id) => {
      log.push(`${id} starts`);
      await Promise.resolve();
      log.push(`${id} ends`);
      if (id !== 'c') throw new Error(`${id} is locked`);
    });
    expect(log).toEqual(['a', 'b', 'c', 'd', 'e'].flatMap((id) => [`${id} starts`, `${id} ends`]));
    // Four ids fail, but only the first three messages are kept, so the one for e is missing.
    expect(result).toEqual({ updated: 1, failed: 4, errors: ['a is locked', 'b is locked', 'd is locked'] });
    expect(bulkResultMessage(result)).toBe('Updated 1. Skipped 4. a is locked');
  });

  test('has a reason also for failures that give none', async () => {
    const result = await applyToEach(['a'], () => Promise.reject(new Error('')));
    expect(bulkResultMessage(result)).toBe('Updated 0. Skipped 1. Could not update');
    // A change that returns nothing counts as a success, and without failures the message has no
    // second part.
    expect(bulkResultMessage(await applyToEach(['a', 'b', 'c'], () => {}))).toBe('Updated 3.');
  });
});
