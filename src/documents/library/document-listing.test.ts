import { expect, it, vi } from 'vitest';
import { libraryDocument as doc } from '../../../tests/library-document';
import { batchOfSelection, defaultBatchName, groupIntoBatches } from './batches/batches';
import { documentSubjectOpener, fileTypeLabel } from './document-labels';
import { filterChipOf, filterDocuments } from './filters';
import { documentFolderPath, fillFolderOwners, folderOwnerMap, listFolder, searchFolders } from './folders';

const linked = (subject_type: string, subject_id: number | null, subject_label: string, more = {}) =>
  doc({ purpose: 'contract', subject_type, subject_id, subject_label, subject_kind: 'Client', ...more });
const ARVIK = { company_id: 12, company_name: 'Arvik' };

it.each([
  [linked('company', 12, 'Arvik', { purpose: 'library' }), []],
  [linked('company', 12, 'Arvik', { subject_kind: 'Unattached' }), []],
  [linked('company', 12, 'Arvik'), ['company:12 Arvik']],
  [linked('work', 7, 'Shop', ARVIK), ['company:12 Arvik', 'work:7 Shop']],
  [linked('work', 7, 'Shop'), ['work:7 Shop']],
  [linked('invoice', 3, 'Draft'), ['invoice:3 Draft invoice']],
  [linked('invoice', 3, '1042'), ['invoice:3 Invoice 1042']],
  [linked('employee', 4, 'Ida'), ['employees Employees', 'employee:4 Ida']],
  [linked('employee', null, 'Ida', ARVIK), ['company:12 Arvik']],
  [linked('expense', 9, 'Trip'), []],
  [linked('company', 12, 'Arvik', { purpose: 'template_attachment' }), ['templates Invoice templates']],
])('files document %# in its folder', (document, path) => {
  expect(documentFolderPath(document).map(({ id, name }) => `${id} ${name}`)).toEqual(path);
});

it('lists a folder with counts, latest activity and owners, companies first and by name', () => {
  const documents = [
    linked('bill', 1, 'A-1'),
    linked('company', 1, 'Zed'),
    linked('work', 7, 'Shop', { ...ARVIK, last_activity_at: '2026-02-01' }),
    linked('company', 12, 'Arvik', { company_owner: 'Ana', last_activity_at: '2026-03-01' }),
    linked('company', 2, 'élan'),
  ];
  const owners = folderOwnerMap([
    { id: 'live-1', owner: ' Bo ' },
    { id: 'live-2', owner: '—' },
    { id: 'live-12', owner: 'Bo' },
  ]);
  expect(fillFolderOwners(listFolder(documents, '').folders, owners)).toMatchObject([
    { name: 'Arvik', count: 2, lastActivity: '2026-03-01', owner: 'Ana' },
    { name: 'élan', owner: '' },
    { name: 'Zed', owner: 'Bo' },
    { name: 'A-1' },
  ]);
  expect(listFolder(documents, 'company:12')).toMatchObject({
    folders: [{ key: 'company:12/work:7' }],
    documents: [documents[3]],
  });
  expect(listFolder(documents, 'company:1').folders).toEqual([]);
  const crumbs = listFolder(documents, 'company:12/work:8').crumbs.map(({ name }) => name);
  expect(crumbs).toEqual(['All documents', 'Arvik', 'Folder']);
  expect(searchFolders(documents).map(({ name }) => name)).toEqual(['Arvik', 'élan', 'Zed', 'Shop', 'A-1']);
});

it.each([
  { search: '  ARVIK ', signature: 'all', attachment: 'all', ids: [1], chip: 'all' },
  { search: 'awaiting signature', signature: 'all', attachment: 'all', ids: [1], chip: 'all' },
  { search: '', signature: 'pending', attachment: 'all', ids: [1, 2], chip: 'needs' },
  { search: 'corvane', signature: 'pending', attachment: 'all', ids: [2], chip: 'needs' },
  { search: 'mu\u0308ller', signature: 'all', attachment: 'all', ids: [3], chip: 'all' },
  { search: '', signature: 'none', attachment: 'all', ids: [3], chip: 'all' },
  { search: '', signature: 'all', attachment: 'attached', ids: [1], chip: 'all' },
  { search: '', signature: 'pending', attachment: 'unattached', ids: [2], chip: 'unlinked' },
] as const)('filters by "$search", $signature and $attachment', ({ search, signature, attachment, ids, chip }) => {
  const documents = [
    linked('company', 12, 'Arvik', { id: 1, signature_status: 'pending' }),
    doc({ id: 2, signature_status: 'opened', company_name: 'Corvane' }),
    doc({ id: 3, filename: 'M\u00fcller.pdf' }),
  ];
  expect(filterDocuments(documents, search, signature, attachment).map(({ id }) => id)).toEqual(ids);
  expect(filterChipOf(signature, attachment)).toBe(chip);
});

it('groups by send before upload, latest first and the rest last', () => {
  const upload = { document_batch_id: 5, document_batch_name: 'Scans' };
  const send = { signature_batch_id: 5, signature_batch_name: 'Pack', signature_batch_visibility: 'public' };
  const loose = doc({ created_at: '2027-01-01' });
  const scan = doc({ ...upload, last_activity_at: '2026-02-01' });
  const first = doc({ ...upload, ...send, signature_status: 'signed' });
  const second = doc({ ...send, signature_status: 'pending', last_activity_at: '2026-03-01' });
  expect(groupIntoBatches([loose, scan, first, second])).toMatchObject([
    { key: 'sig-5', status: 'signed', lastActivity: '2026-03-01', documents: [first, second] },
    { key: 'doc-5', visibility: null },
    { key: 'ungrouped', title: 'Other documents' },
  ]);
  const another = doc({ ...send, signature_batch_id: 6 });
  const selections = [[second], [second, another], [first, scan], [scan], [loose], []];
  const keys = selections.map((selected) => batchOfSelection(selected)?.key);
  expect(keys).toEqual(['sig-5', undefined, undefined, undefined, undefined, undefined]);
  expect(defaultBatchName([{ filename: 'Lease.PDF' }, loose, scan])).toBe('Lease + 2 more');
});

it.each([
  ['a.doc', 'application/msword', 'DOCX'],
  ['a.DOC', '', 'DOC'],
  ['scan', 'image/jpeg', 'JPG'],
  ['a.b.numbers', '', 'NUMB'],
  ['notes.', '', 'FILE'],
])('labels %s of type "%s" as %s', (filename, content_type, label) => {
  expect(fileTypeLabel({ filename, content_type })).toBe(label);
});

it('opens the company of a linked record, or else the record', () => {
  const open = vi.fn();
  documentSubjectOpener(linked('work', 7, 'Shop', ARVIK), open, open)?.();
  documentSubjectOpener(linked('work', 7, 'Shop'), open, open)?.();
  expect(open.mock.calls).toEqual([['live-12'], ['work', 7]]);
  expect(documentSubjectOpener(linked('employee', 4, 'Ida'), open, open)).toBeUndefined();
});
