/*
 * Runs the documents panel with its real hook against a stubbed `fetch`, so that each test covers
 * the path from the server's answers to the text on the screen. The stubs tell the requests apart
 * by method and path: one with `subject_type=work` asks for the files of a project. `Panel` joins
 * the hook and the component for all the tests.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { libraryDocument } from '../../../tests/library-document';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { RequestSignatureContext } from '../../esign/signature-contexts';
import { CompanyDocumentsPanel } from './CompanyDocumentsPanel';
import { useCompanyDocuments } from './use-company-documents';

// The tests replace the global `fetch`, which would otherwise leak into the next one.
afterEach(() => vi.unstubAllGlobals());

/**
 * Only a part of the context value is filled in, hence the cast through `unknown`.
 */
const session = {
  me: { user: { id: 1, permissions: ['view_sensitive_documents'] } },
  getToken: async () => 't',
} as unknown as AuthContextValue;

function Panel() {
  const documents = useCompanyDocuments({ companyId: 1, workIds: [2], hasChecklist: false });
  return <CompanyDocumentsPanel companyId={1} documents={documents} canManage />;
}

it.each([false, true])('"Mark sensitive" marks the copy at a project too (refused at first: %s)', async (isRefused) => {
  // Two files with different ids share one name: 7 belongs to the company, 8 to its project.
  const contract = libraryDocument({ id: 7, filename: 'Contract.pdf' });
  const copy = { ...contract, id: 8, purpose: 'work_contract' as const };
  let refusals = isRefused ? 1 : 0;
  vi.stubGlobal('fetch', async (path: string, { method }: RequestInit = {}) => {
    if (method !== 'PUT') return Response.json([path.includes('subject_type=work') ? copy : contract]);
    const file = path === '/files/8/sensitive' ? copy : contract;
    // The order of the two conditions matters: a request for file 7 must not use up the refusal.
    // With `refusals` at 1, the first request for file 8 gets a 409 and leaves 0, and the next one
    // passes.
    if (file === copy && refusals-- > 0) return Response.json({ detail: 'Not now.' }, { status: 409 });
    // The stub changes the objects themselves, so a later load of the lists returns the new mark.
    file.sensitive = true;
    return Response.json(file);
  });
  render(
    <AuthContext value={session}>
      <Panel />
    </AuthContext>,
  );
  const markFirst = async () => {
    const [menu] = await screen.findAllByRole('button', { name: 'More actions for Contract.pdf' });
    await userEvent.click(menu as HTMLElement);
    await userEvent.click(await screen.findByRole('menuitem', { name: 'Mark sensitive' }));
  };
  const areMarked = () => screen.getAllByRole('listitem').map((row) => row.textContent?.includes('Sensitive'));

  await markFirst();
  if (isRefused) {
    expect((await screen.findByRole('alert')).textContent).toMatch(/^A copy of .* could not be marked.* Not now\.$/);
    // After the refusal the files differ and take a row each. The unmarked row is the copy, and it
    // stands first, so the second `markFirst` acts on it.
    await waitFor(() => expect(areMarked()).toEqual([false, true]));
    await markFirst();
  }
  // Now a single row stands for both files. It can't show whether the copy was marked too, so the
  // object is checked as well.
  await waitFor(() => expect(areMarked()).toEqual([true]));
  expect(copy.sensitive).toBe(true);
});

it('sends the ticked documents for signing', async () => {
  // Every request gets the same files 7 and 8. `findByRole` fails on two matches, so the test also
  // needs each file to be listed once.
  vi.stubGlobal('fetch', async () => Response.json([7, 8].map((id) => libraryDocument({ id, filename: `${id}.pdf` }))));
  const requestSignature = vi.fn();
  render(
    <AuthContext value={session}>
      <RequestSignatureContext value={requestSignature}>
        <Panel />
      </RequestSignatureContext>
    </AuthContext>,
  );
  await userEvent.click(await screen.findByRole('checkbox', { name: 'Select 8.pdf' }));
  await userEvent.click(screen.getByRole('button', { name: 'Send for e-signature' }));
  expect(requestSignature).toHaveBeenCalledExactlyOnceWith({ fileIds: [8] });
});

// A 500 counts as a failure, while a 403 counts as a project without files and leads to the text
// of the empty list.
it.each([
  [500, 'The documents could not be loaded'],
  [403, 'Contracts and other files for this client will appear here.'],
])('when the files of a project are refused with %i, it reads "%s"', async (status, text) => {
  vi.stubGlobal('fetch', async (path: string) =>
    path.includes('subject_type=work') ? Response.json({}, { status }) : Response.json([]),
  );
  render(
    <AuthContext value={session}>
      <Panel />
    </AuthContext>,
  );
  await screen.findByText(text);
});
