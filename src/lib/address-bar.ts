import { use, useSyncExternalStore } from 'react';
import { UNSAFE_LocationContext as RouterLocation } from 'react-router';
import { turnPage } from './leaving';

/** Raised on the window when the address changes without a page load, except by Back and Forward. */
export const ADDRESS_CHANGED = 'plovrin:address';

function subscribe(changed: () => void) {
  window.addEventListener('popstate', changed);
  window.addEventListener(ADDRESS_CHANGED, changed);
  return () => {
    window.removeEventListener('popstate', changed);
    window.removeEventListener(ADDRESS_CHANGED, changed);
  };
}

/** The page's URL, or null during prerendering and hydration, when the query and tokens are not known. */
export function useAddress(): URL | null {
  // Router navigation raises no event, so this hook reads the router's context to re-render on it.
  use(RouterLocation);
  const href = useSyncExternalStore(
    subscribe,
    () => window.location.href,
    () => null,
  );
  return href === null ? null : new URL(href);
}

/** Puts a blank for each encoded line break in the path: with one, the router matches no page at all. */
export const routable = (address: string) =>
  address.replace(/^[^?#]*/, (path) => path.replace(/%0[AD]|%E2%80%A[89]/gi, '%20'));

/** Makes the address with which the page was opened routable. Must run before the router reads it. */
export function mendAddress() {
  const { href } = window.location;
  if (routable(href) !== href) writeAddress(href, 'replace');
}

/** The page's place in the tab's history. The router numbers its pages there, and `writeAddress` does the same. */
export const placeInHistory = (): number | undefined => window.history.state?.idx;

/** Changes the address without loading a page. */
export function writeAddress(path: string, how: 'push' | 'replace') {
  if (how === 'push') {
    const idx = (placeInHistory() ?? 0) + 1;
    // When the page is loaded anew, the router replaces a state that has no key, and the place would be lost.
    const key = `${Math.random()}`;
    window.history.pushState({ idx, key }, '', routable(path));
  } else {
    window.history.replaceState(window.history.state, '', routable(path));
  }
  window.dispatchEvent(new Event(ADDRESS_CHANGED));
}

/** Navigates within the workspace by pushing the path and raising `popstate`, as Back and Forward do. */
export const openInWorkspace = (path: string) =>
  turnPage(() => {
    writeAddress(path, 'push');
    window.dispatchEvent(new PopStateEvent('popstate', { state: null }));
  });
