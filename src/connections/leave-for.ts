import { isMobileBuild } from '../lib/build-settings';
import { leavePage } from '../lib/device/leave-page';
import { demandSafeLink } from '../lib/untrusted/safe-link';

/** Shows an address in the phone's in-app browser, and resolves when the person has closed it. */
export async function openBrowserUntilClosed(address: string): Promise<void> {
  demandSafeLink(address);
  const { Browser } = await import('@capacitor/browser');
  let onClosed = () => {};
  const closed = new Promise<void>((resolve) => {
    onClosed = resolve;
  });
  const listener = await Browser.addListener('browserFinished', onClosed);
  try {
    await Browser.open({ url: address });
    await closed;
  } finally {
    void listener.remove();
  }
}

/** Leaves for an outside page whose flow comes back to the app by a new page load, also on a phone. */
export async function leaveFor(address: string): Promise<void> {
  if (!isMobileBuild) return leavePage(address);
  await openBrowserUntilClosed(address);
  window.location.reload();
  // This page runs on for a moment. Its button stays busy, and its form keeps what it needs for the way back.
  await new Promise(() => {});
}
