import type { Dropped } from '../lib/device/dropped-files';
import { joinParts } from '../lib/formats/names';

const MOST_BYTES = 25 * 1024 * 1024;

/** The names of the files that are too large to store, empty if none is. */
export const namesOfTooLarge = (files: readonly File[]) =>
  joinParts(
    files.map(({ name, size }) => size > MOST_BYTES && name),
    ', ',
  );

/** A key that is equal when the same file is chosen twice. */
export const fileKey = ({ name, size, lastModified }: File) => `${name}|${size}|${lastModified}`;

/** Adds the acceptable files without duplicates, and returns an error text for the rest. */
export function addFiles(chosen: readonly File[], { files, hasFolder }: Dropped): { files: File[]; error: string } {
  const fitting = files.filter(({ size }) => size <= MOST_BYTES);
  const byKey = new Map([...chosen, ...fitting].map((file) => [fileKey(file), file]));
  const tooLarge = namesOfTooLarge(files);
  const errors = [
    tooLarge && `Skipped files larger than 25 MB: ${tooLarge}.`,
    hasFolder && 'Folders can’t be added: choose the files in them.',
  ];
  return { files: [...byKey.values()], error: errors.filter(Boolean).join(' ') };
}
