import { expect, test } from 'vitest';
import { isEqual } from './is-equal';

const row = { id: 1, tags: ['old'], owner: null, place: { town: 'Ostby' } };

test.for([
  [row, structuredClone(row), true],
  [[row, 1], [structuredClone(row), 1], true],
  [new Map([['a', row]]), new Map([['a', structuredClone(row)]]), true],
  [row, { ...row, place: { town: 'Osterby' } }, false],
  [[1, 2], [1], false],
  [[], {}, false],
  [{}, null, false],
  [{ a: undefined }, {}, false],
  [{ a: undefined }, { b: undefined }, false],
  [new Map([['a', undefined]]), new Map([['b', undefined]]), false],
  [new Date(0), new Date(1), false],
])('%j and %j: %s', ([a, b, same]) => {
  expect(isEqual(a, b)).toBe(same);
  expect(isEqual(b, a)).toBe(same);
});
