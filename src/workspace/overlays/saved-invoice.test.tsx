import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { holdAnswer, openWorkspace, settled, standIn } from '../../../tests/open-workspace';
import { testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { patchInvoiceTemplateSettings } from '../../templates/invoice-template-api';
import { reload } from '../lists/loader';
import { openInvoiceShown } from '../lists/shown';
import type { Workspace } from '../state';
import { WorkspaceProvider } from '../workspace';
import { InvoicePanel } from './InvoicePanel';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

function openPanel(w: Workspace) {
  render(
    <AuthContext value={{ getToken: w.getState().server?.getToken } as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <InvoicePanel />
      </WorkspaceProvider>
    </AuthContext>,
  );
  act(() => w.setState({ invoicePanel: { mode: 'create' } }));
}

async function chooseOsterby() {
  fireEvent.click(await screen.findByRole('button', { name: 'Customer *', description: 'Select customer' }));
  fireEvent.click(await screen.findByRole('option', { name: /^Osterby Books/ }));
}

it('an invoice is saved only once it is known whether its client was billed in the currency on file', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  await patchInvoiceTemplateSettings({ currency: 'EUR' }, getToken);
  const answer = holdAnswer('GET /api/invoices');
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  openPanel(w);
  await chooseOsterby();
  await act(settled);
  const save = screen.getByRole('button', { name: 'Save draft' });
  expect([screen.getByLabelText('Currency').textContent, save.matches(':disabled')]).toEqual(['EUR', true]);
  answer();
  await act(settled);
  expect([screen.getByLabelText('Currency').textContent, save.matches(':disabled')]).toEqual(['USD', false]);
});

it('a submitted invoice opens before the invoices have loaded again, and no older load takes it away', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  openPanel(w);
  await chooseOsterby();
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
