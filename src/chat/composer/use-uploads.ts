import { useRef, useState } from 'react';
import { describeApiError } from '../../lib/requests/api-error';
import { MAX_FILES } from '../chat-rules';
import type { ChatAttachment } from '../chat-types';

/** An entry with neither `attachment` nor `error` is still uploading. */
export type FileEntry = { key: number; name: string; size: number; attachment?: ChatAttachment; error?: string };
export type Upload = (file: File) => Promise<ChatAttachment>;

let lastKey = 0;
const entryOf = ({ name, size }: File): FileEntry => ({ key: ++lastKey, name, size });

/** The files of the message being written. Each uploads from the moment it is added. */
export function useUploads(onUpload?: Upload) {
  const [entries, setEntries] = useState<FileEntry[]>([]);
  const [leftOut, setLeftOut] = useState<string[]>([]);
  // Two additions can come before the composer is drawn again, and the second must see the room that is left.
  const latest = useRef(entries);
  function change(next: (now: FileEntry[]) => FileEntry[]) {
    latest.current = next(latest.current);
    setEntries(latest.current);
  }

  /** Returns whether this composer takes files. Files for which there is no room are only named. */
  function add(files: File[]) {
    if (!onUpload) return false;
    const room = MAX_FILES - latest.current.length;
    setLeftOut(files.slice(room).map(({ name }) => name));
    for (const file of files.slice(0, room)) {
      const entry = entryOf(file);
      const settle = (outcome: Partial<FileEntry>) =>
        change((now) => now.map((one) => (one.key === entry.key ? { ...one, ...outcome } : one)));
      change((now) => [...now, entry]);
      onUpload(file).then(
        (attachment) => settle({ attachment }),
        (failure) => settle({ error: describeApiError(failure) }),
      );
    }
    return true;
  }

  return {
    entries,
    /** The names of the last added files for which there was no room. */
    leftOut,
    attachments: entries.flatMap(({ attachment }) => attachment ?? []),
    isUploading: entries.some(({ attachment, error }) => !attachment && error === undefined),
    add,
    remove: (key: number) => change((now) => now.filter((one) => one.key !== key)),
    clear() {
      change(() => []);
      setLeftOut([]);
    },
  };
}
