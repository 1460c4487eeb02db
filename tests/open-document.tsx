// Opens a document's page from a list of documents, beside the questions that it asks.
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../src/auth/AuthProvider';
import { DocumentDetail } from '../src/documents/detail/DocumentDetail';
import { RequestSignatureContext, SignatureRevisionContext } from '../src/esign/signature-contexts';
import { type LibraryDocument, listDocuments } from '../src/files/file-api';
import { ConfirmHost } from '../src/kit/pop-ups/ConfirmHost';
import type { TokenGetter } from '../src/lib/requests/api';
import { createStandIn } from '../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from './session';

export type StandIn = ReturnType<typeof createStandIn>;

/** What the page told the library, in order. */
export let told: string[];
export const requestSignature = vi.fn();

/** Tells the page that a document was signed or answered somewhere. */
export let tellOfSigning: () => void;

/**
 * Plays the list around the page: it holds which version is open and hands a new one down when the
 * page reports it. With no document it renders nothing, so a name that matched no file shows up as
 * a failed search on the screen.
 */
function Library({ first, editorOn }: { first?: LibraryDocument; editorOn: boolean }) {
  const [document, setDocument] = useState(first);
  const [revision, setRevision] = useState(0);
  // Set at each render, so it can be called only after the page was opened. Counting up from the
  // latest value makes two calls in a row give two new revisions.
  tellOfSigning = () => setRevision((now) => now + 1);
  const onOpened = (opened: LibraryDocument) => {
    // Opening the second version adds "open version 2", which lets a test compare the order of
    // openings and reloads in one list.
    told.push(`open version ${opened.version_number}`);
    setDocument(opened);
  };
  const onRefreshList = () => void told.push('reload');
  const ignored = { onBack() {}, onConnected() {}, onDelete() {} };
  return (
    document && (
      <SignatureRevisionContext value={revision}>
        <DocumentDetail
          document={document}
          editorOn={editorOn}
          onOpened={onOpened}
          onRefreshList={onRefreshList}
          {...ignored}
        />
      </SignatureRevisionContext>
    )
  );
}

/** `meanwhile` runs after the list was loaded. The test file must take back its stubs. */
export async function openDocument(
  name: RegExp,
  meanwhile?: (id: number, getToken: TokenGetter, standIn: StandIn) => Promise<unknown>,
  editorOn = false,
) {
  // A new array, not an emptied one: a test must read `told` after opening the document, as an
  // array that it took earlier gets no more entries.
  told = [];
  requestSignature.mockClear();
  const standIn = createStandIn();
  const asked: string[] = [];
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    asked.push(path);
    return standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask));
  });
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  // The first file whose name matches is taken. What `meanwhile` then changes on the server is
  // missing from this copy, so the page starts with an outdated document and has to find out by
  // itself.
  const first = (await listDocuments(getToken)).find(({ filename }) => name.test(filename));
  await meanwhile?.(first?.id ?? 0, getToken, standIn);
  render(
    <AuthContext value={{ getToken, me: await getMe() } as unknown as AuthContextValue}>
      <RequestSignatureContext value={requestSignature}>
        <Library first={first} editorOn={editorOn} />
        <ConfirmHost />
      </RequestSignatureContext>
    </AuthContext>,
  );
  const user = userEvent.setup();
  const press = async (label: string | RegExp, role = 'button') =>
    user.click(await screen.findByRole(role, { name: label }));
  return { standIn, id: first?.id ?? 0, batchId: first?.document_batch_id, getToken, asked, user, press };
}
