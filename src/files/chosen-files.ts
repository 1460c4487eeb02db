import type { Dropped } from '../lib/device/dropped-files';

export const MOST_BYTES = 25 * 1024 * 1024;

/** A key that is equal when the same file is chosen twice. */
export const fileKey = ({ name, size, lastModified }: File) => `${name}|${size}|${lastModified}`;

/** Adds the acceptable files without duplicates, and returns an error text for the rest. */
export function addFiles(chosen: readonly File[], { files, hasFolder }: Dropped): { files: File[]; error: string } {
  const fitting = files.filter(({ size }) => size <= MOST_BYTES);
  const byKey = new Map([...chosen, ...fitting].map((file) => [fileKey(file), file]));
  const errors = [
    fitting.length < files.length && 'Skipped files larger than 25 MB.',
    hasFolder && 'Folders can’t be added: choose the files in them.',
  ];
  return { files: [...byKey.values()], error: errors.filter(Boolean).join(' ') };
}
