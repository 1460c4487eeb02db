/*
 * Exercises plain helper functions of the admin console with input and expected output, without
 * rendering a screen. The tables feed rows to one assertion each, while the longer tests compare
 * several results at once. Only the schedule cases touch shared state, the clock, which is given
 * back after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { versionFault } from './app-versions/app-version';
import { defaultScheduleTime, isFullEmailDocument } from './campaigns/campaign';
import { cleanLines, formatChangelogDay } from './changelog/changelog-text';
import { describeDevices, isPageOfSite, UPDATE_LINK } from './push/push-notice';
import { featureNames, mailLink, truncateNote } from './signups/signup-texts';

// Without this, a date set by the schedule cases would still hold in the tests that run after
// them.
afterEach(() => vi.useRealTimers());

// The third row has the same kind of tag as the second, but behind 2000 spaces, and then it no
// longer counts as a whole e-mail.
it.each([
  ['<!DOCTYPE html><p>Hi</p>', true],
  ["<table role='presentation'>", true],
  [`${' '.repeat(2000)}<table role="presentation">`, false],
  ['<p>Hi</p>', false],
])('tells a whole e-mail from a fragment: %#', (body, isWhole) => expect(isFullEmailDocument(body)).toBe(isWhole));

// The proposal is the next full hour: 14:00:30 gives 15:00, and 23:20 rolls over into midnight of
// the following day.
it.each([
  ['2026-03-05T14:00:30', '2026-03-05T15:00'],
  ['2026-03-05T23:20:00', '2026-03-06T00:00'],
])('at %s a schedule starts at %s', (now, time) => {
  vi.setSystemTime(new Date(now));
  expect(defaultScheduleTime()).toBe(time);
});

it('takes only pages of the site as the link of a notice', () => {
  const links = ['/app/money', UPDATE_LINK, 'app', '//evil.example', '/\\evil.example', '/\t/evil.example', '/\\'];
  expect(links.filter(isPageOfSite)).toEqual(['/app/money', UPDATE_LINK]);
});

it.each([
  [{ ios: 0 }, 'no devices'],
  [{ browser: 1, android: 1 }, '1 Android device and 1 browser'],
  [{ ios: 2, android: 1, browser: 4 }, '2 iOS devices, 1 Android device and 4 browsers'],
])('describes %j', (devices, text) => expect(describeDevices(devices)).toBe(text));

// A null fault stays null through the && and so demands exactly null; a text only has to occur
// somewhere in the message.
it.each([
  ['ios', '1.4.2', null, null],
  ['ios', '1.4.2.1', null, 'as numbers'],
  ['ios', '123456', null, 'as numbers'],
  ['android', '1', null, 'its APK'],
  ['android', '1', 'http://x.co/a.apk', 'must start with'],
  ['android', '1', 'https://x.co/a.apk', null],
] as const)('checks %s %s with the link %s', (platform, version, download_url, fault) =>
  expect(versionFault({ platform, version, download_url, notes: '' })).toEqual(fault && expect.stringContaining(fault)),
);

it("shows a visitor's texts short and harmless", () => {
  // 80 characters pass whole, while 81 become 79 plus the ellipsis, which is 80 again.
  expect(['a'.repeat(80), 'a'.repeat(81), '  '].map((notes) => truncateNote(notes))).toEqual([
    'a'.repeat(80),
    `${'a'.repeat(79)}…`,
    '—',
  ]);
  // The name "constructor" exists on every plain object, so a careless lookup would return a
  // function instead of the name itself.
  expect(featureNames(['follow_ups', 'constructor'])).toBe('Follow-ups, constructor');
  expect(mailLink('a@x.co?bcc=b@y.co')).toBe('mailto:a@x.co%3Fbcc%3Db%40y.co');
});

it('cleans the lines of the changelog and writes its days', () => {
  // Only one bullet is taken from a line, so "-- Third" keeps its second dash, and a line with
  // nothing but a bullet disappears.
  expect(cleanLines('  - First\n\n• Second  \n*\n-- Third')).toEqual(['First', 'Second', '- Third']);
  expect(formatChangelogDay('2026-01-01')).toBe('Jan 1, 2026');
});
