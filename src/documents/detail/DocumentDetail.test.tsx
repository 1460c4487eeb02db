import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { libraryDocument } from '../../../tests/library-document';
import { fakeOfficeEditor } from '../../../tests/office-editor';
import { openDocument, requestSignature, tellOfSigning, told } from '../../../tests/open-document';
import { askToSign, signAs } from '../../../tests/signing';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { fileSignature } from '../../esign/signature-api';
import type { FileSignature } from '../../esign/signature-records';
import { listDocuments, listFileVersions, type StoredFile, uploadFile } from '../../files/file-api';
import { newVersionOf } from '../../files/stored-file';
import type { Load } from '../../kit/use-load';
import { ActionColumn } from './ActionColumn';
import { DocumentPreview } from './DocumentPreview';
import { editorFor } from './document-facts';
import { FileView } from './FileView';
import type { DetailActions } from './use-document-actions';
import { listVersionsAndComments } from './versions';

afterEach(() => vi.unstubAllGlobals());

it.each([
  { filename: 'a.PDF', sensitive: false, status: undefined, readiness: 'no_permission', editor: 'pdf' },
  { filename: 'a.pdf', sensitive: true, status: undefined, readiness: 'ready', editor: 'pdf' },
  { filename: 'a.pdf', sensitive: true, status: undefined, readiness: 'verify', editor: null },
  { filename: 'a.pdf', sensitive: false, status: 'voided', readiness: 'ready', editor: null },
  { filename: 'a.doc', sensitive: false, status: 'signed', readiness: 'ready', editor: 'office' },
  { filename: 'a.docx', sensitive: true, status: undefined, readiness: 'ready', editor: null },
  { filename: 'a.png', sensitive: false, status: undefined, readiness: 'ready', editor: null },
] as const)(
  '$filename, sensitive: $sensitive, $status, $readiness is edited with: $editor',
  ({ filename, sensitive, status, readiness, editor }) => {
    expect(editorFor({ filename, content_type: '', sensitive }, status, readiness)).toBe(editor);
  },
);

it('a comment that failed stays typed, and is still there on the next version', async () => {
  const { standIn, id, user, press } = await openDocument(/colours/);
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
  const { standIn, press, user } = await openDocument(/colours/);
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
  const { user, press } = await openDocument(/colours/);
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
  const { press } = await openDocument(/Mutual NDA/);
  await press('Edit');
  await screen.findByText(/^Online Word editing needs the document editor/);
  await press('Details');
  await press('Void');
  await waitFor(() => expect(screen.queryByText('Edit')).toBeNull());
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Send for e-signature' }).disabled).toBe(true);
});

it('a document of a private batch is sent with that sharing, and not while it can’t be read', async () => {
  const { standIn, id, batchId, press } = await openDocument(/Berth map agreement/);
  standIn.next(`/api/files/batches/${batchId}`, { status: 500, detail: 'Out of order.' });
  await press('Details');
  await press('Send for e-signature');
  await screen.findByText('Out of order.');
  expect(requestSignature).not.toHaveBeenCalled();
  await press('Send for e-signature');
  await waitFor(() => expect(requestSignature).toHaveBeenCalledOnce());
  const access = expect.arrayContaining([expect.objectContaining({ name: 'Bea Lindt' })]);
  const intent = {
    fileIds: [id],
    isVersionChosen: false,
    batchName: 'Sorrelby Marina papers',
    visibility: 'private',
    access,
  };
  expect(requestSignature).toHaveBeenCalledWith(intent);
});

it('nothing of a sensitive document is fetched while it is locked', async () => {
  const { asked, press } = await openDocument(/W-9/);
  await press('Details');
  await screen.findByText('Uploaded');
  expect(asked.filter((path) => /content|page|download/.test(path))).toEqual([]);
});

it('a signed copy with a bank account number is closed to those who may not see it', async () => {
  const signing = { value: { status: 'signed', sensitive: true } } as Load<FileSignature | null>;
  render(
    <AuthContext value={{ me: null, getToken: null } as unknown as AuthContextValue}>
      <DocumentPreview
        document={libraryDocument({ filename: 'Pay slips.zip', content_type: '' })}
        status="signed"
        signing={signing}
        editorOn={false}
        isEditing={false}
        actions={{} as DetailActions}
      />
    </AuthContext>,
  );
  fireEvent.click(screen.getByText('After signing'));
  await screen.findByText(/^The signed copy holds a taxpayer or bank account number/);
});

it('a sensitive Word file is not handed to the document server', async () => {
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (path: string) => {
    asked.push(path);
    return Response.json({ detail: 'Not now.' }, { status: 409 });
  });
  const file = libraryDocument({ filename: 'Payroll.docx', sensitive: true });
  render(
    <AuthContext value={{ getToken: async () => 'token' } as unknown as AuthContextValue}>
      <FileView document={file} editorOn isEditing={false} onError={() => {}} />
    </AuthContext>,
  );
  await screen.findByText(/You can still download Payroll\.docx/);
  expect(asked.filter((path) => path.includes('editor-config'))).toEqual([]);
});

it('the comments on all versions stand together, oldest first', async () => {
  const comments = { 2: [{ id: 8, at: '2026-02' }], 1: [{ id: 7, at: '2026-01' }] };
  vi.stubGlobal('fetch', async (path: string) =>
    Response.json(path.endsWith('/versions') ? [{ id: 2 }, { id: 1 }] : comments[path === '/files/1/comments' ? 1 : 2]),
  );
  const history = await listVersionsAndComments(2, async () => 'token');
  expect(history.comments.map(({ id }) => id)).toEqual([7, 8]);
});

