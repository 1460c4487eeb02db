import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { it } from 'vitest';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { WorkspaceProvider } from '../workspace';
import { Section } from './Section';

it.each([
  ['invoice', 'money?invoice', 'Invoices'],
  ['bill', 'money?section=bills&bill', 'Bills'],
  ['project', 'work?work', 'Projects'],
  ['company', 'companies?company', 'Clients'],
])('says that the %s of a link is not there, and leads to the list', async (name, address, list) => {
  const { w } = await openWorkspace('ana@x.co', `/app/${address}=live-999999`);
  render(
    <AuthContext value={{ getToken: w.getState().server?.getToken, me: null } as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <Section />
      </WorkspaceProvider>
    </AuthContext>,
  );
  await screen.findByText(`That ${name} isn't available in this organization, or you don't have access.`);
  await userEvent.click(screen.getByRole('button', { name: 'Back to the list' }));
  await screen.findByRole('heading', { name: list });
  await act(settled);
});
