import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { it } from 'vitest';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { isPendingId } from '../../state/ids';
import { reload } from '../lists/loader';
import { go } from '../place/go';
import { openBill } from '../place/steps';
import { WorkspaceProvider } from '../workspace';
import { Section } from './Section';

async function open(address: string) {
  const { w } = await openWorkspace('ana@x.co', address);
  render(
    <AuthContext value={{ getToken: w.getState().server?.getToken, me: null } as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <Section />
      </WorkspaceProvider>
    </AuthContext>,
  );
  return w;
}

it.each([
  ['invoice', 'money?invoice', 'Invoices'],
  ['bill', 'money?section=bills&bill', 'Bills'],
  ['project', 'work?work', 'Projects'],
  ['company', 'companies?company', 'Clients'],
])('says that the %s of a link is not there, and leads to the list', async (name, address, list) => {
  await open(`/app/${address}=live-999999`);
  await screen.findByText(`That ${name} isn't available in this organization, or you don't have access.`);
  await userEvent.click(screen.getByRole('button', { name: 'Back to the list' }));
  await screen.findByRole('heading', { name: list });
  await act(settled);
});

it('goes from an open bill request to the bills once the vendor has sent the bill', async () => {
  const w = await open('/app/money?section=bills');
  const request = w.getState().lists.bills.value.find(({ id }) => isPendingId(id));
  act(() => go(w, openBill(request?.id ?? '')));
  await screen.findByRole('button', { name: 'Resend request' });
  const token = request?.requestLink?.split('/').at(-1);
  const texts = { contact_name: 'Ida', company_name: 'Elm', payment_terms: 'Net 7', notes: '' };
  const body = JSON.stringify({ ...texts, lines: [{ description: 'Shelves', amount: '12.00' }] });
  await fetch(`/bill-links/${token}`, { method: 'POST', body });
  act(() => reload(w, 'bills'));
  await screen.findByLabelText('Bill totals');
  await act(settled);
});
