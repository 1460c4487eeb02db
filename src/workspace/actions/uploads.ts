import type { ContinueFlowRequest } from '../../documents/new/NewDocumentAssistant';
import { reload } from '../lists/loader';
import type { Workspace } from '../state';

/** Reloads what the new-document assistant may have created: documents, and a company or project for them. */
export function reloadAfterUpload(w: Workspace) {
  w.setState(({ documentsReload }) => ({ documentsReload: documentsReload + 1 }));
  reload(w, 'directory', 'works');
}

/** The dialogs that take over from the new-document assistant. It stores a type that has no entry here itself. */
const FLOWS: Partial<Record<ContinueFlowRequest['type'], (w: Workspace, files: File[]) => void>> = {};

export const CONTINUED_TYPES = Object.keys(FLOWS);

export const continueAfterUpload = (w: Workspace, { type, files }: ContinueFlowRequest) => FLOWS[type]?.(w, files);
