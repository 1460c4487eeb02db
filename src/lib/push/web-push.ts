/** The prefix of the storage keys in which the realtime library keeps this browser's push registration. */
const DEVICE_KEYS = 'ably.push.';

/** Unsubscribes this browser from push notifications, so that its next user doesn't get the previous user's. */
export async function stopWebPush(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration();
  const subscription = await registration?.pushManager?.getSubscription();
  await subscription?.unsubscribe();
  // The keys are removed even without a subscription, or the library would still consider itself registered.
  for (const key of Object.keys(localStorage)) if (key.startsWith(DEVICE_KEYS)) localStorage.removeItem(key);
}
