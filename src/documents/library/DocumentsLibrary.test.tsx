import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type ComponentProps, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { libraryDocument as doc } from '../../../tests/library-document';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { RequestSignatureContext } from '../../esign/signature-contexts';
import type { LibraryDocument } from '../../files/file-api';
import { DocumentsLibrary } from './DocumentsLibrary';

type DetailProps = {
  document: LibraryDocument;
  backLabel: string;
  onBack: () => void;
  onOpened: (version: LibraryDocument) => void;
};

vi.mock('../detail/DocumentDetail', () => ({
  DocumentDetail: ({ document, backLabel, onBack, onOpened }: DetailProps) => (
    <>
      <button type="button" onClick={onBack}>
        {document.filename} back to {backLabel}
      </button>
      <button type="button" onClick={() => onOpened({ ...document, id: 3, filename: 'First.pdf', version_number: 1 })}>
        Open version 1
      </button>
    </>
  ),
}));

vi.mock('../new/NewDocumentAssistant', () => ({
  NewDocumentAssistant: ({ onDone }: { onDone: (stored: LibraryDocument) => void }) => (
    <button type="button" onClick={() => onDone(doc({ id: 30 }))}>
      Store File 30.pdf
    </button>
  ),
}));

const ARVIK = {
  purpose: 'contract',
  subject_type: 'company',
  subject_id: 12,
  subject_label: 'Arvik',
  subject_kind: 'Client',
} as const;
const PACK = { signature_batch_id: 5, signature_batch_name: 'Pack', signature_batch_visibility: 'private' };
const member = (id: number, display_name: string) => ({
  id,
  display_name,
  email: '',
  role: 'Business',
  status: 'active',
});

let documents: LibraryDocument[];
let writes: string[];
/** How often the library was asked for its documents. */
let reads: number;
/** Requests that fail the next time. */
let refused: Set<string>;
/** What the server tells besides, by path. */
let told: Record<string, unknown>;
const requestSignature = vi.fn();

beforeEach(() => {
  documents = [doc({ id: 1, ...PACK }), doc({ id: 2, ...PACK }), doc({ id: 9, version_group_id: 3, ...ARVIK })];
  writes = [];
  reads = 0;
  refused = new Set();
  told = {};
  requestSignature.mockClear();
  vi.stubGlobal('fetch', async (path: string, { method = 'GET' }: RequestInit = {}) => {
    if (refused.delete(path)) return Response.json({ detail: 'Not now.' }, { status: 409 });
    if (path in told) return Response.json(told[path]);
    if (path === '/files/library') reads++;
    if (method !== 'GET') writes.push(`${method} ${path}`);
    if (method === 'DELETE') documents = documents.filter(({ id }) => path !== `/files/${id}`);
    if (path.endsWith('/sharing')) return Response.json({ access: [{ user_id: 2, name: 'Bo', role: 'Access' }] });
    if (path === '/files/5/versions') return Response.json([{ id: 9 }, { id: 5 }, { id: 3 }]);
    if (path.endsWith('/versions')) return Response.json([]);
    const answers: Record<string, unknown> = {
      '/files/library': documents,
      '/members': [member(1, 'Ana'), member(2, 'Bo')],
      '/companies': [{ id: 12, name: 'Arvik' }],
      '/invoices': [
        { id: 1, number: 'INV-7', company_name: 'Arvik', total: 10 },
        { id: 2, number: null, company_name: 'Arvik', total: 3000, billing_event_label: 'Kickoff' },
      ],
    };
    return Response.json(answers[path] ?? {});
  });
});
afterEach(() => vi.unstubAllGlobals());

const session = {
  me: { user: { id: 1, role: 'Administrator' } },
  getToken: async () => 't',
} as unknown as AuthContextValue;

function Page(props: ComponentProps<typeof DocumentsLibrary>) {
  const [openDocId, onOpenDocId] = useState(props.openDocId);
  return (
    <AuthContext value={session}>
      <RequestSignatureContext value={requestSignature}>
        <main>
          <DocumentsLibrary {...props} openDocId={openDocId} onOpenDocId={onOpenDocId} />
        </main>
      </RequestSignatureContext>
    </AuthContext>
  );
}

