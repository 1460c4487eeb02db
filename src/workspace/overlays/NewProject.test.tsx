import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { createCompany } from '../../companies/company-api';
import { go } from '../place/go';
import { openCompany, openSection } from '../place/steps';
import { WorkspaceProvider } from '../workspace';
import { NewProject } from './NewProject';

it('begins with the client whose page is open, keeps to it behind another page, and offers whom a colleague has just added', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/clients');
  const { lists, server } = w.getState();
  const client = lists.directory.value.companies.find(({ type }) => type === 'customer');
  go(w, openCompany(client?.id ?? ''));
  if (server) await createCompany({ name: 'Cedar Yard', type: 'customer' }, server.getToken);
  const open = async () => {
    const { unmount } = render(
      <AuthContext value={{ me: server?.me } as AuthContextValue}>
        <WorkspaceProvider value={w}>
          <NewProject />
        </WorkspaceProvider>
      </AuthContext>,
    );
    await act(settled);
    return unmount;
  };
  const close = await open();
  fireEvent.change(screen.getByLabelText('Title'), { target: { value: 'Awnings' } });
  act(() => go(w, openCompany('live-0')));
  expect(screen.getByLabelText('Primary client').textContent).toBe(client?.name);
  expect(screen.getByLabelText<HTMLInputElement>('Title').value).toBe('Awnings');
  close();
  go(w, openSection('orders'));
  await open();
  expect(screen.getByLabelText('Primary client').textContent).toBe('Choose a client…');
  fireEvent.click(screen.getByLabelText('Primary client'));
  screen.getByRole('option', { name: 'Cedar Yard' });
});
