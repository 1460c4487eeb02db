/*
 * Checks the three link helpers as pure functions of a user agent or URL, against fixed hosts and
 * ids in place of the real build settings.
 */
import { expect, it, vi } from 'vitest';
import { appPathFromLink, detectStorePlatform, openInAppLink } from './app-links';

// The space in the download address shows that it is encoded inside the Android link: it must come
// out as `%20`.
vi.mock('../../lib/build-settings', () => ({
  SITE_HOST: 'plovrin.test',
  SITE_WWW_HOST: 'www.plovrin.test',
  ANDROID_APP_ID: 'test.plovrin',
  ANDROID_APK_URL: 'https://plovrin.test/a b.apk',
  IOS_APP_URL: '',
}));

/**
 * An iPad and a desktop Mac share this text, so 5 or 0 touch points alone decide between "ios" and
 * undefined.
 */
const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) Version/18.0 Safari/605.1.15';
it.each([
  ['Mozilla/5.0 (Linux; Android 15; Pixel 9)', 5, 'android'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)', 5, 'ios'],
  ['Mozilla/5.0 (iPad; CPU OS 12_0 like Mac OS X)', 5, 'ios'],
  [MAC, 5, 'ios'],
  [MAC, 0, undefined],
  ['Mozilla/5.0 (Windows NT 10.0; Win64; x64)', 10, undefined],
])('%s with %i touch points: %s', (userAgent, touchPoints, platform) => {
  expect(detectStorePlatform(userAgent, touchPoints)).toBe(platform);
});

// Only the path counts, and `/app` must end there or go on with a slash: `/apple/` and a
// `next=/app` in the query both fail.
it.each([
  ['/app', '/app'],
  ['/app/work?work=7&org=2#notes', '/app/work?work=7&org=2#notes'],
  ['/', undefined],
  ['/apple/', undefined],
  ['/login/?next=/app', undefined],
  ['//app/work', undefined],
])('%s opens in the app at %s', (path, inApp) => {
  expect(appPathFromLink(new URL(`https://plovrin.test${path}`))).toBe(inApp);
});

const ANDROID_TAIL =
  '#Intent;scheme=https;package=test.plovrin;S.browser_fallback_url=https%3A%2F%2Fplovrin.test%2Fa%20b.apk;end';
// On iOS the two site hosts swap, and a foreign host leads to the bare one. On Android everything
// from the first `#` is dropped, so `#a#b` disappears and `#Intent` is the link's only fragment.
it.each([
  ['ios', 'https://plovrin.test/app/work?work=7#notes', 'https://www.plovrin.test/app/work?work=7#notes'],
  ['ios', 'https://www.plovrin.test/app', 'https://plovrin.test/app'],
  ['ios', 'https://preview.test/app', 'https://plovrin.test/app'],
  ['ios', 'https://plovrin.test/', undefined],
  ['android', 'https://plovrin.test/app/work?work=7#a#b', `intent://www.plovrin.test/app/work?work=7${ANDROID_TAIL}`],
  ['android', 'https://plovrin.test/login/', undefined],
] as const)('%s hands %s over as %s', (platform, page, link) => {
  expect(openInAppLink(platform, new URL(page))).toBe(link);
});
