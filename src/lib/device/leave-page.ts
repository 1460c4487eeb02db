import { demandSafeLink } from '../untrusted/safe-link';

/**
 * Loads an address from the server as a new page. The promise resolves only when Back restores this page from the
 * browser's cache, so a button that awaits it stays busy while the page leaves and works again afterwards.
 */
export async function leaveFor(address: string): Promise<void> {
  const { protocol, host, href } = new URL(address, window.location.href);
  // The pages of the phone app have a scheme of their own.
  const isOwnPage = address && protocol === window.location.protocol && host === window.location.host;
  if (!isOwnPage) demandSafeLink(address && href);
  window.location.assign(href);
  await new Promise((restored) => window.addEventListener('pageshow', restored, { once: true }));
}
