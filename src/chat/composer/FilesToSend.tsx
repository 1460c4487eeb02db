/*
 * Shows the files of an unsent message, each with a button to remove it, and an alert naming those
 * beyond the limit. It keeps no state: the composer passes in what `useUploads` returns. An entry
 * with an error shows that, one with an attachment shows its size, and one with neither counts as
 * still uploading. With both lists empty, nothing appears.
 */
import { IconButton } from '../../kit/Button';
import { PaperclipIcon, XIcon } from '../../kit/icons';
import { fileSizeLabel } from '../../lib/formats/file-sizes';
import { MAX_FILES } from '../chat-rules';
import type { FileEntry } from './use-uploads';

/**
 * Entries are removed by `key`, since two files can have the same name. `leftOut` holds bare
 * names, which have no entry to remove.
 */
type FilesToSendProps = { entries: FileEntry[]; leftOut: string[]; remove: (key: number) => void };

export const FilesToSend = ({ entries, leftOut, remove }: FilesToSendProps) => (
  <>
    {entries.length > 0 && (
      <ul aria-label="Files to send" className="flex max-h-28 flex-wrap gap-1.5 overflow-y-auto px-3 pt-2">
        {entries.map(({ key, name, size, attachment, error }) => (
          <li
            key={key}
            className={`flex max-w-full items-center gap-1.5 overflow-hidden rounded-md py-0.5 pr-0.5 pl-2 text-xs ${
              error ? 'bg-danger-soft text-danger' : 'bg-sunken text-ink-2'
            }`}
          >
            <PaperclipIcon size={13} className="shrink-0" />
            <span title={name} className="min-w-10 max-w-48 truncate font-medium text-ink">
              {name}
            </span>
            {error ? (
              <span role="alert">{error}</span>
            ) : (
              <span className="shrink-0">{attachment ? fileSizeLabel(size) : 'Uploading…'}</span>
            )}
            <IconButton name={`Remove ${name}`} onClick={() => remove(key)} className="size-6 after:hidden">
              <XIcon size={13} />
            </IconButton>
          </li>
        ))}
      </ul>
    )}
    {leftOut.length > 0 && (
      <p role="alert" className="px-3 pt-2 text-danger text-xs [overflow-wrap:anywhere]">
        A message takes {MAX_FILES} files. Left out: {leftOut.join(', ')}.
      </p>
    )}
  </>
);
