import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { RequestSignatureContext } from '../../esign/signature-contexts';
import { type LibraryDocument, listDocuments } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';
import { startNegotiate } from '../../negotiation/negotiation-api';
import { DocumentDetail } from './DocumentDetail';
import { editorFor } from './document-facts';

afterEach(() => vi.unstubAllGlobals());

it.each([
  ['a.PDF', false, undefined, 'no_permission', 'pdf'],
  ['a.pdf', true, undefined, 'ready', 'pdf'],
  ['a.pdf', true, undefined, 'verify', null],
  ['a.pdf', false, 'voided', 'ready', null],
  ['a.doc', false, 'signed', 'ready', 'office'],
  ['a.docx', true, undefined, 'ready', null],
  ['a.png', false, undefined, 'ready', null],
] as const)('%s, sensitive: %s, %s, %s is edited with: %s', (filename, sensitive, status, readiness, editor) => {
  expect(editorFor({ filename, content_type: '', sensitive }, status, readiness)).toBe(editor);
});

type StandIn = ReturnType<typeof createStandIn>;

/** What the page told the library, in order. */
let told: string[];
beforeEach(() => {
  told = [];
  requestSignature.mockClear();
});
const requestSignature = vi.fn();

function Library({ first }: { first?: LibraryDocument }) {
  const [document, setDocument] = useState(first);
  const onOpened = (opened: LibraryDocument) => {
    told.push(`open version ${opened.version_number}`);
    setDocument(opened);
  };
  const onRefreshList = () => void told.push('reload');
  const ignored = { onBack() {}, onConnected() {}, onDelete() {} };
  return document && <DocumentDetail {...{ document, onOpened, onRefreshList }} {...ignored} />;
}

/** Opens a document from a list. `meanwhile` runs after the list was loaded. */
async function open(
  name: RegExp,
  meanwhile?: (id: number, getToken: TokenGetter, standIn: StandIn) => Promise<unknown>,
) {
  const standIn = createStandIn();
  const asked: string[] = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    asked.push(path);
    return standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const first = (await listDocuments(getToken)).find(({ filename }) => name.test(filename));
  await meanwhile?.(first?.id ?? 0, getToken, standIn);
  render(
    <AuthContext value={{ getToken, me: await getMe() } as unknown as AuthContextValue}>
      <RequestSignatureContext value={requestSignature}>
        <Library first={first} />
      </RequestSignatureContext>
    </AuthContext>,
  );
  const user = userEvent.setup();
  const press = async (label: string | RegExp, role = 'button') =>
    user.click(await screen.findByRole(role, { name: label }));
  return { standIn, id: first?.id, batchId: first?.document_batch_id, getToken, asked, user, press };
}

it('a comment that failed stays typed, and is still there on the next version', async () => {
  const { standIn, id, user, press } = await open(/colours/);
  await press('Details');
  await press(/^Internal comments/, 'tab');
  await user.type(await screen.findByPlaceholderText(/^Add an internal comment/), 'Too dark');
  standIn.next(`POST /api/files/${id}/comments`, { status: 409, detail: 'Not now.' });
  await press('Comment');
  await screen.findByText('Not now.');
  await press('Comment');
  await screen.findByRole('tab', { name: /^Internal comments ?1/ });

  await press(/^Versions/, 'tab');
  await user.upload(screen.getByLabelText('Upload new version'), new File(['x'], 'Lighter.png', { type: 'image/png' }));
  await screen.findByRole('button', { name: /^Version 2/, current: true });
  await press(/^Internal comments/, 'tab');
  await screen.findByText('Too dark');
});

it('a new version opens before the library reloads, and not once another one was chosen', async () => {
  const { standIn, press, user } = await open(/colours/);
  const upload = () =>
    user.upload(screen.getByLabelText('Upload new version'), new File(['x'], 'Lighter.png', { type: 'image/png' }));
  await press('Details');
  await press(/^Versions/, 'tab');
  await upload();
  await screen.findByRole('button', { name: /^Version 2/, current: true });
  await waitFor(() => expect(told).toEqual(['open version 2', 'reload']));

  const answer = deferred();
  standIn.next('GET /api/files/library', { after: answer.promise });
  await upload();
  await press(/^Version 1/);
  answer.resolve();
  await screen.findByRole('button', { name: /^Version 3/ });
  expect(told.slice(2)).toEqual(['open version 1', 'reload']);
});

it('only the newest version can be deleted, because that takes all versions along', async () => {
  const { user, press } = await open(/colours/);
  const mayDelete = () => screen.queryByRole<HTMLButtonElement>('button', { name: 'Delete' })?.disabled === false;
  await press('Details');
  await press(/^Versions/, 'tab');
  await user.upload(screen.getByLabelText('Upload new version'), new File(['x'], 'Lighter.png', { type: 'image/png' }));
  await screen.findByRole('button', { name: /^Version 2/, current: true });
  await waitFor(() => expect(mayDelete()).toBe(true));
  await press(/^Version 1/);
  expect(mayDelete()).toBe(false);
  await screen.findByRole('button', { name: /^Version 1/, current: true });
  expect(screen.queryByText('Delete')).toBeNull();
  await press(/^Version 2/);
  await waitFor(() => expect(mayDelete()).toBe(true));
});

it('a Word file explains a missing editor, and once void can be neither edited nor sent', async () => {
  const { press } = await open(/Mutual NDA/);
  await press('Edit');
  await screen.findByText(/^Online Word editing needs the document editor/);
  await press('Details');
  await press('Void');
  await waitFor(() => expect(screen.queryByText('Edit')).toBeNull());
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Send for e-signature' }).disabled).toBe(true);
});

