import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { openWorkspace } from '../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { reload } from '../lists/loader';
import { openInvoiceShown } from '../lists/shown';
import { WorkspaceProvider } from '../workspace';
import { InvoicePanel } from './InvoicePanel';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

it('a submitted invoice opens before the invoices have loaded again, and no older load takes it away', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  render(
    <AuthContext value={{ getToken: w.getState().server?.getToken } as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <InvoicePanel />
      </WorkspaceProvider>
    </AuthContext>,
  );
  act(() => w.setState({ invoicePanel: { mode: 'create' } }));
  fireEvent.click(await screen.findByRole('button', { name: 'Customer *', description: 'Select customer' }));
  fireEvent.click(await screen.findByRole('option', { name: /^Osterby Books/ }));
  const submit = await screen.findByRole('button', { name: /^Submit/ });
  await waitFor(() => expect(submit.matches(':disabled')).toBe(false));
  fireEvent.change(screen.getByLabelText('Price'), { target: { value: '40' } });

  // The first request is answered as before the save, the second as after it.
  const answers = [deferred(), deferred()];
  const pass = fetch;
  let asked = 0;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const answer = await pass(path, ask);
    if (path === '/invoices' && ask?.method !== 'POST') await answers[asked++]?.promise;
    return answer;
  });
  reload(w, 'invoices');
  fireEvent.click(submit);
  const shown = { amount: 40, nextAction: 'Awaiting approval' };
  await waitFor(() => expect(openInvoiceShown(w.getState())).toMatchObject(shown));
  for (const answer of answers) {
    answer.resolve();
    await waitFor(() => expect(asked).toBe(2));
    await new Promise((resolve) => setTimeout(resolve));
    expect(openInvoiceShown(w.getState())).toMatchObject(shown);
  }
});
