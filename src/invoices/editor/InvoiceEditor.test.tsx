import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { listCompanies, toPlatformCompany } from '../../companies/company-list';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { listInvoiceTemplates } from '../../templates/invoice-template-list';
import { listInvoices } from '../invoice-list';
import { InvoiceEditor } from './InvoiceEditor';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original()), isApiConfigured: true }));
afterEach(() => vi.unstubAllGlobals());

type StandIn = ReturnType<typeof createStandIn>;

async function open(prepare?: (standIn: StandIn, templateId: number) => void) {
  const standIn = createStandIn();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask)),
  );
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const before = new Set((await listInvoices(getToken)).map(({ id }) => id));
  const liveCompanies = (await listCompanies(getToken)).map(toPlatformCompany);
  prepare?.(standIn, (await listInvoiceTemplates(getToken))[0]?.id ?? 0);
  const host = { onClose: vi.fn(), onToast: vi.fn(), onCompanyCreated: vi.fn() };
  const ignored = { onRun() {}, onApply() {}, onLiveChanged() {}, onOpenInvoice() {} };
  const editor = (editingInvoiceId?: string) => (
    <AuthContext value={{ getToken } as unknown as AuthContextValue}>
      <InvoiceEditor
        key={editingInvoiceId}
        editingInvoiceId={editingInvoiceId}
        data={PLATFORM_SEED}
        liveCompanies={liveCompanies}
        liveWorks={[]}
        {...host}
        {...ignored}
      />
    </AuthContext>
  );
  const { rerender } = render(editor());
  const reopen = (id?: number) => rerender(editor(`live-${id}`));
  const user = userEvent.setup();
  async function press(name: string | RegExp) {
    const button = await screen.findByRole('button', { name });
    await waitFor(() => expect(button.matches(':disabled')).toBe(false));
    await user.click(button);
  }
  async function fill(label: string, text: string) {
    await user.clear(screen.getByLabelText(label));
    await user.paste(text);
  }
  async function read(text: string) {
    await press('Paste text');
    await user.click(screen.getByLabelText(/^Paste a/));
    await user.paste(text);
    await press('Extract from paste');
  }
  const created = async () => (await listInvoices(getToken)).filter(({ id }) => !before.has(id));
  const closed = () => waitFor(() => expect(host.onClose).toHaveBeenCalled());
  return { standIn, host, user, press, fill, read, created, closed, reopen };
}

it('keeps what was typed when the template arrives late, and saves once under a lost answer', async () => {
  let answer = () => {};
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const { standIn, user, press, fill, created, closed } = await open((server, id) =>
    server.next(`/api/invoice-templates/${id}`, { after }),
  );
  await fill('Price', '100');
  await user.click(screen.getByLabelText('Tax exempt'));
  await fill('Tax rate', '10');
  await fill('Message on invoice', 'See you');
  await fill('Billing contact email', 'new@hotel.example');
  expect(screen.getByRole('button', { name: 'Save draft' })).toHaveProperty('disabled', true);
  answer();
  standIn.next('POST /api/invoices', 'lost');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ total: 110, notes: 'See you', contact_name: 'new' }]);
});

it('opens a saved invoice and saves it with the same figures', async () => {
  const { host, user, press, fill, created, closed, reopen } = await open();
  await fill('Price', '100');
  await fill('Amount', '80');
  await user.click(screen.getByLabelText('Show discount'));
  await user.click(screen.getByLabelText('Tax exempt'));
  await fill('Tax rate', '10');
  await press('Save draft');
  await closed();
  const [first] = await created();
  reopen(first?.id);
  await press('Save draft');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Draft updated'));
  const { due_date, contact_id } = first ?? {};
  expect(await created()).toMatchObject([{ total: 83.6, due_date, contact_id, show_stripe_link: true }]);
});

