import { readStored, writeStored } from '../device/stored';

/** The sign-in service's id of the person who gets this browser's push notifications. */
const OWNER_KEY = 'plovrin.pushUserId';
/** The prefix of the storage keys in which the realtime library keeps this browser's push registration. */
const DEVICE_KEYS = 'ably.push.';

/**
 * Unsubscribes this browser from push notifications, unless they are this person's. A session may have ended while the
 * site was closed, and its next user must not get the previous one's notifications.
 */
export async function endPushOfOthers(userId?: string): Promise<void> {
  if (userId && readStored(OWNER_KEY) === userId) return;
  // The keys go first, because the library reads them as soon as the workspace opens.
  try {
    for (const key of Object.keys(localStorage)) if (key.startsWith(DEVICE_KEYS)) localStorage.removeItem(key);
  } catch {
    // Without storage the library keeps no registration.
  }
  const registration = await navigator.serviceWorker?.getRegistration();
  const subscription = await registration?.pushManager?.getSubscription();
  await subscription?.unsubscribe();
  writeStored(OWNER_KEY, null);
}

/** To be called before this person subscribes to push. Fails while an earlier subscription can't be ended. */
export async function startPushFor(userId: string): Promise<void> {
  await endPushOfOthers(userId);
  writeStored(OWNER_KEY, userId);
}
