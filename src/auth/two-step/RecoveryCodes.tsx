import { useEffect, useRef, useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Checkbox, FormError } from '../../kit/fields/Field';
import { CopyIcon, DownloadIcon } from '../../kit/icons';
import { useSaving } from '../../kit/use-saving';
import { askToLeave, useUnsaved } from '../../kit/use-unsaved';
import { copyText } from '../../lib/device/copy-text';
import { type SavedTo, saveBlobToDevice } from '../../lib/device/save-file';

const FILE_NAME = 'plovrin-recovery-codes.txt';

type RecoveryCodesProps = { codes: string[]; onDone: () => void; doneLabel?: string };

/** Shows the recovery codes, which can be seen only once. The user must confirm having saved them to continue. */
export function RecoveryCodes({ codes, onDone, doneLabel = 'Continue' }: RecoveryCodesProps) {
  const [copied, setCopied] = useState(false);
  const [place, setPlace] = useState<SavedTo>();
  const { error, save } = useSaving();
  const [saved, setSaved] = useState(false);
  useUnsaved(!saved, () => askToLeave('Your recovery codes are shown only now.'));
  const region = useRef<HTMLElement>(null);
  // This screen takes the focus, because it replaces the form that had it.
  useEffect(() => region.current?.focus(), []);

  async function copy() {
    if (await copyText(codes.join('\n'))) setCopied(true);
  }

  async function download() {
    const file = new Blob([`Plovrin recovery codes\n\n${codes.join('\n')}\n`], { type: 'text/plain' });
    setPlace(undefined);
    setPlace(await saveBlobToDevice(file, FILE_NAME));
  }

  return (
    <section ref={region} tabIndex={-1} aria-label="Recovery codes" className="space-y-4 outline-none">
      <h2 className="pt-2 font-semibold text-base">Recovery codes</h2>
      <p className="-mt-2.5 text-ink-2 text-sm">
        Keep these somewhere safe. If you lose your phone, each code signs you in once. They are shown only now.
      </p>
      <ul
        // A browser that translates the page could change letters.
        translate="no"
        className="grid grid-cols-2 gap-x-4 gap-y-2 rounded-lg border border-line bg-panel px-4 py-3 font-mono text-base"
      >
        {codes.map((code) => (
          <li key={code}>{code}</li>
        ))}
      </ul>
      <div className="flex gap-2">
        <SecondaryButton aria-live="polite" onClick={copy}>
          <CopyIcon size={14} />
          {copied ? 'Copied' : 'Copy'}
        </SecondaryButton>
        <SecondaryButton onClick={() => save(download)}>
          <DownloadIcon size={14} />
          Download
        </SecondaryButton>
      </div>
      {place && (
        <p role="alert" className="text-ink-2 text-sm">
          Saved {FILE_NAME} to {place}
        </p>
      )}
      <FormError>{error}</FormError>
      <Checkbox label="I've saved my recovery codes" checked={saved} onChange={setSaved} />
      <PrimaryButton size="lg" className="w-full" disabled={!saved} onClick={onDone}>
        {doneLabel}
      </PrimaryButton>
    </section>
  );
}
