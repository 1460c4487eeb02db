/*
 * Checks the strict comparison `holds` and the looser `agrees`, which also forgives rounding,
 * letter case and fields that were sent empty or are absent from the row.
 */
import { expect, it } from 'vitest';
import { agrees, holds } from './holds';

it.each([
  [{ a: 'x', b: null, c: 1 }, { a: ' x ', b: '', d: undefined }, true],
  [{ a: [{ id: 1, name: 'x' }] }, { a: [{ id: 1 }] }, true],
  [{ a: [1, 2] }, { a: [1] }, false],
  [{ a: 'x' }, { a: 'X' }, false],
  [{ a: 0 }, { a: null }, false],
  [{}, { a: false }, false],
  [{ a: null }, { a: { b: 1 } }, false],
])('%j holds %j: %s', (stored, sent, expected) => expect(holds(stored, sent)).toBe(expected));

// 12.345 is 0.005 away from 12.35, just within the tolerance, while 12.36 is 0.01 away. A field
// that the row lacks passes, but a null one fails against a text.
it.each([
  [{ amount: 12.35 }, { amount: 12.345 }, true],
  [{ amount: 12.35 }, { amount: 12.36 }, false],
  [{ to: ['Ida@x.co'] }, { to: ['ida@X.co'] }, true],
  [{ to: ['ida@x.co', 'bo@x.co'] }, { to: ['ida@x.co'] }, false],
  [{ terms: 'net_30' }, { terms: '', notes: 'Left out of the list' }, true],
  [{ confirmed: true }, { confirmed: false }, false],
  [{ website: null }, { website: 'x.co' }, false],
])('%j agrees with %j: %s', (row, sent, expected) => expect(agrees(row, sent)).toBe(expected));
