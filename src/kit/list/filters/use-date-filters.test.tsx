/*
 * Runs the date filters over midnight on a fake clock, to see which ranges move with the day.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useDateFilters } from './use-date-filters';

beforeEach(() => {
  vi.useFakeTimers();
  // Ten seconds before midnight, so the 20 seconds below lead into 16 March.
  vi.setSystemTime(new Date('2026-03-15T23:59:50'));
});
afterEach(() => {
  vi.useRealTimers();
});

it('after midnight, a range that is a preset takes in the new day, and another one stays', () => {
  const { result } = renderHook(useDateFilters);
  // Ends today but starts on no preset's first day, so it must not move.
  const typed = { from: '2026-03-10', to: '2026-03-15' };
  act(() => result.current[1]({ ...result.current[0], due: typed }));
  expect(result.current[0].document).toEqual({ from: '2025-12-15', to: '2026-03-15' });
  act(() => void vi.advanceTimersByTime(20_000));
  expect(result.current[0]).toEqual({ due: typed, document: { from: '2025-12-16', to: '2026-03-16' } });
});
