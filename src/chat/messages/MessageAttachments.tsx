import type { MouseEvent } from 'react';
import { Picture } from '../../files/Picture';
import { buttonClass } from '../../kit/Button';
import { DownloadButton } from '../../kit/DownloadButton';
import { FileTextIcon } from '../../kit/icons';
import { useLoad } from '../../kit/use-load';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import { joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { isImage } from '../chat-rules';
import type { ChatAttachment } from '../chat-types';
import { addressOfAttachment, downloadAttachment, openAttachment } from './attachment-files';

type FileProps = { file: ChatAttachment; onOpen: () => unknown; onDownload: () => unknown };

function ImageAttachment({ file, getToken, onOpen, onDownload }: FileProps & { getToken: TokenGetter }) {
  const { value: url } = useLoad(() => addressOfAttachment(file, getToken, true), [file.id]);
  const { filename, size } = file;
  const newTab = {
    target: '_blank',
    rel: 'noopener noreferrer',
    // The address may have ended since the picture was loaded.
    onClick(event: MouseEvent) {
      if (event.ctrlKey || event.metaKey || event.shiftKey || event.altKey) return;
      event.preventDefault();
      onOpen();
    },
  };
  return (
    <figure className="group/image relative w-fit min-w-40 max-w-[min(100%,22rem)]">
      {url ? (
        <a href={url} {...newTab} className="block w-fit rounded-lg">
          <Picture src={url} alt={filename} className="max-h-64 max-w-full rounded-lg border border-line" />
        </a>
      ) : (
        <div role="img" aria-label={`Loading ${filename}`} className="h-36 w-56 animate-breathe rounded-lg bg-press" />
      )}
      <figcaption className="mt-1 w-0 min-w-full truncate text-ink-3 text-xs">
        {joinParts([filename, fileSizeLabel(size)])}
      </figcaption>
      <div className="absolute top-1.5 right-1.5 flex gap-1 rounded-sm bg-panel pointer-fine:opacity-0 group-focus-within/image:opacity-100 group-hover/image:opacity-100">
        {url && (
          <a href={url} {...newTab} aria-label={`Open ${filename}`} className={buttonClass('secondary', 'sm')}>
            Open
          </a>
        )}
        <DownloadButton aria-label={`Download ${filename}`} onDownload={onDownload} />
      </div>
    </figure>
  );
}

const FileTile = ({ file, onOpen, onDownload }: FileProps) => (
  <div className="flex w-80 max-w-full items-center gap-1 rounded-lg border border-line bg-panel pr-2 transition-colors hover:border-field">
    <button
      type="button"
      onClick={onOpen}
      className="flex min-w-0 flex-1 items-center gap-2.5 rounded-lg p-2 text-left"
    >
      <span className="flex size-8 shrink-0 items-center justify-center rounded-md bg-sunken text-ink-2">
        <FileTextIcon size={16} />
      </span>
      <span className="min-w-0">
        <span title={file.filename} className="block truncate font-medium text-sm">
          {file.filename}
        </span>
        <span className="block text-ink-3 text-xs">{fileSizeLabel(file.size)}</span>
      </span>
    </button>
    <DownloadButton look="ghost" aria-label={`Download ${file.filename}`} onDownload={onDownload} />
  </div>
);

type MessageAttachmentsProps = { files: ChatAttachment[]; getToken: TokenGetter; onError: (text: string) => void };

export function MessageAttachments({ files, getToken, onError }: MessageAttachmentsProps) {
  if (files.length === 0) return null;
  const report = (failure: unknown) => onError(describeApiError(failure));
  return (
    <div className="mt-1.5 flex flex-wrap items-start gap-2">
      {files.map((file) => {
        const onDownload = () => downloadAttachment(file, getToken).catch(report);
        const onOpen = () => openAttachment(file, getToken).catch(report);
        return isImage(file.content_type) ? (
          <ImageAttachment key={file.id} file={file} getToken={getToken} onOpen={onOpen} onDownload={onDownload} />
        ) : (
          <FileTile key={file.id} file={file} onOpen={onOpen} onDownload={onDownload} />
        );
      })}
    </div>
  );
}
