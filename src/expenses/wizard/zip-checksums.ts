// The ZIP library compares no checksums, so a damaged or encrypted entry would be uploaded as a receipt.

const END_OF_DIRECTORY = 0x06054b50;
const DIRECTORY_ENTRY = 0x02014b50;
const ZIP64_LOCATOR = 0x07064b50;

/** The checksums that an archive declares, in the order of its entries. Throws when it has no directory. */
export function declaredChecksums(archive: Uint8Array): number[] {
  const view = new DataView(archive.buffer, archive.byteOffset, archive.byteLength);
  const long = (at: number) => view.getUint32(at, true);
  const short = (at: number) => view.getUint16(at, true);
  let end = archive.length - 22;
  while (long(end) !== END_OF_DIRECTORY) end--;
  const isZip64 = end >= 20 && long(end - 20) === ZIP64_LOCATOR;
  let entry = isZip64 ? long(long(end - 12) + 48) : long(end + 16);
  const checksums: number[] = [];
  while (long(entry) === DIRECTORY_ENTRY) {
    checksums.push(long(entry + 16));
    // The name, the extra field and the comment follow the entry's fixed part.
    entry += 46 + short(entry + 28) + short(entry + 30) + short(entry + 32);
  }
  return checksums;
}

const REMAINDERS = Int32Array.from({ length: 256 }, (_, byte) => {
  let remainder = byte;
  for (let bit = 0; bit < 8; bit++) remainder = (remainder >>> 1) ^ (remainder & 1 ? 0xedb88320 : 0);
  return remainder;
});

export function crc32(bytes: Uint8Array): number {
  let crc = -1;
  for (let at = 0; at < bytes.length; at++) crc = (crc >>> 8) ^ (REMAINDERS[(crc ^ (bytes[at] ?? 0)) & 255] ?? 0);
  return ~crc >>> 0;
}