it('goes on with the created invoice after a failed upload, and keeps the picked file', async () => {
  const { standIn, host, user, press, fill, created, closed } = await open();
  await fill('Price', '40');
  await user.upload(screen.getByLabelText('Upload files'), new File(['x'], 'slip.txt'));
  standIn.next('POST /api/files/upload-url', { status: 422, detail: 'No room.' });
  await press('Save draft');
  await screen.findByText('No room.');
  await screen.findByText('Changes save on this draft');
  await screen.findByRole('button', { name: 'Remove slip.txt' });
  await press('Remove slip.txt');
  await press('Save draft');
  await closed();
  expect(host.onToast).toHaveBeenCalledWith('Draft updated');
  expect(await created()).toMatchObject([{ total: 40 }]);
});

it('keeps the customer of a created invoice when a document of another one is read', async () => {
  const { standIn, user, press, fill, read, created, closed } = await open();
  await fill('Price', '40');
  await user.upload(screen.getByLabelText('Upload files'), new File(['x'], 'slip.txt'));
  standIn.next('POST /api/files/upload-url', { status: 422 });
  await press('Save draft');
  await screen.findByText('Changes save on this draft');
  await press('Remove slip.txt');
  const [first] = await created();
  await read('Order\nBill to: Osterby\n3 x Poster at $40');
  await screen.findByDisplayValue('Poster');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ company_id: first?.company_id, contact_id: first?.contact_id, total: 120 }]);
});

it("repeats the customer's last invoice, and saves the chosen one of several accounts", async () => {
  const patches: unknown[] = [];
  const { user, press, created, closed } = await open(() => {
    const ask = fetch;
    const accounts = [
      { id: 1, nickname: 'Main', primary: true },
      { id: 2, nickname: 'Events', primary: false },
    ];
    vi.stubGlobal('fetch', (path: string, init?: RequestInit) => {
      if (init?.method === 'PATCH') patches.push(JSON.parse(String(init.body)));
      return path.endsWith('/stripe/choices') ? Promise.resolve(Response.json(accounts)) : ask(path, init);
    });
  });
  await press('Repeat last');
  await screen.findByDisplayValue('Site survey');
  const [account] = await screen.findAllByLabelText('Account that receives this invoice *');
  await user.click(account as HTMLElement);
  await user.click(screen.getByRole('option', { name: 'Events' }));
  await press('Save draft');
  await closed();
  expect(patches).toEqual([{ stripe_account_row_id: 2 }]);
  expect(await created()).toMatchObject([{ total: 7400 }]);
});

it("clears a customer's address that is saved empty", async () => {
  const { host, user, press } = await open();
  await press('Edit');
  for (const label of ['Street address', 'City', 'State', 'Postal code']) {
    await user.clear(screen.getAllByLabelText(label)[0] as HTMLElement);
  }
  await press('Save addresses');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Customer addresses saved'));
  expect(host.onCompanyCreated.mock.lastCall?.[0].billingAddress).toBeUndefined();
});

it('fills the form from a pasted order', async () => {
  const { press, read, created, closed } = await open();
  await read('Order\nBill to: Osterby\nPO: 77\nDue date: 2031-05-04\n3 x Poster at $40');
  await screen.findByText('Custom · May 4, 2031');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ company_name: 'Osterby Books', customer_po: '77', total: 120 }]);
});

it("unticks a contract's proposals that became drafts, so that trying again makes only the others", async () => {
  const { standIn, press, read, created, closed } = await open();
  await press('From contract');
  await read('Agreement\nClient: Osterby Books\nDeposit: $500\nHandover: $700');
  standIn.next('POST /api/invoices', { status: 422, detail: 'Not now.' });
  await press('Create 2 drafts');
  await screen.findByText('1 of 2 failed: Deposit: Not now.');
  await press('Create 1 draft');
  await closed();
  expect((await created()).map(({ total }) => total)).toEqual([500, 700]);
});

it('keeps a new customer in its form until the server has it', async () => {
  const { standIn, host, user, press, fill } = await open();
  await press('Customer *');
  await user.paste('Quill');
  await press('+ Add new customer “Quill”');
  for (const label of ['Street address', 'City', 'State', 'Postal code']) await fill(label, '1');
  standIn.next('POST /api/companies', { status: 422, detail: 'Not now.' });
  await press('Save customer');
  await screen.findByText('Not now.');
  await press('Save customer');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Quill created'));
  expect(host.onCompanyCreated.mock.lastCall).toMatchObject([{ shippingAddress: { city: '1', country: 'US' } }]);
});
