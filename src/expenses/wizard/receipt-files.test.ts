import { zipSync } from 'fflate';
import { expect, it } from 'vitest';
import { expandZipFile, isZipFile, mergeNewFiles } from './receipt-files';

const BYTES = new Uint8Array([1, 2, 3]);
const NOTHING = new Uint8Array();
const archiveOf = (bytes: Uint8Array) => new File([new Uint8Array(bytes)], 'trip.zip', { lastModified: 5 });

it('takes the receipts out of an archive in its order, and nothing else', async () => {
  const archive = archiveOf(
    zipSync({
      'trip/2024/Hotel.JPG': BYTES,
      '__MACOSX/trip/._Hotel.JPG': BYTES,
      'notes.txt': NOTHING,
      '._scan.pdf': BYTES,
      '.scan.pdf': BYTES,
      'b/scan.pdf': BYTES,
      'b/.DS_Store': BYTES,
    }),
  );
  const files = mergeNewFiles(await expandZipFile(archive), await expandZipFile(archive));
  expect(files.map(({ name, type, size }) => [name, type, size])).toEqual([
    ['Hotel.JPG', 'image/jpeg', 3],
    ['scan.pdf', 'application/pdf', 3],
    ['scan.pdf', 'application/pdf', 3],
  ]);
});

/** A Mac's archive: its names are in UTF-8, and nothing says so. */
function withoutMark(zip: Buffer) {
  zip.writeUInt16LE(0, zip.indexOf('PK\x03\x04') + 6);
  zip.writeUInt16LE(0, zip.indexOf('PK\x01\x02') + 8);
  return zip;
}
it.each(['Hôtel München.pdf', 'Café 見積.pdf'])('reads the name %s, marked as UTF-8 or not', async (name) => {
  for (const mark of [withoutMark, (zip: Buffer) => zip]) {
    const [file] = await expandZipFile(archiveOf(mark(Buffer.from(zipSync({ [name]: BYTES })))));
    expect(file?.name).toBe(name);
  }
});

function declaringGigabytes() {
  const zip = Buffer.from(zipSync({ 'a.pdf': BYTES }, { level: 0 }));
  zip.writeUInt32LE(2 ** 30, zip.indexOf('PK\x01\x02') + 24);
  return zip;
}
function withChangedByte() {
  const zip = Buffer.from(zipSync({ 'a.pdf': BYTES }, { level: 0 }));
  zip[zip.indexOf(BYTES)] = 9;
  return zip;
}
const TOO_LARGE = 'trip.zip holds more than 500 files or 250 MB.';

it.each([
  ['no ZIP', new TextEncoder().encode('These are only some words in a text file.'), 'Could not open trip.zip.'],
  ['cut off', zipSync({ 'a.pdf': BYTES }).slice(0, 60), 'Could not open trip.zip.'],
  ['damaged inside a file', withChangedByte(), 'Could not open trip.zip.'],
  ['without files', zipSync({ 'trip/': NOTHING, '__MACOSX/a': BYTES }), 'trip.zip has no files inside.'],
  [
    'of too many files',
    zipSync(Object.fromEntries(Array.from({ length: 501 }, (_, at) => [`${at}.pdf`, BYTES]))),
    TOO_LARGE,
  ],
  ['too large unpacked', declaringGigabytes(), TOO_LARGE],
])('refuses an archive that is %s', async (_, bytes, message) => {
  await expect(expandZipFile(archiveOf(bytes))).rejects.toThrow(message);
});

it('knows an archive by its name or by its type', () => {
  const files = [
    new File([], 'Receipts.ZIP'),
    new File([], 'x', { type: 'application/x-zip-compressed' }),
    new File([], 'zip'),
  ];
  expect(files.map(isZipFile)).toEqual([true, true, false]);
});