it.each([true, false])('whether a document is offered for deletion to somebody who may delete it: %s', (can_delete) => {
  render(
    <AuthContext value={{ me: null } as unknown as AuthContextValue}>
      <ActionColumn
        document={libraryDocument({ can_delete })}
        actions={{} as DetailActions}
        isVoided={false}
        deleting={false}
        hasNewer={false}
        hasReview={false}
        onReview={() => {}}
        onConnect={() => {}}
      />
    </AuthContext>,
  );
  expect(screen.queryByRole('button', { name: 'Delete' }) !== null).toBe(can_delete);
});

it('a document is not voided that has been signed since it was opened, until the page has shown that', async () => {
  const { standIn, id, getToken, press } = await openDocument(/Mutual NDA/, (fileId, token) =>
    askToSign(fileId, ['kim@x.co'], token),
  );
  await press('Details');
  await screen.findByText('Sent — awaiting signature');
  await signAs('kim@x.co', standIn);
  await press('Void');
  await screen.findByText('The signing of this document has changed since you opened it. Look at it again.');
  expect(await fileSignature(id, getToken)).toMatchObject({ status: 'signed' });
  await press('Void');
  await screen.findAllByText('Voided');
});

it('a page is not covered over a colleague’s newer version, and the boxes stay', async () => {
  const { getToken, press } = await openDocument(/Berth map agreement/);
  await press('Edit');
  const sheet = (await screen.findByAltText('Page 1')).parentElement as HTMLElement;
  vi.spyOn(sheet, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 200, 400));
  fireEvent.pointerDown(sheet, { clientX: 100, clientY: 100 });
  fireEvent.pointerMove(sheet, { clientX: 150, clientY: 200, buttons: 1 });
  fireEvent.pointerUp(sheet);
  const [file] = (await listDocuments(getToken)).filter(({ filename }) => /Berth map agreement/.test(filename));
  await uploadFile(new File(['%PDF'], 'Covered.pdf'), newVersionOf(file as StoredFile), getToken);
  await press('Save');
  await screen.findByText(/^This document has a newer version now/);
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Clear all' }).disabled).toBe(false);
  expect(await listFileVersions(file?.id ?? 0, getToken)).toHaveLength(2);
});

it('the page of a new version names the one that is out for signature, and leads there', async () => {
  const { press, user } = await openDocument(/Mutual NDA/, (id, token) => askToSign(id, ['kim@x.co'], token));
  await press('Details');
  await press(/^Versions/, 'tab');
  await user.upload(screen.getByLabelText('Upload new version'), new File(['x'], 'NDA 2.docx'));
  await press('Version 1: Awaiting signature');
  await screen.findByRole('heading', { name: /Mutual NDA/ });
  expect(screen.queryByText(/^Version \d: /)).toBeNull();
});

it('the page of an older version tells that it was signed, and offers the signed copy', async () => {
  const { standIn, press, user } = await openDocument(/Mutual NDA/, (id, token) => askToSign(id, ['kim@x.co'], token));
  await press('Details');
  await press(/^Versions/, 'tab');
  await user.upload(screen.getByLabelText('Upload new version'), new File(['x'], 'NDA 2.docx'));
  await press('Version 1: Awaiting signature');
  await screen.findByRole('heading', { name: /Mutual NDA/ });
  await signAs('kim@x.co', standIn);
  act(tellOfSigning);
  await waitFor(() => expect(screen.queryByText('Awaiting signature')).toBeNull());
  await press('Download');
  await screen.findByRole('dialog', { name: /^Download/ });
});

it('a new version goes over a colleague’s only after that one was shown', async () => {
  const { id, getToken, press, user } = await openDocument(/colours/);
  await press('Details');
  await press(/^Versions/, 'tab');
  await screen.findByRole('button', { name: /^Version 1/ });
  const [file] = await listFileVersions(id, getToken);
  await uploadFile(new File(['x'], 'Theirs.png'), newVersionOf(file as StoredFile), getToken);
  const upload = () => user.upload(screen.getByLabelText('Upload new version'), new File(['y'], 'Ours.png'));
  await upload();
  await screen.findByText('This document has changed since you opened it. Look at it again.');
  await screen.findByRole('button', { name: /^Version 2/ });
  await upload();
  await screen.findByRole('button', { name: /^Version 3/ });
});

it('a signed document whose signing can’t be read is not called unsent', async () => {
  const { press } = await openDocument(/Marrowick Hotels master/, async (id, _, standIn) => {
    standIn.next(`GET /api/files/${id}/signature`, { status: 500 });
  });
  await press('After signing');
  await screen.findByText('The signed copy could not be loaded');
  await press('Try again');
  await screen.findByAltText('Page 1 of the signed copy');
});

it('after an edit of an older version, the page waits for what was edited', async () => {
  fakeOfficeEditor();
  const { id, getToken, asked, press, user } = await openDocument(/Mutual NDA/, undefined, true);
  await press('Details');
  await press(/^Versions/, 'tab');
  const upload = screen.getByLabelText('Upload new version');
  await user.upload(upload, new File(['x'], 'NDA 2.docx'));
  await screen.findByRole('button', { name: /^Version 2/, current: true });
  await press(/^Version 1/);
  await screen.findByRole('button', { name: /^Version 1/, current: true });
  await press('Edit');
  await screen.findByText('Edits save when you click Done');
  told.length = 0;
  asked.length = 0;
  await press('Done');
  await waitFor(() => expect(asked).toContainEqual(expect.stringMatching(/\/versions$/)));
  const [newest] = await listFileVersions(id, getToken);
  await uploadFile(new File(['y'], 'Edited.docx'), newVersionOf(newest as StoredFile), getToken);
  await waitFor(() => expect(told[0]).toBe('open version 3'));
});
