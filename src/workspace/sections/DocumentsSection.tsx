/*
 * Connects the documents library to the workspace. The filters, the open document and the open
 * batch are read from the place, and the library's callbacks write them back with goTogether or
 * lead to other screens with go. The lists it needs come from the same store, and a change made in
 * the library reloads the lists that contain documents, so the other screens follow.
 */
import { termsOfNewClient } from '../../companies/company-rules';
import { DocumentsLibrary } from '../../documents/library/DocumentsLibrary';
import { continueAfterUpload, continuedTypes } from '../actions/uploads';
import { LISTS_WITH_DOCUMENTS, reload } from '../lists/loader';
import { go } from '../place/go';
import { goTogether } from '../place/go-together';
import { openCompany, openSettingsSection } from '../place/steps';
import { goBackFromPreview, openRecordBySubject } from '../place/way-back';
import { useHandle, useWorkspace } from '../workspace';

export function DocumentsSection() {
  const w = useHandle();
  const { signatureFilter, attachmentFilter, openDocId, openBatchKey, previewBack } = useWorkspace(
    ({ place }) => place,
  );
  // Closing a document clears previewBack in the same step, so a way back to a record does not
  // outlive the preview it belonged to; opening one leaves previewBack as it is. The reload key is
  // a sum, so a rise in either part changes it. The useWorkspace calls among the props are hooks
  // and must run on every render, so none of them may move behind a condition.
  return (
    <DocumentsLibrary
      signatureFilter={signatureFilter}
      attachmentFilter={attachmentFilter}
      openDocId={openDocId}
      openBatchKey={openBatchKey}
      onSignatureFilter={(filter) => goTogether(w, { signatureFilter: filter })}
      onAttachmentFilter={(filter) => goTogether(w, { attachmentFilter: filter })}
      onOpenDocId={(id) => goTogether(w, id === null ? { openDocId: null, previewBack: null } : { openDocId: id })}
      onOpenBatchKey={(key) => goTogether(w, { openBatchKey: key })}
      // Coming back to this screen after a while has the members read again, and the documents with them.
      reloadKey={useWorkspace(({ documentsReload, lists }) => documentsReload + lists.members.asked)}
      onCreated={() => reload(w, 'directory')}
      onChanged={() => reload(w, ...LISTS_WITH_DOCUMENTS)}
      templates={useWorkspace(({ lists }) => lists.templates.value)}
      newClientTerms={termsOfNewClient(useWorkspace(({ data }) => data.invoiceTemplate))}
      companies={useWorkspace(({ lists }) => lists.directory.value.companies)}
      previewBackLabel={previewBack?.label}
      onPreviewBack={previewBack ? () => goBackFromPreview(w) : undefined}
      onOpenCompany={(id) => go(w, openCompany(id))}
      onOpenSubject={(type, id) => openRecordBySubject(w, type, id)}
      onOpenIntegrations={() => go(w, openSettingsSection('Integrations'))}
      onContinueFlow={(flow) => continueAfterUpload(w, flow)}
      continuedTypes={useWorkspace(continuedTypes)}
    />
  );
}
