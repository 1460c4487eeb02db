import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { wait } from '../wait';
import { answerTogether } from './answer-together';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['one read at once', [5], [5]],
  ['near reads with the last of them', [5, 30, 20], [30, 30, 30]],
  ['quick reads after a short wait for a slow one', [5, 20, 900], [65, 65, 900]],
])('answers %s', async (_, arrivals, expected) => {
  const start = Date.now();
  const answers = Promise.all(arrivals.map((delay) => answerTogether(wait(delay)).then(() => Date.now() - start)));
  await vi.runAllTimersAsync();
  expect(await answers).toEqual(expected);
});

it('gives each read its own outcome, and lets no later read wait for a stalled one', async () => {
  void answerTogether(new Promise(() => {}));
  const outcomes = Promise.allSettled([
    answerTogether(Promise.reject('refused')),
    answerTogether(Promise.resolve('files')),
  ]);
  await vi.runAllTimersAsync();
  expect(await outcomes).toMatchObject([{ reason: 'refused' }, { value: 'files' }]);
  expect(await answerTogether(Promise.resolve('later'))).toBe('later');
});
