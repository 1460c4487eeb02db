import { NewDocumentAssistant } from '../../documents/new/NewDocumentAssistant';
import type { StoredFile } from '../../files/file-api';
import { reload } from '../lists/loader';
import { go } from '../place/go';
import { openSettingsSection } from '../place/steps';
import type { Workspace } from '../state';
import { useHandle, useWorkspace } from '../workspace';

const close = (w: Workspace) => w.setState({ newDocument: null });
const refresh = (w: Workspace) => reload(w, 'directory', 'works');

/** Mounts the new-document dialog, and navigates to the document once it is stored. */
export function NewDocument() {
  const w = useHandle();
  const dropped = useWorkspace((state) => state.newDocument);
  const templates = useWorkspace(({ lists }) => lists.templates.value);
  return (
    dropped && (
      <NewDocumentAssistant
        templates={templates}
        dropped={dropped}
        onClose={() => close(w)}
        onDone={(file) => openStored(w, file)}
        onRefresh={() => refresh(w)}
        onOpenIntegrations={() => {
          close(w);
          go(w, openSettingsSection('Integrations'));
        }}
      />
    )
  );
}

function openStored(w: Workspace, file: StoredFile) {
  close(w);
  refresh(w);
  go(w, { nav: 'documents', openDocId: file.id });
}
