import { expect, it } from 'vitest';
import { daysBetween, dueInLabel, dueTone, isoDay } from './due';

it.each([
  ['2026-03-07', '2026-03-07'],
  ['2026-03-07T23:30:00-05:00', '2026-03-07'],
  ['03/07/2026', undefined],
  ['—', undefined],
  ['', undefined],
  [null, undefined],
])('the day of %j is %s', (text, day) => expect(isoDay(text)).toBe(day));

it.each([
  ['2026-03-01', '2026-03-01', 0],
  ['2026-03-01', '2026-03-31', 30], // The clocks change in between.
  ['2026-03-01', '2026-02-28', -1],
])('from %s to %s', (from, to, days) => expect(daysBetween(from, to)).toBe(days));

it.each([
  [-2, '2 days overdue', 'danger'],
  [-1, '1 day overdue', 'danger'],
  [0, 'Due today', 'warning'],
  [1, 'Due tomorrow', 'warning'],
  [7, 'Due in 7 days', 'warning'],
  [8, 'Due in 8 days', 'neutral'],
])('%i days ahead', (days, label, tone) => {
  expect(dueInLabel(days)).toBe(label);
  expect(dueTone(days)).toBe(tone);
});

it('sees no haste without a date', () => expect(dueTone()).toBe('neutral'));
