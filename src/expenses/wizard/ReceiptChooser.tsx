import type { ReactNode } from 'react';
import { fileKey } from '../../files/chosen-files';
import { DropZone } from '../../files/DropZone';
import { FileButton } from '../../files/FileButton';
import { FileRow, FileRows } from '../../files/FileRow';
import { IconButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { XIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { Spinner } from '../../kit/states';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import { pluralize } from '../../lib/formats/plural';
import type { ReceiptUploads } from './use-receipt-uploads';

/** The drop zone and the chosen files. `children` are further ways to choose. */
export function ReceiptChooser({ uploads, children }: { uploads: ReceiptUploads; children?: ReactNode }) {
  const { files, opening, addReceiptFiles } = uploads;
  const isLocked = uploads.busy || opening;
  const chooseLabel = files.length > 0 ? 'Add more files' : 'Select files';
  return (
    <section className="grid grid-cols-1 gap-2">
      <div className="flex justify-between text-xs">
        <h3 className="font-medium">Receipts</h3>
        {files.length > 0 && <span className="figures text-ink-2">{pluralize(files.length, 'file')}</span>}
      </div>
      <div className={isLocked ? 'opacity-60' : undefined}>
        <DropZone
          compact={files.length > 0}
          title="Drag and drop receipts here"
          hint={
            <>
              Any file type or ZIP · add more anytime
              <br />
              PDF: up to 200 pages, one or more receipts per file
            </>
          }
          disabled={isLocked}
          onDrop={(dropped) =>
            dropped.files.length > 0
              ? addReceiptFiles([...dropped.files])
              : uploads.setError('Choose a file or a ZIP of files.')
          }
        >
          <FileButton multiple label="Receipt files" disabled={isLocked} onFiles={addReceiptFiles}>
            {opening ? 'Opening ZIP…' : chooseLabel}
          </FileButton>
          {children}
        </DropZone>
      </div>
      {files.length > 0 && (
        <FileRows label="Chosen receipts">
          {files.map((file) => (
            <FileRow key={fileKey(file)} name={file.name} size={fileSizeLabel(file.size)}>
              {uploads.isAttached(file) ? (
                <StatusPill tone="success">Uploaded</StatusPill>
              ) : (
                <IconButton
                  name={`Remove ${file.name}`}
                  className="size-6"
                  disabled={isLocked}
                  onClick={() => uploads.remove(file)}
                >
                  <XIcon size={14} />
                </IconButton>
              )}
            </FileRow>
          ))}
        </FileRows>
      )}
    </section>
  );
}

/**
 * The progress or the error. It stands above a dialog's buttons, where a long list of files can't hide it. The line of
 * the progress is there from the start, or screen readers would not read out its first text. While it is empty, its
 * margin takes back the gap that the buttons' row gives it.
 */
export function UploadStatus({ uploads, fallback }: { uploads: ReceiptUploads; fallback: string }) {
  const { busy, opening, error } = uploads;
  const text = uploads.progress ?? (busy ? fallback : null);
  return (
    <>
      {error && (
        <div className="mb-1 w-full">
          <FormError>{error}</FormError>
        </div>
      )}
      <p role="status" className="flex items-center gap-2 not-empty:mb-1 not-empty:w-full text-ink-2 empty:-mr-2">
        {(busy || opening) && <Spinner size={14} />}
        {text && <span className="min-w-0 truncate">{text}</span>}
      </p>
    </>
  );
}
