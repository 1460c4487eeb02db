import { expect, it } from 'vitest';
import { timeAgo } from './time-ago';

const now = new Date('2026-03-17T12:00:00Z');

it.each([
  [undefined, 'Never'],
  ['', 'Never'],
  ['soon', 'Unknown'],
  ['2026-03-18T12:00:00Z', 'Just now'],
  ['2026-03-17T11:59:01Z', 'Just now'],
  ['2026-03-17T11:59:00Z', '1m ago'],
  ['2026-03-17T11:00:00Z', '1h ago'],
  ['2026-03-16T12:01:00Z', '23h ago'],
  ['2026-03-15T13:00:00Z', 'Yesterday'],
  ['2026-03-15T12:00:00Z', '2d ago'],
  ['2026-03-10T13:00:00Z', '6d ago'],
  ['2026-03-10T12:00:00Z', 'Mar 10'],
  ['2025-12-30T12:00:00Z', 'Dec 30, 2025'],
])('%s reads %s', (time, text) => {
  expect(timeAgo(time, now)).toBe(text);
});
