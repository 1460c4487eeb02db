/*
 * Checks the date ranges with fixed days: what each preset gives, which preset a range is
 * recognised as, and which dates and records fall within a range.
 */
import { describe, expect, test } from 'vitest';
import {
  type DatePreset,
  type DateRange,
  defaultDateFilters,
  inDateRange,
  matchesDateFilters,
  presetForRange,
  presetRange,
} from './date-range';

/** A time late in the evening, when the UTC date differs from the local one in time zones west of UTC. */
const at = (day: string) => new Date(`${day}T23:30:00`);

describe('presets', () => {
  // Both ends count, so the last 30 days up to 15 March 2026 start on 14 February: 15 days in each
  // month. The rows for 31 May show a missing day rolling over: 31 February becomes 3 March, or 2
  // March in the leap year 2028.
  test.each<[DatePreset, today: string, from: string, to: string]>([
    ['this_month', '2026-03-15', '2026-03-01', '2026-03-15'],
    ['last_month', '2026-03-15', '2026-02-01', '2026-02-28'],
    ['last_month', '2028-03-31', '2028-02-01', '2028-02-29'],
    ['last_month', '2026-01-31', '2025-12-01', '2025-12-31'],
    ['last_30_days', '2026-03-15', '2026-02-14', '2026-03-15'],
    ['last_30_days', '2028-03-15', '2028-02-15', '2028-03-15'],
    ['last_3_months', '2026-05-31', '2026-03-03', '2026-05-31'],
    ['last_3_months', '2028-05-31', '2028-03-02', '2028-05-31'],
    ['last_6_months', '2026-05-31', '2025-12-01', '2026-05-31'],
    ['this_year', '2026-12-31', '2026-01-01', '2026-12-31'],
  ])('%s on %s', (preset, today, from, to) => expect(presetRange(preset, at(today))).toEqual({ from, to }));

  // Different presets can give equal ranges, and the earlier one in the list wins. On 30 April the
  // last 30 days start on 1 April, just as "This month" does.
  test.each<[DatePreset, today: string, shown: DatePreset]>([
    ['last_3_months', '2026-03-15', 'last_3_months'],
    ['this_year', '2026-01-20', 'this_month'],
    ['last_30_days', '2026-04-30', 'this_month'],
  ])('%s on %s shows as %s', (preset, today, shown) => {
    expect(presetForRange(presetRange(preset, at(today)) as DateRange, at(today))).toBe(shown);
  });

  test('nothing else is one', () => {
    expect(presetRange('next_year')).toBeUndefined();
    // Every preset sets both ends, so a range with an open end can't match one on any day.
    expect(presetForRange({ from: '', to: '' })).toBeNull();
    expect(presetForRange({ from: '2026-03-01', to: '' }, at('2026-03-15'))).toBeNull();
  });
});

const march = { from: '2026-03-01', to: '2026-03-31' };

// A record without a date, or with a dash for one, drops out as soon as either end is set. With
// both ends open even the dash passes, because the date is not looked at.
test.each<[date: string | undefined, DateRange, boolean]>([
  ['2026-03-01', march, true],
  [' 2026-03-31 ', march, true],
  ['2026-02-28', march, false],
  ['2026-04-01', march, false],
  ['2026-04-01', { ...march, to: '' }, true],
  ['2026-02-01', { ...march, from: '' }, true],
  [undefined, march, false],
  ['—', { ...march, from: '' }, false],
  ['—', { from: '', to: '' }, true],
])('%s within %j: %s', (date, range, isIn) => expect(inDateRange(date, range)).toBe(isIn));

// Three months before 15 March is 15 December, which is itself still in. In the last case the
// document date fits, but the due date is two days past the end of March.
test('both dates of a record must fit', () => {
  const recent = defaultDateFilters(at('2026-03-15'));
  expect(matchesDateFilters(undefined, '2025-12-15', recent)).toBe(true);
  expect(matchesDateFilters(undefined, '2025-12-14', recent)).toBe(false);
  expect(matchesDateFilters('2026-04-02', '2026-01-01', { ...recent, due: march })).toBe(false);
});
