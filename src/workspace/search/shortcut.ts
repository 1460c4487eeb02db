import { isDialogOpen } from '../../kit/pop-ups/layers';
import { navigationShell } from '../person';
import type { State, Workspace } from '../state';

/** Names what the search finds. */
export const searchLabel = (state: State) =>
  navigationShell(state) === 'vendor' ? 'Search bills' : 'Search projects, companies, invoices and bills';

export const openSearch = (w: Workspace) => w.setState({ searchOpened: Date.now() });
export const closeSearch = (w: Workspace) => w.setState({ searchOpened: null });

/** Cmd+K or Ctrl+K opens the search, also from within a field. What it finds would open behind a dialog. */
export function watchSearchShortcut(w: Workspace): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    // Autofill in some browsers fires key events without a `key`.
    if (!(event.metaKey || event.ctrlKey) || event.key?.toLowerCase() !== 'k') return;
    event.preventDefault();
    if (!isDialogOpen()) openSearch(w);
  };
  window.addEventListener('keydown', onKeyDown);
  return () => window.removeEventListener('keydown', onKeyDown);
}
