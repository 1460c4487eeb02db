import { useEffect, useRef, useState } from 'react';
import { FileButton } from '../files/FileButton';
import { FileRow, FileRows } from '../files/FileRow';
import { isPdfFile } from '../files/local-file';
import { LinkButton, SecondaryButton, SubmitButton } from '../kit/Button';
import { FormError, TextField } from '../kit/fields/Field';
import { SelectField } from '../kit/fields/SelectField';
import { Dialog } from '../kit/pop-ups/Dialog';
import { useSaving } from '../kit/use-saving';
import type { ServerTemplateOperations } from './template-operations';

type NewTemplateDialogProps = {
  onUploadPdf?: ServerTemplateOperations['onUploadPdf'];
  onCreated: (id: string) => void;
  onClose: () => void;
};

const TYPES = [{ value: 'invoice', label: 'Invoice' }];
const nameFromFile = ({ name }: File) => name.replace(/\.[^.]*$/, '').replace(/[_-]+/g, ' ');

/** Makes a template out of a PDF. Closing the dialog aborts the upload. */
export function NewTemplateDialog({ onUploadPdf, onCreated, onClose }: NewTemplateDialogProps) {
  const [name, setName] = useState('');
  const [file, setFile] = useState<File | null>(null);
  const { busy, error, setError, save } = useSaving();
  const upload = useRef<AbortController>(null);
  useEffect(() => () => upload.current?.abort(), []);

  function choose([chosen]: [File, ...File[]]) {
    const isPdf = isPdfFile(chosen);
    setFile(isPdf ? chosen : null);
    setError(isPdf ? null : 'Upload a PDF.');
    if (isPdf && !name.trim()) setName(nameFromFile(chosen));
  }

  function createTemplateFromFile() {
    if (!file || !name.trim()) return;
    void save(async () => {
      upload.current = new AbortController();
      const { signal } = upload.current;
      const created = await onUploadPdf?.(name.trim(), file, signal);
      if (!created || signal.aborted) return;
      onClose();
      onCreated(created.id);
    });
  }

  return (
    <Dialog
      title="New template"
      onClose={onClose}
      onSubmit={createTemplateFromFile}
      firstFocus={(dialog) => dialog.querySelector('input')}
      footer={
        <>
          <SecondaryButton onClick={onClose}>Cancel</SecondaryButton>
          <SubmitButton disabled={!name.trim() || !file} busy={busy}>
            {file ? 'Create from file' : 'Create'}
          </SubmitButton>
        </>
      }
    >
      <div className="grid gap-4 pb-1">
        <TextField
          label="Name"
          placeholder="Standard invoice"
          value={name}
          onChange={({ target }) => setName(target.value)}
        />
        <SelectField label="Type" value="invoice" options={TYPES} onChange={() => {}} />
        <div className="space-y-2">
          <h3 className="font-medium text-xs">Existing template</h3>
          <p className="text-ink-2">Upload a PDF. We read it once and turn it into this template’s layout.</p>
          <FileButton
            label={file ? 'Replace file' : 'Upload file'}
            accept=".pdf,application/pdf"
            disabled={busy}
            onFiles={choose}
          />
          {file && (
            <FileRows label="Chosen file">
              <FileRow name={busy ? `Reading ${file.name}…` : file.name}>
                <LinkButton disabled={busy} onClick={() => setFile(null)}>
                  Remove
                </LinkButton>
              </FileRow>
            </FileRows>
          )}
        </div>
        <FormError>{error}</FormError>
      </div>
    </Dialog>
  );
}
