import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { askToSign } from '../../tests/signing';
import { suggestDocument } from '../documents/suggest-document';
import type { TokenGetter } from '../lib/requests/api';
import {
  attachDocument,
  deleteFile,
  fileDownloadUrl,
  getDocumentBatch,
  HAS_NEWER_VERSION,
  listDocuments,
  listFileVersions,
  openStoredFile,
  renameFile,
  type UploadTarget,
  uploadFile,
} from './file-api';
import { newVersionOf } from './stored-file';

let standIn: ReturnType<typeof createStandIn>;
let asked: string[];
let getToken: TokenGetter;

beforeEach(async () => {
  standIn = createStandIn();
  ({ getToken } = await testSession(standIn, 'ana@x.co'));
  asked = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    const request = new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask);
    const { pathname } = new URL(request.url);
    asked.push(`${request.method} ${pathname.replace('/api', '').replace(/(storage|files)\/[\w-]*\d[\w-]*/, '$1/…')}`);
    if (request.method === 'PUT') expect([...request.headers.keys()]).toEqual(['content-type']);
    return standIn.fetch(request);
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const LIBRARY: UploadTarget = { purpose: 'library' };
const pdf = (name: string) => new File(['%PDF'], name, { type: 'application/pdf' });

it('sends the bytes to the storage, and tells the server when they are there', async () => {
  const record = await uploadFile(pdf('Terms.pdf'), LIBRARY, getToken);
  expect(record).toMatchObject({ filename: 'Terms.pdf', size: 4, purpose: 'library', subject_type: null });
  expect(asked).toEqual(['POST /files/upload-url', 'PUT /storage/…', 'POST /files/…/complete']);
});

it('keeps what holds a taxpayer number away from the storage', async () => {
  const record = await uploadFile(pdf('W-9.pdf'), LIBRARY, getToken);
  expect(record).toMatchObject({ filename: 'W-9.pdf', sensitive: true });
  expect(asked).toEqual(['POST /files/upload-url', 'GET /files/library', 'POST /files/upload-sensitive']);
});

it('asks no address for a sensitive kind, nor for the new version of a sensitive file', async () => {
  const first = await uploadFile(pdf('Form.pdf'), { ...LIBRARY, documentKind: 'w4' }, getToken);
  const second = await uploadFile(pdf('Form 2.pdf'), newVersionOf(first), getToken);
  expect(second).toMatchObject({ sensitive: true, document_kind: 'w4', version_number: 2 });
  expect(asked.filter((line) => !line.startsWith('GET'))).toEqual(Array(2).fill('POST /files/upload-sensitive'));
});

it('gives back the bytes of each version, lists the latest, and deletes all together', async () => {
  const first = await uploadFile(pdf('Terms.pdf'), LIBRARY, getToken);
  const second = await uploadFile(new File(['%PDF 2'], 'Terms.pdf'), newVersionOf(first), getToken);
  const textOf = async (id: number) => (await fetch(await fileDownloadUrl(id, getToken))).text();
  const versions = await listFileVersions(first.id, getToken);
  expect(await Promise.all(versions.map(({ id }) => textOf(id)))).toEqual(['%PDF 2', '%PDF']);
  const listed = async () => (await listDocuments(getToken)).filter(({ filename }) => filename === 'Terms.pdf');
  expect(await listed()).toMatchObject([
    { id: second.id, content_type: 'application/pdf', subject_kind: 'Unattached' },
  ]);
  standIn.next(`DELETE /api/files/${second.id}`, 'lost');
  await deleteFile(second.id, getToken);
  expect(await listed()).toEqual([]);
});

it('deletes no version that the caller may not know, and nothing while the versions can’t be read', async () => {
  const first = await uploadFile(pdf('Terms.pdf'), LIBRARY, getToken);
  const second = await uploadFile(new File(['%PDF 2'], 'Terms.pdf'), newVersionOf(first), getToken);
  await expect(deleteFile(first.id, getToken)).rejects.toMatchObject({ code: HAS_NEWER_VERSION });
  standIn.next(`GET /api/files/${second.id}/versions`, { status: 500, detail: 'Out of order.' });
  await expect(deleteFile(second.id, getToken)).rejects.toThrow('Out of order.');
  expect(await listFileVersions(first.id, getToken)).toHaveLength(2);
});

it('renames a document and connects it to a project, also when the answers are lost', async () => {
  const { id } = await uploadFile(pdf('Terms.pdf'), LIBRARY, getToken);
  const other = (await listDocuments(getToken)).find(({ subject_type }) => subject_type === 'work');
  standIn.next(`PATCH /api/files/${id}`, 'lost');
  await renameFile(id, 'Final.pdf', getToken);
  standIn.next(`POST /api/files/${id}/attach`, 'lost');
  expect(await attachDocument(id, 'work', Number(other?.subject_id), getToken)).toMatchObject({
    filename: 'Final.pdf',
    subject_label: other?.subject_label,
    company_id: other?.company_id,
  });
});

it('shows a private batch only to the people it is shared with', async () => {
  const batchId = (await listDocuments(getToken)).find((row) => row.document_batch_id)?.document_batch_id;
  expect((await getDocumentBatch(Number(batchId), getToken)).access[0]).toMatchObject({ name: 'Bea Lindt' });
  const finance = await testSession(standIn, 'finance+ana@x.co');
  expect((await listDocuments(finance.getToken)).filter((row) => row.document_batch_id)).toEqual([]);
});

it('keeps a private batch open to whoever uploaded it when a colleague sends it for signature', async () => {
  const listed = async () => (await listDocuments(getToken)).find((row) => row.document_batch_id);
  const uploaded = await listed();
  const colleague = await testSession(standIn, 'business+ana@x.co');
  const { access } = await getDocumentBatch(Number(uploaded?.document_batch_id), colleague.getToken);
  await askToSign(Number(uploaded?.id), ['kim@x.co'], colleague.getToken, access);
  expect((await listed())?.id).toBe(uploaded?.id);
});

it('opens the tab within the press and without an opener, and closes it when the file is refused', async () => {
  const link = { click: vi.fn() };
  const tab = { opener: {}, document: { createElement: () => link }, close: vi.fn() };
  vi.stubGlobal('window', { open: () => tab });
  const opened = openStoredFile(await uploadFile(pdf('Terms.pdf'), LIBRARY, getToken), getToken, true);
  expect(tab.opener).toBeNull();
  await opened;
  expect(link.click.mock.contexts).toMatchObject([{ href: expect.stringContaining('/storage/'), rel: 'noreferrer' }]);

  // The caller does not know yet that this file is sensitive.
  const { id, filename } = await uploadFile(pdf('W-9.pdf'), LIBRARY, getToken);
  standIn.next(`/api/files/${id}/content`, { status: 500, code: 'sensitive_unavailable' });
  await expect(openStoredFile({ id, filename }, getToken, true)).rejects.toMatchObject({
    code: 'sensitive_unavailable',
  });
  expect(tab.close).toHaveBeenCalledOnce();
});

it.each([
  [async () => new Response('', { status: 403 }), 403, 'The upload failed (HTTP 403)'],
  [() => Promise.reject(new TypeError('Failed to fetch')), 0, 'The upload could not reach storage'],
])('says when the storage takes nothing, and stops there', async (storage, status, message) => {
  const api = fetch;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => (ask?.method === 'PUT' ? storage() : api(path, ask)));
  await expect(uploadFile(pdf('Terms.pdf'), LIBRARY, getToken)).rejects.toMatchObject({ status, message });
  expect(asked).toEqual(['POST /files/upload-url']);
});

it('has the server say what a document is, or goes by its name', async () => {
  const file = pdf('Kelluna Outfitters receipt.pdf');
  expect(await suggestDocument(file, getToken)).toEqual({ type: 'receipt', partyName: 'Kelluna Outfitters' });
  const answers = [{ type: 'invoice', party_name: ' ' }, { type: 'bill', party_name: ' Orvik ' }, null];
  const found = [];
  for (const answer of answers) {
    vi.stubGlobal('fetch', async () => (answer ? Response.json(answer) : new Response('', { status: 500 })));
    found.push(await suggestDocument(file, getToken));
  }
  expect(found).toEqual([
    { type: 'other', partyName: 'Kelluna Outfitters' },
    { type: 'bill', partyName: 'Orvik' },
    { type: 'receipt', partyName: 'Kelluna Outfitters' },
  ]);
  expect(await suggestDocument(file, null)).toEqual(found[2]);
});

it('does not wait for ever to learn what a document is', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const suggested = suggestDocument(pdf('Orvik receipt.pdf'), getToken);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await suggested).toEqual({ type: 'receipt', partyName: 'Orvik' });
});
