import { readStored, writeStored } from '../device/stored';

/** The sign-in service's id of the person who gets this browser's push notifications. */
const OWNER_KEY = 'plovrin.pushUserId';
/** The prefix of the storage keys in which the realtime library keeps this browser's push registration. */
const DEVICE_KEYS = 'ably.push.';

/** The library reads these keys as soon as the workspace opens. Without them, it registers this browser anew. */
function forgetRegistration() {
  try {
    for (const key of Object.keys(localStorage)) if (key.startsWith(DEVICE_KEYS)) localStorage.removeItem(key);
  } catch {
    // Without storage the library keeps no registration.
  }
}

async function currentSubscription() {
  const registration = await navigator.serviceWorker?.getRegistration();
  return registration?.pushManager?.getSubscription();
}

/**
 * Unsubscribes this browser from push notifications, unless they are this person's. A session may have ended while the
 * site was closed, and its next user must not get the previous one's notifications.
 */
export async function endPushOfOthers(userId?: string): Promise<void> {
  if (userId && readStored(OWNER_KEY) === userId) {
    // The browser drops its subscription when the person blocks notifications, and the library does not notice.
    if (!(await currentSubscription())) forgetRegistration();
    return;
  }
  forgetRegistration();
  const subscription = await currentSubscription();
  await subscription?.unsubscribe();
  writeStored(OWNER_KEY, null);
}

/** To be called before this person subscribes to push. Fails while an earlier subscription can't be ended. */
export async function startPushFor(userId: string): Promise<void> {
  await endPushOfOthers(userId);
  writeStored(OWNER_KEY, userId);
}
