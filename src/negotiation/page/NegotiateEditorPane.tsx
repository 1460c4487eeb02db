import type { EditorMode } from '../../files/office/docs-api';
import { EditorArea } from '../../files/office/EditorArea';
import { useOfficeEditor } from '../../files/office/use-office-editor';
import { SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import type { Saving } from '../../kit/use-saving';
import { wait } from '../../lib/wait';
import { DownloadLink } from './download-links';
import { negotiateEditorConfig, negotiateForceSave } from './review-link-api';

/** The document server stores the edits a moment after it was asked to. */
const STORING_MS = 1200;

type NegotiateEditorPaneProps = {
  token: string;
  filename: string;
  fileId: number;
  mode: EditorMode;
  versionLabel?: string;
  saving: Saving;
  onBackToCurrent: () => void;
  onTyped: () => void;
  onSaved: () => Promise<void>;
};

/** One version in the office editor. Give it a `key` that names the file and the mode. */
export function NegotiateEditorPane(props: NegotiateEditorPaneProps) {
  const { token, filename, fileId, mode, versionLabel = 'earlier version', saving } = props;
  const { onBackToCurrent, onTyped, onSaved } = props;
  const editor = useOfficeEditor(() => negotiateEditorConfig(token, mode, fileId), { mode, onTyped });

  async function saveEdits() {
    editor.clearError();
    await editor.untilSent();
    await negotiateForceSave(token);
    await wait(STORING_MS);
    await onSaved();
  }

  const error = saving.error ?? editor.error;
  function statusLine() {
    if (saving.busy) return 'Saving…';
    if (!editor.isReady) return 'Opening editor…';
    if (mode === 'view') return `Viewing ${versionLabel} — read only`;
    return 'Save drafts anytime — Submit in the sidebar when ready for the organization';
  }

  return (
    <section aria-label={filename} className="flex min-h-0 flex-1 flex-col">
      <div className="flex min-h-12 items-center gap-3 border-line border-b bg-panel px-4 py-2">
        <p role="status" className="min-w-0 flex-1 text-ink-2 text-xs">
          {statusLine()}
        </p>
        {mode === 'view' ? (
          <SecondaryButton onClick={onBackToCurrent}>Back to current</SecondaryButton>
        ) : (
          <SecondaryButton disabled={!editor.isReady} busy={saving.busy} onClick={() => saving.save(saveEdits)}>
            Save edits
          </SecondaryButton>
        )}
      </div>
      {error && (
        <div className="bg-panel p-3">
          <FormError>
            {error}
            <span className="block">
              You can still{' '}
              <DownloadLink token={token} className="font-medium underline">
                download
              </DownloadLink>{' '}
              and upload a marked-up file from the sidebar.
            </span>
          </FormError>
        </div>
      )}
      <EditorArea
        containerId={editor.containerId}
        loading={editor.isReady || error ? null : 'Opening editor…'}
        isSaving={saving.busy}
      />
    </section>
  );
}
