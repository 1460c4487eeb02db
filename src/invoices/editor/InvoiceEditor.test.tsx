import { screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { answering, openInvoiceEditor as open } from '../../../tests/open-invoice-editor';
import { listContacts } from '../../companies/company-api';
import { liveNumber } from '../../state/ids';
import { getInvoice, patchInvoice } from '../invoice-api';
import { listInvoices } from '../invoice-list';
import type { InvoiceChanges } from '../invoice-payload';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original()), isApiConfigured: true }));
afterEach(() => vi.unstubAllGlobals());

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

/** Opens a saved draft, and lets a colleague change it after that. */
async function openSaved(theirs: InvoiceChanges) {
  const editor = await open();
  const { getToken, reopen, patches } = editor;
  const [draft] = (await listInvoices(getToken, { status: 'draft' })).filter(({ lines }) => lines?.length);
  if (!draft) throw new Error('The demo data has no draft');
  const notes = 'Old note';
  await patchInvoice(draft.id, { notes, customer_po: 'PO 1', due_date: null, linked_file_ids: [1, 2] }, getToken);
  reopen(draft.id);
  await screen.findByDisplayValue(notes);
  await patchInvoice(draft.id, theirs, getToken);
  patches.length = 0;
  return { ...editor, stored: () => getInvoice(draft.id, getToken) };
}

it('sends only what was changed on a saved invoice, so that what a colleague has changed stays', async () => {
  const { user, press, closed, patches } = await openSaved({ customer_po: 'PO 2', due_date: '2031-05-06' });
  await user.clear(screen.getByLabelText('Message on invoice'));
  await press('Save draft');
  await closed();
  expect(patches).toEqual([{ notes: '' }]);
});

it('keeps a file that a colleague has linked when another link is removed', async () => {
  const { user, press, closed, patches } = await openSaved({ linked_file_ids: [1, 2, 3] });
  const [first] = await screen.findAllByRole('button', { name: 'Remove Client document' });
  await user.click(first as HTMLElement);
  await press('Save draft');
  await closed();
  expect(patches).toEqual([{ linked_file_ids: [2, 3] }]);
});

it("asks before it replaces a colleague's items", async () => {
  const { press, fill, closed, stored, patches } = await openSaved({
    lines: [{ description: 'Theirs', sku: '', qty: 1, unit_price: 5, discount_pct: 0, tax_pct: 0 }],
  });
  await fill('Price', '70');
  await press('Save draft');
  await screen.findByText(/^A colleague has changed the items/);
  expect(patches).toEqual([]);
  await press('Save draft');
  await closed();
  expect(await stored()).toMatchObject({ total: 70 });
});

it('submits nothing that a colleague has changed before it was shown', async () => {
  const { user, press, fill, closed, stored } = await openSaved({ customer_po: 'PO 2' });
  await fill('Message on invoice', 'Mine');
  await user.upload(screen.getByLabelText('Upload files'), new File(['x'], 'slip.txt'));
  await press(/^Submit/);
  await screen.findByText(/^A colleague has changed this invoice/);
  expect(await stored()).toMatchObject({ status: 'draft', notes: 'Mine' });
  expect(screen.getByLabelText('PO number')).toHaveProperty('value', 'PO 2');
  expect(screen.getByText('Uploads on save')).toBeTruthy();
  await press(/^Submit/);
  await closed();
  expect((await stored()).status).not.toBe('draft');
});

it('takes no discount off once its box is no longer ticked', async () => {
  const { user, press, fill, created, closed } = await open();
  await fill('Price', '100');
  await user.click(screen.getByLabelText('Show discount'));
  expect(screen.getByLabelText('Discount percent')).toHaveProperty('value', '5');
  await user.click(screen.getByLabelText('Show discount'));
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ total: 100, bill_discount_pct: 0 }]);
});

it('says what the invoice date is for, and asks for no discount label, since neither is stored', async () => {
  const { user } = await open();
  expect(screen.getByLabelText('Invoice date', { exact: true })).toHaveProperty('type', 'date');
  expect(screen.getByText('Only sets the due date, which is fixed on saving.')).toBeTruthy();
  await user.click(screen.getByLabelText('Show discount'));
  expect(screen.getByLabelText('Discount percent')).toBeTruthy();
  expect(screen.queryByLabelText('Discount label')).toBeNull();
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

it('refuses an unreadable number by its name, and takes a decimal comma', async () => {
  const { press, fill, created, closed } = await open();
  await fill('Price', '1.200,00');
  expect(screen.getByRole('region', { name: 'Totals' }).textContent).toMatch(/Amount due —/);
  await press('Save draft');
  await screen.findByText(/^Price can't be read/);
  expect(screen.getByLabelText('Price')).toHaveProperty('value', '1.200,00');
  await fill('Amount', '1,200');
  await press('Save draft');
  expect(screen.getByLabelText('Amount')).toHaveProperty('value', '1200.00');
  expect(await created()).toEqual([]);
  await fill('Price', '412,50');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ total: 412.5 }]);
});

