import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { openWorkspace } from '../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { openDocumentFromRecord } from '../place/way-back';
import { WorkspaceProvider } from '../workspace';
import { DocumentsSection } from './DocumentsSection';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

it('takes a deleted document off its project too', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/work');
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
  const press = async (name: string) =>
    userEvent.click((await screen.findAllByRole('button', { name })).at(-1) as HTMLElement);
  await press('Details');
  await press('Delete');
  await screen.findByRole('alertdialog');
  await press('Delete');
  await waitFor(() => expect(documents()).not.toContainEqual(document));
});
