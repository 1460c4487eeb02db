import { afterAll, describe, expect, it, vi } from 'vitest';

const ownZone = process.env.TZ;

class AmericanFormat extends Intl.DateTimeFormat {
  constructor(_locale: undefined, options: Intl.DateTimeFormatOptions) {
    super('en-US', options);
  }
}

/** Loads the date formats as a device with a US locale in the given time zone would. */
function inZone(zone: string) {
  process.env.TZ = zone;
  vi.stubGlobal('Intl', { DateTimeFormat: AmericanFormat });
  vi.resetModules();
  return import('./dates');
}

afterAll(() => {
  vi.unstubAllGlobals();
  if (ownZone === undefined) delete process.env.TZ;
  else process.env.TZ = ownZone;
});

const plain = (text: string) => text.replaceAll('\u202f', ' ');

describe.each([
  // Columns: the zone, midnight UTC of March 7, the local day of 02:00 UTC, and 15:04 UTC with the zone's name.
  ['Pacific/Pago_Pago', 'Mar 6, 2026, 1:00 PM', '2026-03-06', 'Mar 7, 2026, 4:04 AM GMT-11'],
  ['America/New_York', 'Mar 6, 2026, 7:00 PM', '2026-03-06', 'Mar 7, 2026, 10:04 AM EST'],
  ['UTC', 'Mar 7, 2026, 12:00 AM', '2026-03-07', 'Mar 7, 2026, 3:04 PM UTC'],
  ['Pacific/Kiritimati', 'Mar 7, 2026, 2:00 PM', '2026-03-07', 'Mar 8, 2026, 5:04 AM GMT+14'],
])('in %s', (zone, midnight, dayOfMoment, withZone) => {
  it('keeps the day of a date and moves moments', async () => {
    const { formatDate, formatShortDate, formatDateTime, formatDateTimeWithZone, localDay } = await inZone(zone);
    for (const text of ['2026-03-07', ' 2026-03-07 ']) {
      expect(formatDate(text)).toBe('Mar 7, 2026');
      expect(formatShortDate(text)).toBe('03/07/26');
      expect(localDay(text)).toBe('2026-03-07');
      expect(plain(formatDateTime(text))).toBe(midnight);
    }
    expect(localDay('2026-03-07T02:00:00Z')).toBe(dayOfMoment);
    expect(plain(formatDateTimeWithZone('2026-03-07T15:04:00Z'))).toBe(withZone);
    expect(formatDate('2026-03-07T23:30:00')).toBe('Mar 7, 2026');
  });
});

it('keeps a day whose midnight the clocks skip', async () => {
  const { formatDate, formatShortDate } = await inZone('Africa/Cairo');
  expect(new Date('2026-04-24T00:00:00').getHours()).toBe(1);
  expect(formatDate('2026-04-24')).toBe('Apr 24, 2026');
  expect(formatShortDate('2026-04-24')).toBe('04/24/26');
});

it('goes by the clock of the device, also after a flight', async () => {
  const { formatDate, formatDateTimeWithZone } = await inZone('America/New_York');
  process.env.TZ = 'Asia/Tokyo';
  expect(formatDate('2026-01-08')).toBe('Jan 8, 2026');
  expect(plain(formatDateTimeWithZone('2026-01-08T01:00:00Z'))).toBe('Jan 8, 2026, 10:00 AM GMT+9');
});

it('shows nothing as a dash and other texts as they came', async () => {
  const { localDay, formatDate, formatDateTime, formatDateTimeWithZone, formatShortDate } = await inZone('UTC');
  for (const format of [formatDate, formatDateTime, formatDateTimeWithZone, formatShortDate]) {
    for (const none of [undefined, null, '', '—']) expect(format(none)).toBe('—');
    for (const text of ['n/a', '  ', ' Due 5', '2026-03-07 at noon']) expect(format(text)).toBe(text);
  }
  for (const none of [undefined, null, '', '  ', 'n/a', 'Due 5']) expect(localDay(none)).toBeUndefined();
  expect(localDay('2026-03-07 at noon')).toBe('2026-03-07');
  expect(localDay('2026-13-07')).toBe('2026-13-07');
});
