import { ANDROID_APK_URL, ANDROID_APP_ID, IOS_APP_URL, SITE_HOST, SITE_WWW_HOST } from '../../lib/build-settings';

export type StorePlatform = 'android' | 'ios';
export const STORE_LINKS: Record<StorePlatform, string> = { android: ANDROID_APK_URL, ios: IOS_APP_URL };

export function detectStorePlatform(userAgent: string, touchPoints: number): StorePlatform | undefined {
  if (/android/i.test(userAgent)) return 'android';
  // Tablets present themselves as a desktop that can be touched.
  const tablet = userAgent.includes('Macintosh') && touchPoints > 1;
  return tablet || /iphone|ipad|ipod/i.test(userAgent) ? 'ios' : undefined;
}

/** Where the phone app opens the same page. It holds the workspace; all else stays on the web. */
export const appPathFromLink = ({ pathname, search, hash }: URL) =>
  /^\/app(\/|$)/.test(pathname) ? pathname + search + hash : undefined;

/** The address by which the phone hands the page over to the app. */
export function openInAppLink(platform: StorePlatform, page: URL): string | undefined {
  const path = appPathFromLink(page);
  if (!path) return undefined;
  if (platform === 'android') {
    const download = encodeURIComponent(ANDROID_APK_URL);
    return `intent://${SITE_WWW_HOST}${path.replace(/#.*/s, '')}#Intent;scheme=https;package=${ANDROID_APP_ID};S.browser_fallback_url=${download};end`;
  }
  // Phones hand only links to another host over to an app.
  return `https://${page.hostname === SITE_HOST ? SITE_WWW_HOST : SITE_HOST}${path}`;
}
