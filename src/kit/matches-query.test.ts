/*
 * Checks that a query is trimmed, ignores case and the style of apostrophes, must appear whole
 * within one field, and matches everything when blank, even without fields.
 */
import { expect, test } from 'vitest';
import { matchesQuery } from './matches-query';

test.each<[string, (string | undefined)[], boolean]>([
  ['  ', ['Acme'], true],
  ['', [], true],
  ['a', [], false],
  ['AB', [undefined, 'xaby'], true],
  [' acme co ', ['Acme Corp'], true],
  ['acme co', ['Corp Acme'], false],
  ['o’brien', ["Liam O'Brien"], true],
  ["o'brien", ['Liam O’Brien'], true],
  ["'t hart", ['Joost ‘t Hart'], true],
])('the query "%s" in %j: %s', (query, fields, expected) => {
  expect(matchesQuery(query, ...fields)).toBe(expected);
});
