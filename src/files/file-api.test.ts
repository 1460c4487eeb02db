import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { suggestDocument } from '../documents/suggest-document';
import type { TokenGetter } from '../lib/requests/api';
import { type UploadTarget, uploadFile } from './file-api';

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
