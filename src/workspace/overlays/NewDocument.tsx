import { NewDocumentAssistant } from '../../documents/new/NewDocumentAssistant';
import type { StoredFile } from '../../files/file-api';
import { liveId } from '../../state/ids';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { go } from '../place/go';
import { openCompany } from '../place/steps';
import type { Workspace } from '../state';
import { useHandle, useWorkspace } from '../workspace';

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
        onClose={() => w.setState({ newDocument: null })}
        onDone={(files) => finish(w, files)}
        onRefresh={() => reload(w, 'directory')}
      />
    )
  );
}

function finish(w: Workspace, files: StoredFile[]) {
  const { subject_type, subject_id } = files[0] ?? {};
  w.setState({ newDocument: null });
  reload(w, 'directory', 'works');
  if (subject_type === 'company' && subject_id) go(w, openCompany(liveId(subject_id)));
  const what = files.length > 1 ? `${files.length} documents` : 'Document';
  showNotice(w, `${what} ${subject_type === 'work' ? 'added to the project' : 'created'}`, 'success');
}
