/*
 * Runs `versionFault` over accepted and refused versions and links.
 */
import { expect, it } from 'vitest';
import { versionFault } from './app-version';

// The last value is a part of the expected message. A null passes through `&&` and so expects no
// fault.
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
