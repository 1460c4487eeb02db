/*
 * Runs the section against a test workspace and checks where links and presses lead. Each test
 * opens an address, moves by a step or a click, and waits for the heading, dialog or button that
 * proves the arrival. The steps are worked out from the loaded state, because the ids of the
 * records are looked up there. Most tests end by letting the workspace settle inside act, so that
 * late updates do not fall outside the test.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { it } from 'vitest';
import { openWorkspace, settled } from '../../../tests/open-workspace';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { isPendingId } from '../../state/ids';
import { reload } from '../lists/loader';
import { Overlays } from '../overlays/Overlays';
import { go } from '../place/go';
import { openBill, openInvoice, openMoneyDirectory, openMoneyTab, openWork, type Step } from '../place/steps';
import type { State } from '../state';
import { WorkspaceProvider } from '../workspace';
import { Section } from './Section';

/**
 * Opens the workspace first, since the auth context takes its getToken from that workspace's
 * state. Overlays are drawn beside the section because the dialogs that the tests look for appear
 * there. The handle is returned so that a test can move on without the screen.
 */
async function open(address: string) {
  const { w } = await openWorkspace('ana@x.co', address);
  render(
    <AuthContext value={{ getToken: w.getState().server?.getToken, me: null } as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <Section />
        <Overlays />
      </WorkspaceProvider>
    </AuthContext>,
  );
  return w;
}

// The address is completed in the test: 'money?invoice' becomes /app/money?invoice=live-999999, an
// id that the lists are expected not to hold. The last column is the heading of the list behind
// the back button.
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

/**
 * A function of the state, because the id can be looked up only after the workspace has loaded.
 */
const project = ({ lists }: State) =>
  openWork(lists.works.value.find(({ name }) => name.startsWith('Wayfinding'))?.id ?? '');
const startedPayment = ({ lists }: State) =>
  openInvoice(lists.invoices.value.find(({ number }) => number === 'INV-2025')?.id ?? '');

// Each row gives the button to press, the step that leads to its screen, and the role and name of
// what must appear. The last row adds a tab to the project step, as the file is listed under
// documents.
it.each<[string | RegExp, (state: State) => Step, string, string | RegExp]>([
  ['New expense', () => openMoneyTab('payables'), 'dialog', 'New expense report'],
  ['New vendor', () => openMoneyDirectory('bills', 'vendors'), 'dialog', 'New vendor'],
  ['Remind to finish payment', startedPayment, 'dialog', 'Send reminder'],
  ['Request bill', project, 'dialog', 'Request bill'],
  [/^INV-2017/, project, 'heading', 'INV-2017'],
  ['Sign colours.png', (state) => ({ ...project(state), detailTab: 'documents' }), 'heading', 'Sign colours.png'],
])('a press on %s leads on', async (button, step, role, name) => {
  const w = await open('/app');
  // go changes the state outside any React event, so act is needed to have the new screen drawn
  // before the search for the button.
  act(() => go(w, step(w.getState())));
  await userEvent.click(await screen.findByRole('button', { name: button }));
  await screen.findByRole(role, { name });
  await act(settled);
});

it('goes from an open bill request to the bills once the vendor has sent the bill', async () => {
  const w = await open('/app/money?section=bills');
  // Requests and bills share one list, and the form of the id tells them apart.
  const request = w.getState().lists.bills.value.find(({ id }) => isPendingId(id));
  act(() => go(w, openBill(request?.id ?? '')));
  await screen.findByRole('button', { name: 'Resend request' });
  // The token is the last part of the request's link, after the final slash.
  const token = request?.requestLink?.split('/').at(-1);
  const texts = { contact_name: 'Ida', company_name: 'Elm', payment_terms: 'Net 7', notes: '' };
  const body = JSON.stringify({ ...texts, lines: [{ description: 'Shelves', amount: '12.00' }] });
  // Posts the bill as the vendor's page would, past the workspace, which therefore learns of it
  // only through the reload below.
  await fetch(`/bill-links/${token}`, { method: 'POST', body });
  act(() => reload(w, 'bills'));
  // The totals are drawn with the list and not with an open request, so finding them proves that
  // the request page has gone.
  await screen.findByLabelText('Bill totals');
  await act(settled);
});
