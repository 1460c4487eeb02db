/** The keys under which the realtime library remembers this browser as a target of pushed notices. */
const DEVICE_KEYS = 'ably.push.';

/** Ends pushed notices to this browser: it may be a shared one, and they are the last person's. */
export async function stopWebPush(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration();
  const subscription = await registration?.pushManager?.getSubscription();
  await subscription?.unsubscribe();
  // Also where the browser had ended it before: the library would go on believing that it is set up.
  for (const key of Object.keys(localStorage)) if (key.startsWith(DEVICE_KEYS)) localStorage.removeItem(key);
}
