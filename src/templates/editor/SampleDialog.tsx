import { useState } from 'react';
import { FileButton } from '../../files/FileButton';
import { isPdfFile } from '../../files/local-file';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { TextArea } from '../../kit/fields/Field';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { useSaving } from '../../kit/use-saving';
import { ChangeLines } from './controls';

type Sample = { text?: string; file?: File };

type SampleDialogProps = {
  customPaper: boolean;
  /** Resolves to the lines that tell what the sample changed. */
  onMatch: (sample: Sample) => Promise<string[]>;
  onToast: (message: string) => void;
  onClose: () => void;
};

export function SampleDialog({ customPaper, onMatch, onToast, onClose }: SampleDialogProps) {
  const [text, setText] = useState('');
  const [result, setResult] = useState<string[] | null>(null);
  const { busy, error, save } = useSaving({ describe: () => 'The sample could not be matched.' });
  const match = (sample: Sample) =>
    save(async () => {
      setResult(null);
      setResult(await onMatch(sample));
    });
  const lines = error ? [error] : result;
  return (
    <Dialog
      title="Create from sample"
      detail={
        customPaper
          ? 'Paste text or upload a PDF. We match tax, terms, and what is shown. The layout stays until you save.'
          : 'Paste text from an invoice PDF/email, or upload a sample file. We match the closest Plovrin style, columns, terms, and tax settings.'
      }
      onClose={onClose}
      busy={busy}
      escapesWhileBusy
      firstFocus={(dialog) => dialog.querySelector('textarea')}
      footer={
        <>
          <FileButton
            label="Upload sample"
            accept=".pdf,application/pdf"
            disabled={busy}
            onFiles={([file]) => (isPdfFile(file) ? match({ file }) : onToast('Upload a PDF'))}
          />
          <PrimaryButton disabled={!text.trim() && !busy} busy={busy} onClick={() => match({ text: text.trim() })}>
            {busy ? 'Reading…' : 'Match to Plovrin'}
          </PrimaryButton>
        </>
      }
    >
      <TextArea
        label="Sample text"
        rows={6}
        placeholder="Paste invoice headers, column names, terms (e.g. Net 30), currency, tax rate…"
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <div role="status">
        {lines && (
          <div className="mt-3 flex items-end justify-between gap-3 rounded-md bg-sunken p-3">
            <ChangeLines lines={lines} />
            <SecondaryButton onClick={onClose}>Done</SecondaryButton>
          </div>
        )}
      </div>
    </Dialog>
  );
}