it("bills each customer by its own terms and currency, or else the template's, until others are chosen", async () => {
  const { customer, press, choose, user } = await open(undefined, { paymentTerms: 'Net 60', currency: 'EUR' });
  const shown = () => ['Payment terms', 'Currency'].map((name) => screen.getByLabelText(name).textContent);
  const pick = async (name: string) => {
    await press('Customer *');
    await user.click(await screen.findByRole('option', { name: new RegExp(`^${name}`) }));
  };
  await waitFor(() => expect(screen.getByRole('button', { name: 'Save draft' })).toHaveProperty('disabled', false));
  expect(shown()).toEqual(['Net 60', 'EUR']);
  await pick('Osterby Books');
  expect(shown()).toEqual(['Net 15', 'USD']);
  await pick('Kelluna Outfitters');
  expect(shown()).toEqual(['Net 30', 'USD']);
  await choose('Payment terms', 'Net 7');
  await pick(customer?.name ?? '');
  expect(shown()).toEqual(['Net 7', 'EUR']);
});

it("waits for the customer's contacts, so that the invoice goes to the billing contact", async () => {
  const { press, choose, fill, created, closed } = await open();
  await fill('Price', '100');
  const contacts = deferred();
  answering((path, ask, pass) =>
    path.endsWith('/contacts') ? contacts.promise.then(() => pass(path, ask)) : undefined,
  );
  await choose('Customer *', /^Osterby Books/);
  expect(screen.getByRole('button', { name: 'Save draft' })).toHaveProperty('disabled', true);
  contacts.resolve();
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ contact_email: 'joss@osterbybooks.example' }]);
});

it('follows invoice defaults that arrive late, and keeps a stored link while its provider is unknown', async () => {
  const { standIn, getToken, learn, press, fill, created, closed, reopen, host } = await open();
  await waitFor(() => expect(screen.getByLabelText('Stripe')).toHaveProperty('checked', true));
  learn({ includePaymentLink: false });
  expect(screen.getByLabelText('Stripe')).toHaveProperty('checked', false);
  await fill('Price', '100');
  await press('Save draft');
  await closed();
  const [first] = await created();
  expect(first?.show_stripe_link).toBe(false);
  await patchInvoice(first?.id ?? 0, { show_quickbooks_link: true }, getToken);
  standIn.next('GET /api/integrations/quickbooks', { status: 500 });
  reopen(first?.id);
  await press('Save draft');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Draft updated'));
  expect(await created()).toMatchObject([{ show_quickbooks_link: true }]);
});

it('sets the chosen account with the next save when its own request was refused', async () => {
  const { patches, press, choose, fill, closed } = await open(() => {
    const stripe_accounts = [
      { id: 1, nickname: 'Main', primary: true },
      { id: 2, nickname: 'Events', primary: false },
    ];
    let isRefused = false;
    answering(async (path, ask, pass) => {
      if (path.endsWith('/stripe/choices')) return Response.json(stripe_accounts);
      if (!/^\/invoices\/\d+$/.test(path)) return pass(path, ask);
      if (ask?.method === 'PATCH' && !isRefused) {
        isRefused = true;
        return Response.json({ detail: 'Not now.' }, { status: 422 });
      }
      return Response.json({ ...(await (await pass(path, ask)).json()), stripe_accounts });
    });
  });
  await fill('Price', '40');
  await choose('Account that receives this invoice *', 'Events');
  await press('Save draft');
  await screen.findByText('Not now.');
  await screen.findByText('Changes save on this draft');
  expect(patches).toEqual([]);
  await press('Save draft');
  await closed();
  expect(patches).toEqual([{ stripe_account_row_id: 2 }]);
});

it('corrects the billing contact that a refused save has made', async () => {
  const { standIn, getToken, customer, press, fill, closed } = await open();
  const contacts = () => listContacts(liveNumber(customer?.id ?? ''), getToken);
  const before = await contacts();
  await fill('Billing contact email', 'bilng@hotel.example');
  standIn.next('POST /api/invoices', { status: 422, detail: 'Not now.' });
  await press('Save draft');
  await screen.findByText('Not now.');
  await fill('Billing contact email', 'billing@hotel.example');
  await press('Save draft');
  await closed();
  const added = (await contacts()).filter(({ id }) => !before.some((one) => one.id === id));
  expect(added).toMatchObject([{ name: 'billing', email: 'billing@hotel.example' }]);
});

it('sends only the address that was changed', async () => {
  const { host, press, patches } = await open();
  await press('Edit');
  const [, city] = screen.getAllByLabelText('City');
  await userEvent.type(city as HTMLElement, 'Salem');
  await press('Save addresses');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Customer addresses saved'));
  expect(Object.keys(patches[0] ?? {}).filter((field) => !field.startsWith('shipping_'))).toEqual([]);
  expect(patches).toMatchObject([{ shipping_city: expect.stringContaining('Salem') }]);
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

it('leaves the invoice with its customer when a new one is cancelled while it is saved', async () => {
  const { standIn, customer, host, user, press, fill } = await open();
  const answer = deferred<void>();
  await press('Customer *');
  await user.paste('Quill');
  await press('+ Add new customer “Quill”');
  for (const label of ['Street address', 'City', 'State', 'Postal code']) await fill(label, '1');
  standIn.next('POST /api/companies', { after: answer.promise });
  await press('Save customer');
  await press('Cancel');
  answer.resolve();
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Quill created'));
  expect(screen.getByRole('button', { name: 'Customer *', description: customer?.name })).toBeTruthy();
});
