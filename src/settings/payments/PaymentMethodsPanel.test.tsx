import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { setAccounts, stripeOf } from '../../../stand-in/data/stripe.ts';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { startStripeDebit } from '../../connections/stripe-api';
import { PaymentMethodsPanel } from './PaymentMethodsPanel';
import type { PaymentReturn } from './payments-state';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

async function stage() {
  const standIn = createStandIn();
  // The app asks for a bare path, but `Request` needs a full address, so the origin and `/api` are
  // put in front.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const open = (returnedTo?: PaymentReturn) =>
    render(
      <AuthContext value={{ getToken } as unknown as AuthContextValue}>
        <PaymentMethodsPanel canManage onInvoiceDefaults={() => {}} returnedTo={returnedTo} />
      </AuthContext>,
    );
  const [organization] = standIn.people.organizationsOf(standIn.people.find('ana@x.co'));
  if (!organization) throw new Error('Ana has no organization');
  return { standIn, organization, getToken, open };
}
/**
 * Waits for a match and takes the last one in the document, so with several rows the lowest is
 * pressed. Role queries skip hidden elements, which is why a test first presses the tab of the
 * goal it needs.
 */
const press = async (name: string | RegExp, role = 'button') =>
  userEvent.click((await screen.findAllByRole(role, { name })).at(-1) as HTMLElement);

it('draws the options that do nothing as off, and lets nobody choose them', async () => {
  const { open } = await stage();
  open();
  await userEvent.click(await screen.findByRole('tab', { name: 'Receive invoice payments' }));
  for (const name of ['Manual collection', 'Automatic collection', 'Auto-retry a failed', 'Require payment details']) {
    const option = await screen.findByRole('switch', { name: new RegExp(`^${name}.* Not available\\.`) });
    expect([option.getAttribute('aria-checked'), option.hasAttribute('disabled')]).toEqual(['false', true]);
  }
});

it('switches off bank debit, and leaves cards on', async () => {
  const { organization, open } = await stage();
  open();
  await press('Receive invoice payments', 'tab');
  await press(/^Bank debit/, 'switch');
  await waitFor(() => expect(stripeOf(organization).methods).toEqual({ card: true, bank_debit: false }));
});

it('opens Stripe for the account in whose row that was pressed', async () => {
  const { standIn, organization, open } = await stage();
  // Neither account is primary or in trouble, so both rows offer the same "Open Stripe" button and
  // only the id tells them apart.
  const account = { ready: true, primary: false, payout_failed: false, notices: [] };
  setAccounts(organization, [
    { ...account, id: 1, nickname: 'Main' },
    { ...account, id: 2, nickname: 'Events' },
  ]);
  open();
  await press('Receive invoice payments', 'tab');
  await press('Open Stripe');
  await userEvent.type(await screen.findByLabelText('Code'), standIn.messages.at(-1)?.content ?? '');
  // Spying starts only now, so that the first recorded call is the one made by the next press and
  // not an earlier load.
  const start = vi.spyOn(standIn, 'fetch');
  await press('Open Stripe');
  await waitFor(() => expect(start).toHaveBeenCalled());
  expect(await start.mock.calls[0]?.[0].clone().json()).toMatchObject({ account_id: 2 });
});

it('removes the account in whose row that was chosen', async () => {
  const { organization, open } = await stage();
  const account = { ready: true, primary: false, payout_failed: false, notices: [] };
  // The ids are 1, 2 and 3. Removing the middle account shows that neither the first nor the last
  // row is taken by mistake.
  setAccounts(
    organization,
    ['Main', 'Events', 'Shop'].map((nickname, at) => ({ ...account, id: at + 1, nickname })),
  );
  open();
  await press('Receive invoice payments', 'tab');
  await press('More actions for Events');
  await press('Remove', 'menuitem');
  await press(/^Remove/);
  await waitFor(() => expect(screen.queryByText('Events')).toBeNull());
  expect(stripeOf(organization).accounts.map(({ nickname }) => nickname)).toEqual(['Main', 'Shop']);
});

it('finishes the authorization of a bank whose return has failed once', async () => {
  const { standIn, getToken, open } = await stage();
  const body = 'choice=Authorize+the+bank';
  const headers = { 'Content-Type': 'application/x-www-form-urlencoded' };
  // Plays the person's visit to Stripe: the form is posted to the link, and the redirect's address
  // carries the session id that the panel needs on return.
  const page = new Request(await startStripeDebit(getToken), { method: 'POST', body, headers });
  const { pathname, searchParams } = new URL((await standIn.fetch(page)).headers.get('Location') ?? '', TEST_ORIGIN);
  // Set before `open`, because the panel completes the return as soon as it mounts. "Try again"
  // then meets the ordinary answer.
  standIn.next('POST /api/integrations/stripe/debit/return', { status: 500 });
  open({ path: pathname, state: null, sessionId: searchParams.get('session_id'), account: null });
  await screen.findByText(/^The bank that you authorized may not be connected yet/);
  // No tab was pressed, so this also needs the panel to open on the goal that holds the bank.
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }));
  await waitFor(() => expect(screen.queryByText(/may not be connected yet/)).toBeNull());
  expect(screen.queryByRole('alert')).toBeNull();
});

it('shows the bank with which a colleague has replaced the one that is to be removed', async () => {
  const { organization, open } = await stage();
  open();
  await press('Pay reimbursed expenses', 'tab');
  await press('Remove');
  // Replaces the bank after the panel has read it, so the screen still shows the old one when the
  // removal is confirmed.
  stripeOf(organization).debit = { connected: true, bank_name: 'New Bank', last4: '7731' };
  await press('Remove bank');
  await screen.findByText('The company bank has changed since you opened it. Look at it again.');
  await screen.findByText('New Bank ···· 7731');
  // The question is still open after the refused removal. The bank on screen now matches the
  // server's, so the same button goes through.
  await press('Remove bank');
  await screen.findByText('No company bank authorized yet.');
});
