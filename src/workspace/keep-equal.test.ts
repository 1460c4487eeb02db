import { expect, test } from 'vitest';
import { keepEqual } from './keep-equal';

const row = (id: number, name = 'Oak') => ({ id, name, tags: ['old'], owner: null as string | null });

test('an answer that says the same changes nothing', () => {
  for (const [before, now] of [
    [
      [row(1), row(2)],
      [row(1), row(2)],
    ],
    [
      { rows: [row(1)], unread: 2 },
      { rows: [row(1)], unread: 2 },
    ],
    [new Map([['a', row(1)]]), new Map([['a', row(1)]])],
    [[], []],
  ]) {
    expect(keepEqual<unknown>(before, now)).toBe(before);
  }
});

test('only what differs is new, wherever it now stands', () => {
  const before = [row(1), row(2), row(3)];
  const now = [row(4), row(3), row(2, 'Elm'), row(1)];
  const kept = keepEqual(before, now);
  expect(kept).toEqual(now);
  expect(kept.map((one) => before.includes(one))).toEqual([false, true, false, true]);
  expect(kept[2]?.tags).toBe(before[1]?.tags);
});

test('what has gone, come or become something else is not mistaken for the same', () => {
  for (const [before, now] of [
    [[1, 2], [1]],
    [[], null],
    [{ a: 1, b: undefined }, { a: 1 }],
    [{ a: undefined }, { b: undefined }],
    [{ a: 1 }, [1]],
    [new Map([['a', undefined]]), new Map([['b', undefined]])],
    [new Date(0), new Date(1)],
  ]) {
    expect(keepEqual<unknown>(before, now)).toStrictEqual(now);
  }
});
