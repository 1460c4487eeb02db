import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { type LibraryDocument, listDocuments } from '../../files/file-api';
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

function Library({ first }: { first?: LibraryDocument }) {
  const [document, onOpened] = useState(first);
  const ignored = { onBack() {}, onConnected() {}, onRefreshList() {}, onDelete() {} };
  return document && <DocumentDetail {...{ document, onOpened }} {...ignored} />;
}

async function open(name: RegExp) {
  const standIn = createStandIn();
  const asked: string[] = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    asked.push(path);
    return standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  const first = (await listDocuments(getToken)).find(({ filename }) => name.test(filename));
  render(
    <AuthContext value={{ getToken, me: await getMe() } as unknown as AuthContextValue}>
      <Library first={first} />
    </AuthContext>,
  );
  const user = userEvent.setup();
  const press = async (label: string | RegExp, role = 'button') =>
    user.click(await screen.findByRole(role, { name: label }));
  return { standIn, id: first?.id, asked, user, press };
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

it('a Word file explains a missing editor, and once void can be neither edited nor sent', async () => {
  const { press } = await open(/Mutual NDA/);
  await press('Edit');
  await screen.findByText(/^Online Word editing needs the document editor/);
  await press('Details');
  await press('Void');
  await waitFor(() => expect(screen.queryByText('Edit')).toBeNull());
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Send for e-signature' }).disabled).toBe(true);
});

it('nothing of a sensitive document is fetched while it is locked', async () => {
  const { asked, press } = await open(/W-9/);
  await press('Details');
  await screen.findByText('Uploaded');
  expect(asked.filter((path) => /content|page|download/.test(path))).toEqual([]);
});
