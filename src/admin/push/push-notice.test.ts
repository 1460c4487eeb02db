/*
 * Checks the link rule and the wording of device counts and results with plain values.
 */
import { expect, it } from 'vitest';
import { describeDevices, describeResult, isPageOfSite, UPDATE_LINK } from './push-notice';

it('takes only pages of the site as the link of a notice', () => {
  // The tab in the sixth link gets past a check for two leading slashes, but URL parsing drops it,
  // so only the resolved origin gives it away.
  const links = ['/app/money', UPDATE_LINK, 'app', '//evil.example', '/\\evil.example', '/\t/evil.example', '/\\'];
  expect(links.filter(isPageOfSite)).toEqual(['/app/money', UPDATE_LINK]);
});

it.each([
  [null, 'no devices'],
  [{ ios: 0 }, 'no devices'],
  [{ browser: 1, android: 1 }, '1 Android device and 1 browser'],
  [{ ios: 2, android: 1, browser: 4 }, '2 iOS devices, 1 Android device and 4 browsers'],
])('describes %j', (devices, text) => expect(describeDevices(devices)).toBe(text));

// All rows share the same counts, so the status alone picks the sentence.
it.each([
  ['sent', 'Sent to 3 browsers.'],
  ['partial', 'Sent, but 1 of the devices did not take it.'],
  ['failed', 'It could not be sent. Try again in a moment.'],
])('tells of a push that is %s', (status, text) =>
  expect(describeResult({ status, devices: { browser: 3 }, failed: 1 })).toBe(text),
);
