import { useState } from 'react';
import { useTyped } from '../../kit/use-typed';
import { describeApiError } from '../../lib/requests/api-error';
import { MAX_FILES } from '../chat-rules';
import type { ChatAttachment } from '../chat-types';

/** An entry with neither `attachment` nor `error` is still uploading. */
export type FileEntry = { key: number; name: string; size: number; attachment?: ChatAttachment; error?: string };
export type Upload = (file: File) => Promise<ChatAttachment>;

const NO_FILES: FileEntry[] = [];
let lastKey = 0;
const entryOf = ({ name, size }: File): FileEntry => ({ key: ++lastKey, name, size });

/** The files of the message being written. Each uploads from the moment it is added. */
export function useUploads(message: string, onUpload?: Upload) {
  const [entries, change] = useTyped(`files of ${message}`, NO_FILES);
  const [leftOut, setLeftOut] = useState<string[]>([]);

  /** Returns whether this composer takes files. Files for which there is no room are only named. */
  function add(files: File[]) {
    if (!onUpload) return false;
    const added = files.map((file) => ({ file, entry: entryOf(file) }));
    let room = 0;
    // Two additions can come before the composer is drawn again, and the second must see the room that is left.
    change((now) => {
      room = MAX_FILES - now.length;
      return [...now, ...added.slice(0, room).map(({ entry }) => entry)];
    });
    setLeftOut(files.slice(room).map(({ name }) => name));
    for (const { file, entry } of added.slice(0, room)) {
      const settle = (outcome: Partial<FileEntry>) =>
        change((now) => now.map((one) => (one.key === entry.key ? { ...one, ...outcome } : one)));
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
      change(NO_FILES);
      setLeftOut([]);
    },
  };
}
