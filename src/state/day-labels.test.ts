/*
 * Checks that labels keep a calendar date on its day, whatever the device's time zone.
 */
import { afterAll, expect, it } from 'vitest';
import { monthDayLabel, weekdayDateLabel } from './day-labels';

const ownZone = process.env.TZ;
afterAll(() => {
  // Assigning undefined would store the text "undefined" as the zone.
  if (ownZone === undefined) delete process.env.TZ;
  else process.env.TZ = ownZone;
});

it.each(['Pacific/Pago_Pago', 'UTC', 'Pacific/Kiritimati'])('a calendar date stays on its day in %s', (zone) => {
  process.env.TZ = zone;
  expect(weekdayDateLabel('2026-10-01')).toBe('Thu, Oct 1');
  expect(monthDayLabel('2026-10-01')).toBe('Oct 1');
  for (const text of ['Oct 1', '', '—', '2026-99-01']) expect(weekdayDateLabel(text)).toBe(text);
});

it('a moment falls on the day of this device', () => {
  process.env.TZ = 'America/New_York';
  // 02:00 UTC is 22:00 on the previous day in New York.
  expect(monthDayLabel('2026-10-01T02:00:00Z')).toBe('Sep 30');
});
