import type { Dropped } from '../../lib/device/dropped-files';
import { showNotice } from '../notice';
import type { Workspace } from '../state';

export const loadAssistant = () => import('../../documents/new/NewDocumentAssistant');

/** Opens the new-document dialog, optionally with dropped files. */
export async function openNewDocument(w: Workspace, dropped: Dropped = { files: [], hasFolder: false }) {
  try {
    await loadAssistant();
    w.setState({ newDocument: dropped });
  } catch {
    showNotice(w, 'New documents could not be opened. Check your internet connection and try again.', 'error');
  }
}
