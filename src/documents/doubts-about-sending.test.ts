import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { askToSign, signAs } from '../../tests/signing';
import { listDocuments, uploadFile } from '../files/file-api';
import { newVersionOf, type StoredFile } from '../files/stored-file';
import type { TokenGetter } from '../lib/requests/api';
import { acceptNegotiate, startNegotiate } from '../negotiation/negotiation-api';
import { doubtsAboutSending } from './doubts-about-sending';

let standIn: ReturnType<typeof createStandIn>;
let getToken: TokenGetter;
let first: StoredFile;

beforeEach(async () => {
  standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  ({ getToken } = await testSession(standIn, 'ana@x.co'));
  first = (await listDocuments(getToken)).find(({ filename }) => filename === 'Mutual NDA.docx') as StoredFile;
});
afterEach(() => vi.unstubAllGlobals());

const addVersion = () => uploadFile(new File(['Two'], 'NDA 2.docx'), newVersionOf(first), getToken);
async function accept() {
  const request = { email: 'noor@x.co', name: '', message: '', subject: '', notify: false };
  await startNegotiate(first.id, request, getToken);
  await acceptNegotiate(first.id, getToken);
}
const NAME = 'Mutual NDA.docx (version 1)';

type Case = { state: string; happens: () => Promise<unknown>; isVersionChosen?: boolean; doubts: string };

it.each<Case>([
  { state: 'alone', happens: async () => {}, doubts: '' },
  { state: 'outdated', happens: addVersion, doubts: `${NAME} has a newer version.` },
  { state: 'chosen beside a newer version', happens: addVersion, isVersionChosen: true, doubts: '' },
  { state: 'accepted', happens: accept, doubts: '' },
  { state: 'out for signature', happens: () => askToSign(first.id, ['kim@x.co'], getToken), doubts: '' },
  {
    state: 'signed by one of two',
    async happens() {
      await askToSign(first.id, ['kim@x.co', 'lee@x.co'], getToken);
      await signAs('kim@x.co', standIn);
    },
    doubts: `${NAME} has been signed by kim@x.co: a new request replaces what they signed.`,
  },
  {
    state: 'signed',
    async happens() {
      await askToSign(first.id, ['kim@x.co'], getToken);
      await signAs('kim@x.co', standIn);
    },
    doubts: `${NAME} is signed: a new request replaces the signed copy.`,
  },
])('what is said before a document goes out that is $state', async ({ happens, isVersionChosen, doubts }) => {
  await happens();
  expect(await doubtsAboutSending({ fileIds: [first.id], isVersionChosen }, getToken)).toBe(doubts);
});

it('speaks against every other version than the one at which an accepted review stands, also when it was chosen', async () => {
  await accept();
  const { id } = await addVersion();
  expect(await doubtsAboutSending({ fileIds: [first.id], isVersionChosen: true }, getToken)).toBe('');
  expect(await doubtsAboutSending({ fileIds: [id], isVersionChosen: true }, getToken)).toBe(
    'NDA 2.docx (version 2) may not be what was accepted: the review is at version 1.',
  );
});

it('tells what speaks against each of several documents', async () => {
  await addVersion();
  const another = await uploadFile(new File(['One'], 'Terms.docx'), { purpose: 'library' }, getToken);
  await uploadFile(new File(['Two'], 'Terms.docx'), newVersionOf(another), getToken);
  expect(await doubtsAboutSending({ fileIds: [first.id, another.id] }, getToken)).toBe(
    `${NAME} has a newer version. Terms.docx (version 1) has a newer version.`,
  );
});

it.each(['signature', 'negotiate'])('holds nobody up who may not read the %s of a document', async (what) => {
  await addVersion();
  standIn.next(`GET /api/files/${first.id}/${what}`, { status: 403, detail: 'Not for you.' });
  expect(await doubtsAboutSending({ fileIds: [first.id] }, getToken)).toBe(`${NAME} has a newer version.`);
});

it('fails while that can’t be read', async () => {
  standIn.next(`GET /api/files/${first.id}/signature`, { status: 500, detail: 'Out of order.' });
  await expect(doubtsAboutSending({ fileIds: [first.id] }, getToken)).rejects.toThrow('Out of order.');
});