it('a document of a private batch is sent with that sharing, and not while it can’t be read', async () => {
  const { standIn, id, batchId, press } = await open(/Berth map agreement/);
  standIn.next(`/api/files/batches/${batchId}`, { status: 500, detail: 'Out of order.' });
  await press('Details');
  await press('Send for e-signature');
  await screen.findByText('Out of order.');
  expect(requestSignature).not.toHaveBeenCalled();
  await press('Send for e-signature');
  await waitFor(() => expect(requestSignature).toHaveBeenCalledOnce());
  const access = [expect.objectContaining({ name: 'Bea Lindt' })];
  const intent = { fileIds: [id], batchName: 'Sorrelby Marina papers', visibility: 'private', access };
  expect(requestSignature).toHaveBeenCalledWith(intent);
});

it('nothing of a sensitive document is fetched while it is locked', async () => {
  const { asked, press } = await open(/W-9/);
  await press('Details');
  await screen.findByText('Uploaded');
  expect(asked.filter((path) => /content|page|download/.test(path))).toEqual([]);
});

it('a review goes from a link that could not be mailed, over a comment whose answer is lost, to its end', async () => {
  const { standIn, id, user, press } = await open(/Mutual NDA/);
  await press('Details');
  await press('Ask for review');
  await user.type(screen.getByLabelText('Emails'), 'noor{Enter}');
  await within(screen.getByRole('dialog', { name: 'Ask for review' })).findByText(/not a valid email address/);
  await user.keyboard('@mail.invalid{Enter}');
  await screen.findByText('Email could not be sent. Copy this link and send it to noor@mail.invalid yourself.');
  await press('Done');
  await screen.findByRole('tab', { name: 'Review' });

  const comments = `POST /api/files/${id}/negotiate/comments`;
  await user.type(screen.getByLabelText('Comment for the reviewer'), 'See clause 3');
  await press(/^Activity/, 'tab');
  await press('Review', 'tab');
  standIn.next(comments, { status: 409, detail: 'Not now.' });
  await press('Post comment');
  await within(screen.getByRole('dialog', { name: /details$/ })).findByText('Not now.');
  standIn.next(comments, 'lost');
  await press('Post comment');
  await screen.findByRole('tab', { name: /^Review ?1/ });
  await waitFor(() => expect(screen.getByLabelText<HTMLTextAreaElement>('Comment for the reviewer').value).toBe(''));

  await user.upload(screen.getByLabelText('Upload new version', { selector: 'input' }), new File(['x'], 'NDA 2.pdf'));
  await screen.findByText('Version 2');
  await press('Accept');
  await screen.findByText('Agreement accepted. You can send it for e-signature when ready.');
  expect(screen.queryByLabelText('Comment for the reviewer')).toBeNull();
  await press('End review');
  await screen.findByText('Review ended');
  expect(screen.queryByRole('tab', { name: /^Review/ })).toBeNull();
});

/** The other side uploads a draft. */
async function uploadDraft({ messages }: StandIn) {
  const link = new URL(messages.at(-1)?.content ?? '').pathname.replace('negotiate', 'negotiate-links');
  const upload = new FormData();
  upload.append('upload', new File(['x'], 'NDA by Noor.docx'));
  await fetch(`${link}/files`, { method: 'POST', body: upload });
  return link;
}

async function expectSent(filename: string, getToken: TokenGetter) {
  const file = (await listDocuments(getToken)).find((one) => one.filename === filename);
  expect(requestSignature).toHaveBeenCalledExactlyOnceWith({ fileIds: [file?.id] });
}

it('only a draft that was shown is accepted, and that one is signed', async () => {
  const { standIn, getToken, asked, press, user } = await open(/Mutual NDA/);
  await press('Details');
  await press('Ask for review');
  await user.type(screen.getByLabelText('Emails'), 'noor@x.co{Enter}');
  await press('Done');
  await screen.findByText('Waiting on them');
  const link = await uploadDraft(standIn);
  await press('Accept');
  await screen.findByText(/^There is a newer draft of this agreement\./);

  await fetch(`${link}/accept`, { method: 'POST', body: '{}' });
  const answer = deferred();
  standIn.next('GET /api/files/library', { after: answer.promise });
  await press('Refresh');
  await waitFor(() => expect(asked.at(-1)).toBe('/files/library'));
  expect(screen.queryByText('Accepted')).toBeNull();
  answer.resolve();
  await screen.findByText('Accepted');
  await press('Send for e-signature');
  await expectSent('NDA by Noor.docx', getToken);
});

it('a page that was opened from an old list goes on to the accepted draft', async () => {
  const { getToken, press } = await open(/Mutual NDA/, async (id, token, standIn) => {
    await startNegotiate(id, { email: 'noor@x.co', name: '', message: '', subject: '', notify: true }, token);
    await fetch(`${await uploadDraft(standIn)}/accept`, { method: 'POST', body: '{}' });
  });
  await press('Details');
  await screen.findByText('Accepted');
  await press('Send for e-signature');
  await expectSent('NDA by Noor.docx', getToken);
  await press(/^Versions/, 'tab');
  await press(/^Version 1/);
  // An older version that the person has chosen stays open.
  await screen.findByRole('tab', { name: 'Review', selected: true });
  expect(told.filter((step) => step !== 'reload')).toEqual(['open version 2', 'open version 1']);
});

it('a review that waits for us opens its tab, and the key points come from the text', async () => {
  const { press } = await open(/Berth map agreement/);
  await press('Details');
  await screen.findByText('Their turn is done');
  await press('Key points', 'tab');
  await screen.findByText('$3,000 in all');
  await press('Show more');
  await press(/^Activity/, 'tab');
  await press('Key points', 'tab');
  await press('Show less');
});
