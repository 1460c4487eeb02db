/*
 * Checks the two halves of sorting: how `sortValue` turns one cell into a number or a lower-case
 * text, and how `sortRows` orders whole rows by those values in both directions.
 */
import { describe, expect, test } from 'vitest';
import { type CellValue, type SortState, sortRows, sortValue } from './sort';

// A text without a digit or a point stays a text even where Number would accept it: '$' would
// otherwise become 0 and 'Infinity' an infinite amount.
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
  const sorted = (cells: CellValue[], dir: SortState['dir']) =>
    sortRows(
      cells.map((cell, place) => ({ cell, place })),
      { key: 'cell', dir },
      (row) => row.cell,
    );
  // Each case gives a name, the cells, then the ascending and the descending order. In the last
  // one 'Éa', 'EA' and 'ea' compare as equal, so they keep their given order both ways instead of
  // being reversed.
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
