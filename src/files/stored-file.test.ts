/*
 * Checks which files of a company's works get a row of their own beside the company's files, and
 * in what order the rows stand.
 */
import { expect, it } from 'vitest';
import { mergeCompanyDocuments, type StoredFile } from './stored-file';

const file = (id: number, filename: string, purpose = 'contract', created_at = '2026-01-01') =>
  ({ id, filename, size: 5, purpose, created_at }) as StoredFile;

it('lists a company’s files with the contracts of its works, each once and newest first', () => {
  const own = [file(1, 'a.pdf', 'contract', '2026-02-01'), file(2, 'a.pdf'), file(2, 'a.pdf')];
  const ofWorks = [
    file(3, 'a.pdf', 'work_contract'),
    file(4, 'b.pdf', 'work_contract'),
    file(5, 'c.pdf', 'work_attachment'),
  ];
  // File 3 has the name and size of file 1, so it becomes a copy in that row. Files 4 and 2 share
  // a date, so the higher id comes first.
  expect(mergeCompanyDocuments(own, ofWorks).map(({ id }) => id)).toEqual([1, 4, 2]);
  // The same pair stays apart here, because the row is marked as sensitive and the file is not.
  const [marked, open] = [{ ...file(1, 'a.pdf'), sensitive: true }, file(3, 'a.pdf', 'work_contract')];
  expect(mergeCompanyDocuments([marked], [open]).map(({ id }) => id)).toEqual([3, 1]);
});

it('lists both contracts of one name when a project has another text than its company', () => {
  const [ofCompany, ofProject] = [file(1, 'contract.pdf'), { ...file(2, 'contract.pdf', 'work_contract'), size: 9 }];
  expect(mergeCompanyDocuments([ofCompany], [ofProject]).map(({ id }) => id)).toEqual([2, 1]);
});
