import { fileKey } from '../../files/chosen-files';

export const isZipFile = ({ name, type }: File) =>
  type === 'application/zip' || type === 'application/x-zip-compressed' || /\.zip$/i.test(name);
export const isNotZipFile = (file: File) => !isZipFile(file);

/** Appends the files that are not in the list yet. */
export function mergeNewFiles(current: File[], added: File[]): File[] {
  const byKey = new Map<string, File>();
  for (const file of [...current, ...added]) if (!byKey.has(fileKey(file))) byKey.set(fileKey(file), file);
  return [...byKey.values()];
}

export async function expandZipFile(archive: File): Promise<File[]> {
  const { readZip } = await import('./read-zip');
  return readZip(archive, new Uint8Array(await archive.arrayBuffer()));
}

/** The files of several archives. They are opened one after another, to spare memory. */
export async function expandReceiptFiles(archives: File[]): Promise<File[]> {
  const files: File[] = [];
  for (const archive of archives) files.push(...(await expandZipFile(archive)));
  return files;
}
