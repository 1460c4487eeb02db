import { isMobileBuild } from '../build-settings';
import { nativeAppPlatform } from '../device/platform';
import { readStored, writeStored } from '../device/stored';
import { apiDelete, apiPut, type TokenGetter } from '../requests/api';
import { announceBackgroundPushReady } from './background-push';
import { type NoticePlace, openNotice } from './open-notice';

const INSTALL_KEY = 'plovrin.pushInstallId';
const CHANNEL = {
  id: 'plovrin_notifications',
  name: 'Notifications',
  description: 'Approvals, invoices and other updates',
  importance: 4,
  visibility: 1,
} as const;

let getToken: TokenGetter | null = null;
let registered = false;
let listening: Promise<unknown> | undefined;
let saving: Promise<void> | undefined;

const devicePath = (installId: string) => `/realtime/push-devices/${installId}`;

function failed(line: string, failure: unknown) {
  registered = false;
  console.error(line, failure);
}

async function saveDevice(token: string) {
  const platform = nativeAppPlatform();
  // If the user has signed out in the meantime, the phone must not be registered for their notifications.
  if (!getToken || !platform) return;
  const installId = readStored(INSTALL_KEY) ?? crypto.randomUUID();
  writeStored(INSTALL_KEY, installId);
  try {
    await apiPut(devicePath(installId), { platform, token }, getToken);
  } catch (failure) {
    failed('push device registration failed:', failure);
  }
}

/** Opens the link of a tapped notification, but only if it is a path within the app. */
function openInApp({ url, ...more }: NoticePlace) {
  if (typeof url !== 'string' || !/^\/(?![/\\])/.test(url)) return;
  if (new URL(url, window.location.href).host === window.location.host) openNotice({ url, ...more });
}

async function listen() {
  const { PushNotifications } = await import('@capacitor/push-notifications');
  await Promise.all([
    PushNotifications.addListener('registration', ({ value }) => {
      saving = saveDevice(value);
    }),
    PushNotifications.addListener('registrationError', ({ error }) => failed('push token registration failed:', error)),
    PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
      openInApp(notification.data ?? {}),
    ),
  ]);
}

/**
 * Asks for permission and registers this phone for push notifications. A repeated call updates the token getter and
 * retries a setup that failed.
 */
export async function enableNativePush(getter: TokenGetter): Promise<void> {
  const platform = nativeAppPlatform();
  if (!isMobileBuild || !platform) return;
  getToken = getter;
  if (registered) return;
  try {
    listening ??= listen().catch((failure) => {
      listening = undefined;
      throw failure;
    });
    await listening;
    const { PushNotifications } = await import('@capacitor/push-notifications');
    let { receive } = await PushNotifications.checkPermissions();
    if (receive.startsWith('prompt')) ({ receive } = await PushNotifications.requestPermissions());
    // If the user signed out during the permission prompt, `registered` stays false so that the next user can register.
    if (receive !== 'granted' || !getToken) return;
    registered = true;
    if (platform === 'android') await PushNotifications.createChannel(CHANNEL);
    await PushNotifications.register();
    if (platform === 'android') announceBackgroundPushReady();
  } catch (failure) {
    failed('push setup failed:', failure);
  }
}

/** Unregisters this phone from push notifications. Call before signing out. The installation id is kept. */
export async function disableNativePush(getter: TokenGetter): Promise<void> {
  if (!isMobileBuild) return;
  getToken = null;
  registered = false;
  // A registration still in flight must finish first, or it could arrive after the removal and undo it.
  await saving;
  const installId = readStored(INSTALL_KEY);
  if (installId) await apiDelete(devicePath(installId), getter);
}