const click = async (name: string | RegExp, role = 'button') =>
  userEvent.click(await screen.findByRole(role, { name }));

it('returns from a document to its folder and row, and to the root when the folder is emptied', async () => {
  vi.stubGlobal('confirm', () => true);
  render(<Page />);
  await click('Open folder Arvik', 'row');
  await click('File 9.pdf');
  await click('File 9.pdf back to Documents');
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'File 9.pdf' }));
  expect(within(screen.getByRole('navigation', { name: 'Folder' })).getByText('Arvik')).toBeTruthy();

  await click('More actions for File 9.pdf');
  await click('Delete', 'menuitem');
  await screen.findByText('File 1.pdf');
  expect(screen.queryByText('Arvik')).toBeNull();
});

it('tells a failed load from a missing document, and finds a document by its first version', async () => {
  refused.add('/files/library');
  const { unmount } = render(<Page openDocId={3} />);
  await screen.findByText('Not now.');
  expect(screen.queryByText(/isn't available/)).toBeNull();
  await click('Try again');
  await screen.findByText('File 9.pdf back to Documents');
  unmount();

  const { rerender } = render(<Page openDocId={4} />);
  await screen.findByText(/isn't available/);
  documents.push(doc({ id: 4 }));
  rerender(<Page openDocId={4} reloadKey={1} />);
  await screen.findByText('File 4.pdf back to Documents');
});

it('finds a document by a version between its first and its newest', async () => {
  refused.add('/files/5/versions');
  render(<Page openDocId={5} />);
  await screen.findByText('Not now.');
  await click('Try again');
  await click('File 9.pdf back to Documents');
  await screen.findByText('File 1.pdf');
});

it.each([
  ['its own address', 9],
  ['the address of its first version', 3],
])('keeps a document that was opened by %s when somebody stores a new version of it', async (_, openDocId) => {
  const { rerender } = render(<Page openDocId={openDocId} />);
  await screen.findByText('File 9.pdf back to Documents');
  documents = [doc({ id: 10, version_number: 3, version_group_id: 3, ...ARVIK })];
  rerender(<Page openDocId={openDocId} reloadKey={1} />);
  await waitFor(() => expect(reads).toBe(2));
  await act(async () => {});
  screen.getByText('File 9.pdf back to Documents');
});

it('lists the newest version, whichever was opened last', async () => {
  documents = [doc({ id: 1 }), doc({ id: 9, version_number: 2, version_group_id: 3 }), doc({ id: 2 })];
  render(<Page />);
  await click('File 9.pdf');
  await click('Open version 1');
  await click('First.pdf back to Documents');
  await screen.findByRole('button', { name: 'File 9.pdf' });
  expect(screen.queryByRole('button', { name: 'First.pdf' })).toBeNull();
});

it('opens a document that a notice names and that is newer than the list', async () => {
  const library = (openDocId: number | null) => (
    <AuthContext value={session}>
      <DocumentsLibrary openDocId={openDocId} onOpenDocId={vi.fn()} />
    </AuthContext>
  );
  const { rerender } = render(library(null));
  await screen.findByText('File 1.pdf');
  documents.push(doc({ id: 20 }));
  rerender(library(20));
  await screen.findByText('File 20.pdf back to Documents');
  rerender(library(21));
  await screen.findByText(/isn't available/);
  expect(reads).toBe(3);
});

it('keeps a document that was just created until a list has held it, and says when it is deleted then', async () => {
  const { rerender } = render(<Page />);
  const listNow = async (reloadKey: number) => {
    const before = reads;
    rerender(<Page reloadKey={reloadKey} />);
    await waitFor(() => expect(reads).toBeGreaterThan(before));
    await act(async () => {});
  };
  await click('New document');
  await click('Store File 30.pdf');
  await listNow(1);
  screen.getByText('File 30.pdf back to Documents');
  documents.push(doc({ id: 30 }));
  await listNow(2);
  documents.pop();
  rerender(<Page reloadKey={3} />);
  await screen.findByText(/isn't available/);
});

it('lists a document that was just created, also if the server lists it only a moment later', async () => {
  told = { '/files/30/versions': [doc({ id: 30 })] };
  render(<Page />);
  await click('New document');
  await click('Store File 30.pdf');
  await waitFor(() => expect(reads).toBe(3));
  documents.push(doc({ id: 30 }));
  await click('File 30.pdf back to Documents');
  await screen.findByRole('button', { name: 'File 30.pdf' }, { timeout: 3000 });
  screen.getByRole('button', { name: 'File 2.pdf' });
});

it.each([
  ['document', []],
  ['version', [doc({ id: 39, version_group_id: 39 })]],
])('opens a %s that the server has stored, but lists only a moment later', async (_, earlier) => {
  const stored = doc({ id: 40, version_group_id: 39, version_number: 2 });
  told = { '/files/40/versions': [stored, ...earlier] };
  documents = earlier;
  render(<Page openDocId={40} />);
  await waitFor(() => expect(reads).toBe(2));
  await screen.findByText('Loading document…');
  documents = [stored];
  await screen.findByText('File 40.pdf back to Documents');
});

it('draws twenty rows at a time, and starts again for a search through all folders', async () => {
  documents = Array.from({ length: 10_000 }, (_, at) => doc({ id: at + 1, ...(at >= 100 && ARVIK) }));
  render(<Page />);
  await screen.findByText('File 1.pdf');
  const rows = () => document.querySelectorAll('tbody tr').length;
  expect(rows()).toBe(20);
  await act(async () => {});
  fireEvent.scroll(screen.getByRole('main'));
  expect(rows()).toBe(40);
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: 'arvik' } });
  expect(rows()).toBe(20);
  expect(screen.getByText('File 101.pdf')).toBeTruthy();
  await click('Open folder Arvik', 'row');
  expect(screen.getByRole<HTMLInputElement>('searchbox').value).toBe('');
});

it('sends a private batch again with its sharing, and asks for it when it cannot be read', async () => {
  render(<Page />);
  await click('Select File 1.pdf', 'checkbox');
  await click('Select File 2.pdf', 'checkbox');
  await click('Send for e-signature');
  const sent = { fileIds: [1, 2], batchName: 'Pack', visibility: 'private' };
  await waitFor(() => expect(requestSignature.mock.calls).toMatchObject([[{ ...sent, access: [{ userId: '2' }] }]]));

  refused.add('/signature-requests/5/sharing');
  await click('Select File 1.pdf', 'checkbox');
  await click('Select File 2.pdf', 'checkbox');
  await click('Send for e-signature');
  await screen.findByText('Choose at least one teammate to share with.');
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Continue' }).disabled).toBe(true);
  await click(/Bo/, 'checkbox');
  await click('Continue');
  expect(requestSignature.mock.calls[1]).toMatchObject([{ ...sent, access: [{ userId: '1' }, { userId: '2' }] }]);
});

it.each([
  { who: 'everybody', sharing: { visibility: 'public' }, sent: { visibility: 'public' } },
  {
    who: 'the person alone',
    sharing: { visibility: 'private', owner_user_id: 1 },
    sent: { visibility: 'private', access: [{ userId: '1' }] },
  },
  {
    who: 'the person and a colleague',
    sharing: { visibility: 'private', owner_user_id: 1, access: [{ user_id: 2, name: 'Bo', role: 'Access' }] },
    sent: { visibility: 'private', access: [{ userId: '1' }, { userId: '2' }] },
  },
])('a document that was sent to $who is offered to them again', async ({ sharing, sent }) => {
  documents = [doc({ id: 9, signature_status: 'signed' })];
  told = {
    '/files/9/versions': documents,
    '/files/9/signature': { request_id: 5, status: 'signed' },
    '/signature-requests/5/sharing': sharing,
  };
  render(<Page />);
  await click('Select File 9.pdf', 'checkbox');
  await click('Send for e-signature');
  await click('Continue');
  expect(requestSignature.mock.lastCall).toMatchObject([{ fileIds: [9], ...sent }]);
});

it('offers documents that were sent to different people only to those who may open all of them', async () => {
  const grant = (user_id: number, name: string) => ({ user_id, name, role: 'Access' });
  const sharings = [
    { visibility: 'public' },
    { visibility: 'private', owner_user_id: 1, access: [grant(2, 'Bo'), grant(3, 'Cy')] },
    { visibility: 'private', owner_user_id: 1, access: [grant(2, 'Bo')] },
  ];
  documents = sharings.map((_, at) => doc({ id: at + 1, signature_status: 'signed' }));
  told = { '/members': [member(1, 'Ana'), member(2, 'Bo'), member(3, 'Cy')] };
  for (const [at, sharing] of sharings.entries()) {
    told[`/files/${at + 1}/versions`] = [documents[at]];
    told[`/files/${at + 1}/signature`] = { request_id: at + 1, status: 'signed' };
    told[`/signature-requests/${at + 1}/sharing`] = sharing;
  }
  render(<Page />);
  for (const { filename } of documents) await click(`Select ${filename}`, 'checkbox');
  await click('Send for e-signature');
  await click('Continue');
  const access = [{ userId: '1' }, { userId: '2' }];
  expect(requestSignature.mock.lastCall).toMatchObject([{ fileIds: [1, 2, 3], visibility: 'private', access }]);
});

it('calls no document public only because its batch is: it may have been sent privately since', async () => {
  documents = [doc({ document_batch_id: 4, document_batch_name: 'Papers', document_batch_visibility: 'public' })];
  render(<Page />);
  await click('Select File 1.pdf', 'checkbox');
  await click('Send for e-signature');
  expect(requestSignature.mock.lastCall).toEqual([{ fileIds: [1], batchName: 'Papers' }]);
});

it('links the loose documents of a batch, and after a failure only those that are left', async () => {
  const later = { signature_batch_id: 6, signature_batch_name: 'Later pack', last_activity_at: '2026-02-01' };
  documents.push(doc({ id: 4, ...PACK, ...ARVIK }), doc({ id: 5, ...later }));
  render(<Page />);
  await click(/E-signature history/, 'tab');
  await click('More actions for Pack');
  await click('Open', 'menuitem');
  await click('File 2.pdf');
  await click('File 2.pdf back to Pack');

  await click('Connect');
  const dialog = within(screen.getByRole('dialog', { name: 'Connect documents' }));
  dialog.getByText('Connect 2 documents');
  await userEvent.click(await dialog.findByText('Choose…'));
  await click('Arvik', 'option');
  refused.add('/files/2/attach');
  await userEvent.click(dialog.getByRole('button', { name: 'Connect' }));
  await dialog.findByText('Not now.');
  await userEvent.click(dialog.getByRole('button', { name: 'Connect' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(writes).toEqual(['POST /files/1/attach', 'POST /files/2/attach']);
});

it('tells the drafts of one client apart by milestone and amount', async () => {
  documents = [doc()];
  render(<Page />);
  await click('+ Link to contact');
  await userEvent.click(await screen.findByText('Choose…'));
  await click('Arvik', 'option');
  await click('Invoice');
  // The client's id must not be taken for an invoice's.
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Connect' }).disabled).toBe(true);
  await userEvent.click(await screen.findByText('Choose…'));
  const names = (await screen.findAllByRole('option')).map((option) => option.textContent);
  expect(names).toEqual(['INV-7 — Arvik', 'Draft — Arvik — Kickoff — $3,000.00']);
});

it('offers to delete a document only to those who may', async () => {
  documents = [doc({ can_delete: false })];
  render(<Page />);
  await click(/^More actions for/);
  expect(screen.getAllByRole('menuitem').map(({ textContent }) => textContent)).toEqual(['Open', 'Download']);
});
