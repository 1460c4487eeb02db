import { ANDROID_APK_URL, ANDROID_APP_ID, IOS_APP_URL, SITE_HOST, SITE_WWW_HOST } from '../../lib/build-settings';

type StorePlatform = 'android' | 'ios';
export const STORE_LINKS: Record<StorePlatform, string> = { android: ANDROID_APK_URL, ios: IOS_APP_URL };

export function detectStorePlatform(userAgent: string, touchPoints: number): StorePlatform | undefined {
  if (/android/i.test(userAgent)) return 'android';
  // iPads report a desktop Mac user agent, and only touch support gives them away.
  const tablet = userAgent.includes('Macintosh') && touchPoints > 1;
  return tablet || /iphone|ipad|ipod/i.test(userAgent) ? 'ios' : undefined;
}

/** The path that opens this page in the phone app. Undefined outside the workspace, which is all the app contains. */
export const appPathFromLink = ({ pathname, search, hash }: URL) =>
  /^\/app(\/|$)/.test(pathname) ? pathname + search + hash : undefined;

/** The link that opens the current page in the phone app. */
export function openInAppLink(platform: StorePlatform, page: URL): string | undefined {
  const path = appPathFromLink(page);
  if (!path) return undefined;
  if (platform === 'android') {
    const download = encodeURIComponent(ANDROID_APK_URL);
    return `intent://${SITE_WWW_HOST}${path.replace(/#.*/s, '')}#Intent;scheme=https;package=${ANDROID_APP_ID};S.browser_fallback_url=${download};end`;
  }
  // iOS opens a link in an app only when the link's host differs from the current page's.
  return `https://${page.hostname === SITE_HOST ? SITE_WWW_HOST : SITE_HOST}${path}`;
}
