import { expect, it } from 'vitest';
import { timeAgo } from './time-ago';

const now = new Date('2026-03-17T12:00:00');

it.each([
  [undefined, 'Never'],
  ['', 'Never'],
  ['soon', 'Unknown'],
  ['2026-03-18T12:00:00', 'Just now'],
  ['2026-03-17T11:59:01', 'Just now'],
  ['2026-03-17T11:59:00', '1m ago'],
  ['2026-03-17T11:00:00', '1h ago'],
  ['2026-03-16T12:01:00', '23h ago'],
  ['2026-03-15T13:00:00', 'Yesterday'],
  ['2026-03-15T12:00:00', '2d ago'],
  ['2026-03-10T13:00:00', '6d ago'],
  ['2026-03-10T12:00:00', 'Mar 10'],
  ['2025-12-30T12:00:00', 'Dec 30, 2025'],
])('%s reads %s', (time, text) => {
  expect(timeAgo(time, now)).toBe(text);
});
