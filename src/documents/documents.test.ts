import { expect, it } from 'vitest';
import { closestByName, guessDocumentType, partyNameFromFileName } from '../contracts/document-types';
import { addFiles } from '../files/chosen-files';
import { contentTypeOf } from '../files/file-api';
import { isImageFile, isPdfFile } from '../files/local-file';
import { fileSizeText } from '../lib/formats/file-sizes';
import { templateFile } from './new/template-file';

it.each([
  ['Acme MSA 2024.pdf', 'ar_contract'],
  ['acme_msa.pdf', 'other'],
  ['Master_Services_Agreement.pdf', 'ar_contract'],
  ['vendor-agreement.docx', 'ap_contract'],
  ['contract.pdf', 'other'],
  ['scan.pdf', 'other'],
  ['Invoice # 12 and sow .pdf', 'bill'],
  ['Receipt.png', 'receipt'],
  ['Approach to pricing.pdf', 'bill'],
])('tells the type of %s from its name: %s', (name, type) => expect(guessDocumentType(name)).toBe(type));

it('tells the type from the text where the name says nothing', () => {
  expect(guessDocumentType('scan.pdf', 'Amount Due: $40')).toBe('bill');
});

it.each([
  ['Acme_Corp_MSA_2024-v2.pdf', 'Acme Corp'],
  ['Signed Final.pdf', undefined],
  ['Harbor Lane Supply Holdings Group.pdf', 'Harbor Lane Supply Holdings'],
  ['Invoice 12345.pdf', '12345'],
  ['Osterby Books', 'Osterby Books'],
])('finds the party in %s: %s', (name, party) => expect(partyNameFromFileName(name)).toBe(party));

it('ranks records by how close their names come', () => {
  const rows = ['Beta', 'Corp Partners', 'ACME', 'Acme Corporation West', 'acme corp'].map((name) => ({ name }));
  const names = (wanted?: string) => closestByName(rows, wanted).map(({ name }) => name);
  expect(names('Acme Corp')).toEqual(['acme corp', 'ACME', 'Acme Corporation West', 'Corp Partners']);
  expect(names()).toEqual([]);
});

it.each([
  [{ name: 'A.PDF', type: '' }, 'application/pdf'],
  [{ name: 'a.pdf', type: 'text/plain' }, 'text/plain'],
  [{ name: 'a.tar.gz', type: '' }, 'application/octet-stream'],
  [{ name: 'pdf', type: '' }, 'application/octet-stream'],
  [{ name: 'a.constructor', type: '' }, 'application/octet-stream'],
])('announces %o as %s', (file, type) => expect(contentTypeOf(file)).toBe(type));

it.each([
  [912, '912 B'],
  [1536, '1.5 KB'],
  [2 * 1024 ** 2, '2.0 MB'],
])('writes %i bytes as %s', (bytes, text) => expect(fileSizeText(bytes)).toBe(text));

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
  expect(error).toBe('Skipped files larger than 25 MB.');
  expect(addFiles([first], { files: [], hasFolder: true }).error).toMatch(/^Folders/);
});

it.each([
  ['Q3 / Retainer (2026)', 'Q3  Retainer 2026.pdf'],
  ['***', 'Template.pdf'],
  ['x'.repeat(100), `${'x'.repeat(80)}.pdf`],
])('starts a document from the template %s', async (name, fileName) => {
  const file = templateFile(name);
  expect(file.name).toBe(fileName);
  const text = await file.text();
  // A PDF reader finds the objects by these byte offsets.
  const places = [...text.matchAll(/^(\d{10}) 00000 n /gm)].map(([, place]) => Number(place));
  expect(places.map((place) => text.slice(place, place + 7))).toEqual(['1 0 obj', '2 0 obj', '3 0 obj']);
  expect(text.slice(Number(/startxref\n(\d+)/.exec(text)?.[1]))).toMatch(/^xref\n0 4\n/);
});
