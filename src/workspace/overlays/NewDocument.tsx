import { termsOfNewClient } from '../../companies/company-rules';
import { NewDocumentAssistant } from '../../documents/new/NewDocumentAssistant';
import type { StoredFile } from '../../files/file-api';
import { continueAfterUpload, continuedTypes, reloadAfterUpload } from '../actions/uploads';
import { go } from '../place/go';
import { openDocument, openSettingsSection } from '../place/steps';
import type { Workspace } from '../state';
import { useHandle, useWorkspace } from '../workspace';

const close = (w: Workspace) => w.setState({ newDocument: null });

/** Mounts the new-document dialog, and navigates to the document once it is stored. */
export function NewDocument() {
  const w = useHandle();
  const dropped = useWorkspace((state) => state.newDocument);
  const templates = useWorkspace(({ lists }) => lists.templates.value);
  const invoiceTemplate = useWorkspace(({ data }) => data.invoiceTemplate);
  const continued = useWorkspace(continuedTypes);
  return (
    dropped && (
      <NewDocumentAssistant
        templates={templates}
        dropped={dropped}
        newClientTerms={termsOfNewClient(invoiceTemplate)}
        onClose={() => close(w)}
        onDone={(file) => openStored(w, file)}
        onRefresh={() => reloadAfterUpload(w)}
        continuedTypes={continued}
        onContinueFlow={(flow) => {
          close(w);
          continueAfterUpload(w, flow);
        }}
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
  reloadAfterUpload(w);
  go(w, openDocument(file.id));
}
