/*
 * Checks the documents screen inside a workspace opened for a test account. Deleting a document
 * has to take it off the project that lists it, and going back from a document that was open for
 * over a minute has to request the library again, one time. Both tests set the open document in
 * the workspace before they draw the section, so its first render already has a document to show.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { drawWide } from '../../../tests/draw-wide';
import { asked, openWorkspace, settled } from '../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { go } from '../place/go';
import { openDocument } from '../place/steps';
import { openDocumentFromRecord } from '../place/way-back';
import { WorkspaceProvider } from '../workspace';
import { DocumentsSection } from './DocumentsSection';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

it('takes a deleted document off its project too', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  // A function, so that the wait at the end of the test reads the store afresh instead of
  // comparing with the list from before the delete.
  const documents = () => w.getState().lists.works.value.flatMap((work) => work.documents);
  const document = documents().find(({ canDelete }) => canDelete);
  openDocumentFromRecord(w, Number(document?.id));
  render(
    <AuthContext value={w.getState().server as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <ConfirmHost />
        <DocumentsSection />
      </WorkspaceProvider>
    </AuthContext>,
  );
  // Several buttons can share a name, as Delete does once the confirmation is open, so the last
  // one in document order is pressed.
  const press = async (name: string) =>
    userEvent.click((await screen.findAllByRole('button', { name })).at(-1) as HTMLElement);
  await press('Details');
  await press('Delete');
  await screen.findByRole('alertdialog');
  await press('Delete');
  await waitFor(() => expect(documents()).not.toContainEqual(document));
});

it('reads the documents again, once, on the way back from one that was open for long', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
  const [document] = w.getState().lists.works.value.flatMap((work) => work.documents);
  go(w, openDocument(Number(document?.id)));
  drawWide(w, <DocumentsSection />);
  const back = await screen.findByRole('button', { name: 'Documents' });
  await settled();
  // Until mockReturnValue takes hold the spy still passes through to the real clock, so the
  // argument is the true time plus 61 seconds. After that the clock stands still at this value.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 61_000);
  // Emptied after the first requests have settled, so the count below covers what the press on the
  // way back causes.
  asked.length = 0;
  await userEvent.click(back);
  await settled();
  expect(asked.filter((request) => request === 'GET /files/library')).toHaveLength(1);
  vi.restoreAllMocks();
});
