import { strToU8, unzipSync } from 'fflate';
import { crc32, declaredChecksums } from './zip-checksums';

const MOST_FILES = 500;
const MOST_MEGABYTES = 250;

const TYPES: [RegExp, string][] = [
  [/\.pdf$/i, 'application/pdf'],
  [/\.png$/i, 'image/png'],
  [/\.jpe?g$/i, 'image/jpeg'],
];

const LATER_THAN_LATIN = /[\u0100-\uffff]/;

/** Many programs write names in UTF-8 without marking them so, and the ZIP library then reads each byte as a letter. */
function readable(path: string) {
  if (LATER_THAN_LATIN.test(path)) return path;
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(strToU8(path, true));
  } catch {
    return path;
  }
}

/** The file name of an entry, or nothing for a folder or for what an operating system has added. */
function nameOf(path: string) {
  const last = readable(path.slice(path.lastIndexOf('/') + 1));
  const name = last.replace(/^\./, '');
  return path.includes('__MACOSX') || /^(\.{1,2}_|\.DS_Store$)/.test(last) ? '' : name;
}

/** The receipts in an archive, in its order. */
export function readZip(archive: File, bytes: Uint8Array): File[] {
  const entries: { path: string; checksum?: number }[] = [];
  let unpackedBytes = 0;
  const isTooLarge = () => entries.length > MOST_FILES || unpackedBytes > MOST_MEGABYTES * 1024 * 1024;
  const unreadable = () => new Error(`Could not open ${archive.name}. Check that it is a valid ZIP.`);
  let contents: Record<string, Uint8Array>;
  try {
    const checksums = declaredChecksums(bytes).values();
    // The ZIP library unpacks no more than an entry's declared size, so a false size can't get past the limit.
    contents = unzipSync(bytes, {
      filter({ name, size, originalSize }) {
        const checksum = checksums.next().value;
        if (!nameOf(name) || originalSize === 0) return false;
        entries.push({ path: name, checksum });
        unpackedBytes += Math.max(size, originalSize);
        return !isTooLarge();
      },
    });
  } catch {
    throw unreadable();
  }
  if (isTooLarge()) {
    throw new Error(
      `${archive.name} holds more than ${MOST_FILES} files or ${MOST_MEGABYTES} MB. Split it into smaller ZIPs.`,
    );
  }
  if (entries.length === 0) throw new Error(`${archive.name} has no files inside.`);
  return entries.map(({ path, checksum }, at) => {
    const content = new Uint8Array(contents[path] ?? []);
    if (crc32(content) !== checksum) throw unreadable();
    const type = TYPES.find(([ending]) => ending.test(path))?.[1] ?? 'application/octet-stream';
    // The times differ so that files of one name and size from two folders are not taken for the same file.
    return new File([content], nameOf(path), {
      type,
      lastModified: archive.lastModified + at,
    });
  });
}
