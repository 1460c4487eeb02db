import { isSafeLink } from '../untrusted/safe-link';

/**
 * Loads an address from the server as a new page. The promise resolves only when Back restores this page from the
 * browser's cache, so a button that awaits it stays busy while the page leaves and works again afterwards.
 */
export async function leaveFor(address: string): Promise<void> {
  const { href } = new URL(address, window.location.href);
  if (!address || !isSafeLink(href)) throw new Error('This address can’t be opened.');
  window.location.assign(href);
  await new Promise((restored) => window.addEventListener('pageshow', restored, { once: true }));
}
