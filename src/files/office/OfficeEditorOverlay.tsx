import { useEffect } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { FullWindow } from '../../kit/pop-ups/FullWindow';
import { useSaving } from '../../kit/use-saving';
import { wait } from '../../lib/wait';
import { demandNewest } from '../file-api';
import { EditorArea } from './EditorArea';
import { forceSave, getEditorConfig } from './editor-api';
import { useOfficeEditor } from './use-office-editor';
import { lockOnlyOfficeViewportZoom } from './zoom-lock';

type OfficeEditorOverlayProps = {
  fileId: number;
  filename: string;
  /** The newest version that the person knows of. */
  newestId?: number;
  onClose: () => void;
  /** The overlay waits for it before it closes, and ignores its failure. */
  onSaved: () => unknown;
};

/** The office editor over the whole window. Until a save has failed, "Done" is the only way out: no edit is left unsaved. */
export function OfficeEditorOverlay({
  fileId,
  filename,
  newestId = fileId,
  onClose,
  onSaved,
}: OfficeEditorOverlayProps) {
  const { getToken } = useAuth();
  const editor = useOfficeEditor(
    getToken && (() => demandNewest(fileId, newestId, getToken).then(() => getEditorConfig(fileId, getToken))),
  );
  const saving = useSaving({ onDone: onClose, staysBusy: true });
  useEffect(lockOnlyOfficeViewportZoom, []);

  async function finish() {
    editor.clearError();
    if (editor.isReady && getToken) {
      await editor.untilSent();
      await forceSave(fileId, getToken);
      await wait(1200);
    }
    editor.destroy();
    await Promise.allSettled([onSaved()]);
    await wait(300);
  }

  function closeAnyway() {
    editor.destroy();
    // The document server may store the edits all the same once their editor is closed.
    void onSaved();
    onClose();
  }

  const error = saving.error ?? editor.error;
  function statusLine() {
    if (saving.busy) return 'Saving…';
    if (editor.isReady) return 'Edits save when you click Done';
    return error ? '' : 'Opening editor…';
  }

  return (
    <FullWindow label={filename} onClose={closeAnyway} isFirm busy={saving.busy}>
      <div className="flex items-center gap-3 border-line border-b px-4 py-2">
        <div className="min-w-0 flex-1">
          <h2 className="truncate font-semibold text-base">{filename}</h2>
          <p role="status" className="text-ink-2 text-xs">
            {statusLine()}
          </p>
        </div>
        {saving.error && <SecondaryButton onClick={closeAnyway}>Close anyway</SecondaryButton>}
        <PrimaryButton busy={saving.busy} onClick={() => saving.save(finish)}>
          {saving.busy ? 'Saving…' : 'Done'}
        </PrimaryButton>
      </div>
      {error && (
        <div className="p-3">
          <FormError>
            {error}
            {saving.error && <span className="block">The latest changes may not be stored.</span>}
          </FormError>
        </div>
      )}
      <EditorArea
        containerId={editor.containerId}
        loading={editor.isReady || error ? null : 'Opening document…'}
        isSaving={saving.busy}
      />
    </FullWindow>
  );
}
