/*
 * Checks when reads passed through `together` are answered and with what outcome, on a fake clock,
 * so that the waits cost no time and come out exact to the millisecond.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { wait } from '../wait';
import { together } from './together';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['one read at once', [5], [5]],
  ['near reads with the last of them', [5, 30, 20], [30, 30, 30]],
  ['quick reads after a short wait for a slow one', [5, 20, 900], [65, 65, 900]],
])('answers %s', async (_, arrivals, expected) => {
  const start = Date.now();
  const answers = Promise.all(arrivals.map((delay) => together(wait(delay)).then(() => Date.now() - start)));
  await vi.runAllTimersAsync();
  expect(await answers).toEqual(expected);
});

it('gives each read its own outcome, and lets no later read wait for a stalled one', async () => {
  void together(new Promise(() => {}));
  const outcomes = Promise.allSettled([together(Promise.reject('refused')), together(Promise.resolve('files'))]);
  await vi.runAllTimersAsync();
  expect(await outcomes).toMatchObject([{ reason: 'refused' }, { value: 'files' }]);
  // No timer is advanced here, so the test would time out if this read waited for the stalled one
  // or for a timer.
  expect(await together(Promise.resolve('later'))).toBe('later');
});
