import { use, useSyncExternalStore } from 'react';
import { UNSAFE_LocationContext as RouterLocation } from 'react-router';

const CHANGED = 'plovrin:address';

function subscribe(changed: () => void) {
  window.addEventListener('popstate', changed);
  window.addEventListener(CHANGED, changed);
  return () => {
    window.removeEventListener('popstate', changed);
    window.removeEventListener(CHANGED, changed);
  };
}

/** The page's address; null in the pre-built document and while it is taken over, which know no query and no token. */
export function useAddress(): URL | null {
  // A link that the router follows raises no event: only its context draws this reader again.
  use(RouterLocation);
  const href = useSyncExternalStore(
    subscribe,
    () => window.location.href,
    () => null,
  );
  return href === null ? null : new URL(href);
}

/** Changes the address without loading a page. */
export function writeAddress(path: string, how: 'push' | 'replace') {
  if (how === 'push') window.history.pushState(null, '', path);
  // The entry's own state stays: the router finds its place in the history by it.
  else window.history.replaceState(window.history.state, '', path);
  window.dispatchEvent(new Event(CHANGED));
}

/** Opens another place of the workspace as if the person had gone there through the history. */
export function openInWorkspace(path: string) {
  writeAddress(path, 'push');
  window.dispatchEvent(new PopStateEvent('popstate', { state: null }));
}
