import { useState } from 'react';
import { useAuth } from '../auth/AuthProvider';
import { openStoredFile } from '../files/file-api';
import { describeSensitiveError, maySeeSensitive, signedCopyFilename } from '../files/sensitive';
import { SecondaryButton } from '../kit/Button';
import { FormError } from '../kit/fields/Field';
import { DownloadIcon } from '../kit/icons';
import { Note } from '../kit/Note';
import { Dialog } from '../kit/pop-ups/Dialog';
import { useIsMounted, useSaving } from '../kit/use-saving';
import { saveBlobToDevice } from '../lib/device/save-file';
import { signedCopy } from './signature-api';

type Choice = 'before' | 'after' | 'revealed';
type DownloadVersionDialogProps = { fileId: number; filename: string; sensitive?: boolean; onClose: () => void };

/** Offers a signed file for download, as it was sent or with its signatures. */
export function DownloadVersionDialog({ fileId, filename, sensitive = false, onClose }: DownloadVersionDialogProps) {
  const { me, getToken } = useAuth();
  const { busy, busyWith, error, save } = useSaving<Choice>({ describe: describeSensitiveError });
  const [savedTo, setSavedTo] = useState<string>();
  const signedName = signedCopyFilename(filename);
  const isShown = useIsMounted();

  // "Cancel" does not stop a download. When it ends, `onClose` would close the dialog that has been opened meanwhile.
  function finish() {
    if (isShown.current) onClose();
  }

  async function download(choice: Choice) {
    if (!getToken) return;
    setSavedTo(undefined);
    if (choice === 'before') {
      await openStoredFile({ id: fileId, filename, sensitive }, getToken);
      return finish();
    }
    const copy = await signedCopy(fileId, getToken, { reveal: choice === 'revealed' });
    const place = await saveBlobToDevice(copy, signedName);
    if (place) setSavedTo(place);
    else finish();
  }

  const option = (choice: Choice, title: string, line: string) => (
    <button
      type="button"
      data-choice={choice}
      disabled={busy}
      onClick={() => save(() => download(choice), choice)}
      className="flex gap-3 rounded-lg border border-edge p-3 text-left transition-colors enabled:hover:bg-hover disabled:cursor-wait"
    >
      <DownloadIcon size={16} className="mt-0.5 shrink-0 text-ink-2" />
      <span className="min-w-0">
        <span className="block font-medium">{busyWith === choice ? 'Preparing…' : title}</span>
        <span className="text-ink-2 text-xs [overflow-wrap:anywhere]">{line}</span>
      </span>
    </button>
  );

  return (
    <Dialog
      title="Download which version?"
      detail={`${filename} has been signed.`}
      onClose={onClose}
      busy={busy}
      escapesWhileBusy
      firstFocus={(dialog) => dialog.querySelector<HTMLElement>('[data-choice=after]')}
      footer={<SecondaryButton onClick={onClose}>{savedTo ? 'Done' : 'Cancel'}</SecondaryButton>}
    >
      <div className="grid gap-2">
        {option('before', 'Before signing', `${filename}, as it was sent, with no signatures.`)}
        {option(
          'after',
          'After signing',
          sensitive
            ? `${signedName}, with taxpayer and bank numbers masked to their last four digits.`
            : `${signedName}, with everything the signers entered.`,
        )}
        {sensitive &&
          maySeeSensitive(me) &&
          option(
            'revealed',
            'After signing, numbers shown',
            `${signedName} with the full numbers. Who reveals them, and when, is recorded in the audit log.`,
          )}
        <FormError>{error}</FormError>
        {savedTo && (
          <Note tone="success" role="alert">
            Saved {signedName} to {savedTo}
          </Note>
        )}
      </div>
    </Dialog>
  );
}
