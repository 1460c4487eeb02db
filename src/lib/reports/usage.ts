import { API_BASE_URL, isApiConfigured, isMobileBuild } from '../build-settings';
import { nativeAppPlatform } from '../device/platform';
import { keptId } from '../device/stored';
import { BACK_ON_FIRST_PAGE } from '../leaving';
import { clientHeaders } from '../requests/headers';

type UsageTokenGetter = () => Promise<string>;
let getUsageToken: UsageTokenGetter | null = null;

/** The session sets this getter so that usage events are attributed to the signed-in user. */
export function setUsageTokenGetter(getter: UsageTokenGetter | null) {
  getUsageToken = getter;
}

const randomId = () =>
  globalThis.crypto?.randomUUID?.() ?? `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 12)}`;
/** The visitor id stays the same across sign-in and sign-out. */
const visitorId = keptId('plovrin.visitor', /^[A-Za-z0-9-]{8,64}$/, randomId);

/** Sends a usage event to the API. It never rejects, so callers need not await it. */
export async function trackUsage(name: string, page?: string): Promise<void> {
  if (!isApiConfigured) return;
  const token = await getUsageToken?.().catch(() => undefined);
  await fetch(`${API_BASE_URL}/events`, {
    method: 'POST',
    keepalive: true,
    headers: {
      'Content-Type': 'application/json',
      ...clientHeaders(),
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: JSON.stringify({ name, visitor_id: visitorId(), page: page || undefined }),
  }).catch(() => {});
}

/**
 * Tracks when the phone app opens, goes to the background and returns, and answers Android's Back. Resolves to a function
 * that stops both.
 */
export async function watchAppLifecycle(): Promise<() => void> {
  if (!isMobileBuild || !nativeAppPlatform()) return () => {};
  void trackUsage('app_open');
  const { App } = await import('@capacitor/app');
  const listeners = await Promise.all([
    App.addListener('appStateChange', ({ isActive }) => {
      void trackUsage(isActive ? 'app_foreground' : 'app_background');
    }),
    // With a listener, the shell itself no longer goes back on any page.
    App.addListener('backButton', ({ canGoBack }) => {
      if (canGoBack) return window.history.back();
      const isFree = window.dispatchEvent(new Event(BACK_ON_FIRST_PAGE, { cancelable: true }));
      if (isFree) void App.minimizeApp();
    }),
  ]);
  return () => {
    for (const listener of listeners) void listener.remove();
  };
}
