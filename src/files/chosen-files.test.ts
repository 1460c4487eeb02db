import { expect, it } from 'vitest';
import { addFiles } from './chosen-files';
import { contentTypeOf } from './file-api';
import { isImageFile, isPdfFile } from './local-file';

it.each([
  [{ name: 'A.PDF', type: '' }, 'application/pdf'],
  [{ name: 'a.pdf', type: 'text/plain' }, 'text/plain'],
  [{ name: 'a.tar.gz', type: '' }, 'application/octet-stream'],
  [{ name: 'pdf', type: '' }, 'application/octet-stream'],
  [{ name: 'a.constructor', type: '' }, 'application/octet-stream'],
])('announces %o as %s', (file, type) => expect(contentTypeOf(file)).toBe(type));

it('knows pictures and PDFs by type or name', () => {
  expect([new File([], 'a.JPEG'), new File([], 'a', { type: 'image/heic' })].map(isImageFile)).toEqual([true, true]);
  expect([new File([], 'a.PDF'), new File([], 'a.docx')].map(isPdfFile)).toEqual([true, false]);
});

it('takes each file once, and none that is too large', () => {
  const file = (name: string, size: number, lastModified = 1) => {
    const made = new File([], name, { lastModified });
    Object.defineProperty(made, 'size', { value: size });
    return made;
  };
  const first = file('a.pdf', 26_214_400);
  const more = [file('a.pdf', 26_214_400), file('a.pdf', 5), file('a.pdf', 5, 2), file('b.pdf', 26_214_401)];
  const { files, error } = addFiles([first], { files: more, hasFolder: false });
  expect(files.map(({ size, lastModified }) => [size, lastModified])).toEqual([
    [26_214_400, 1],
    [5, 1],
    [5, 2],
  ]);
  expect(error).toBe('Skipped files larger than 25 MB: b.pdf.');
  expect(addFiles([first], { files: [], hasFolder: true }).error).toMatch(/^Folders/);
});
