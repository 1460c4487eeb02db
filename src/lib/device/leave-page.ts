import { isAnythingAtStake } from '../leaving';
import { demandSafeLink } from '../untrusted/safe-link';

/**
 * Loads an address from the server as a new page. The promise resolves only when the person is back at this page, so a
 * button that awaits it stays busy while the page leaves and works again afterwards. Back restores the page from the
 * browser's cache. In the phone app it never left: the phone opens an outside address in its own browser.
 */
export async function leavePage(address: string): Promise<void> {
  const { protocol, host, href } = new URL(address, window.location.href);
  // The pages of the phone app have a scheme of their own.
  const isOwnPage = protocol === window.location.protocol && host === window.location.host;
  // An empty address would load this very page anew, so it is refused as well.
  if (!address) demandSafeLink(address);
  if (!isOwnPage) demandSafeLink(href);
  window.location.assign(href);
  await new Promise<void>((isBack) => {
    const watch = new AbortController();
    const look = () => {
      if (document.hidden) return;
      watch.abort();
      isBack();
    };
    for (const event of ['pageshow', 'visibilitychange'])
      window.addEventListener(event, look, { signal: watch.signal });
    // The browser asks about what is half typed, which stops the clock, and nothing tells that the person stays.
    if (isAnythingAtStake()) setTimeout(look, 1000);
  });
}
