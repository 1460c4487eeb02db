import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { retryLater } from './one-at-a-time';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('tries again each minute, however long the server has been away', () => {
  const act = vi.fn(() => retry.afterFailure());
  const retry = retryLater(act);
  retry.afterFailure();
  vi.advanceTimersByTime(3_600_000);
  act.mockClear();
  vi.advanceTimersByTime(60_000);
  expect(act).toHaveBeenCalledOnce();
});
