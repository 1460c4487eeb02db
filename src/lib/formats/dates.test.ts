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

/** What people in a zone read for three moments of March 7 in UTC. */
const ZONES = [
  {
    zone: 'Pacific/Pago_Pago',
    midnight: 'Mar 6, 2026, 1:00 PM',
    dayAtTwo: '2026-03-06',
    afternoon: 'Mar 7, 2026, 4:04 AM GMT-11',
  },
  {
    zone: 'America/New_York',
    midnight: 'Mar 6, 2026, 7:00 PM',
    dayAtTwo: '2026-03-06',
    afternoon: 'Mar 7, 2026, 10:04 AM EST',
  },
  {
    zone: 'UTC',
    midnight: 'Mar 7, 2026, 12:00 AM',
    dayAtTwo: '2026-03-07',
    afternoon: 'Mar 7, 2026, 3:04 PM UTC',
  },
  {
    zone: 'Pacific/Kiritimati',
    midnight: 'Mar 7, 2026, 2:00 PM',
    dayAtTwo: '2026-03-07',
    afternoon: 'Mar 8, 2026, 5:04 AM GMT+14',
  },
];
describe.each(ZONES)('in $zone', ({ zone, midnight, dayAtTwo, afternoon }) => {
  it('keeps the day of a date and moves moments', async () => {
    const { formatDate, formatShortDate, formatDateTime, formatDateTimeWithZone, localDay } = await inZone(zone);
    for (const text of ['2026-03-07', ' 2026-03-07 ']) {
      expect(formatDate(text)).toBe('Mar 7, 2026');
      expect(formatShortDate(text)).toBe('03/07/26');
      expect(localDay(text)).toBe('2026-03-07');
      expect(plain(formatDateTime(text))).toBe(midnight);
    }
    expect(localDay('2026-03-07T02:00:00Z')).toBe(dayAtTwo);
    expect(plain(formatDateTimeWithZone('2026-03-07T15:04:00Z'))).toBe(afternoon);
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
