import { screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { deferred } from '../../../tests/deferred';
import { answering, openInvoiceEditor as open } from '../../../tests/open-invoice-editor';
import { getCompany, listContacts, patchCompany } from '../../companies/company-api';
import { listCompanies } from '../../companies/company-list';
import { addressToApi } from '../../records/address/address-fields';
import { liveNumber } from '../../state/ids';
import { saveNamedTemplate } from '../../templates/named-template-api';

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
  const { user, fill, choose } = await open();
  expect(screen.getByLabelText('Invoice date', { exact: true })).toHaveProperty('type', 'date');
  expect(screen.getByText('Only sets the due date, which is fixed on saving.')).toBeTruthy();
  await choose('Payment terms', 'Net 15');
  await fill('Invoice date', '2031-01-01');
  expect(screen.getByLabelText('Due date')).toHaveProperty('value', '2031-01-16');
  await user.click(screen.getByLabelText('Show discount'));
  expect(screen.getByLabelText('Discount percent')).toBeTruthy();
  expect(screen.queryByLabelText('Discount label')).toBeNull();
  expect(await findBrokenFields()).toEqual([]);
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

it("leaves a project's document out once another project is chosen", async () => {
  const { press, choose, created, closed } = await open();
  await choose('Linked work', 'Wayfinding for three hotels');
  await press(/^Link · .* SOW/);
  await screen.findByText('Linked');
  await choose('Linked work', 'Design care, monthly');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ linked_file_ids: [] }]);
});

it('refuses an unreadable number by its name, and takes a decimal comma', async () => {
  const { press, fill, created, closed } = await open();
  await fill('Price', '1.200');
  expect(screen.getByRole('region', { name: 'Totals' }).textContent).toMatch(/Amount due —/);
  await press('Save draft');
  await screen.findByText(/^Price can't be read/);
  expect(screen.getByLabelText('Price')).toHaveProperty('value', '1.200');
  await fill('Amount', '1,200');
  await press('Save draft');
  expect(screen.getByLabelText('Amount')).toHaveProperty('value', '1200.00');
  expect(await created()).toEqual([]);
  await fill('Price', '412,50');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ total: 412.5 }]);
});

it('bills only the items of an uploaded sheet once they replace the others', async () => {
  const { user, press, fill, created, closed } = await open();
  await fill('Price', '100');
  await press('Paste / import');
  await press('Replace');
  await user.upload(screen.getByLabelText('Upload CSV'), new File(['Cards,3,33'], 'cards.csv'));
  await screen.findByDisplayValue('Cards');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ total: 99 }]);
});

it.each(['Save draft', 'Repeat last'])(
  'says at "%s" that the customer is missing only until one is chosen',
  async (name) => {
    const { press, choose } = await open(undefined, {}, {}, {});
    await press(name);
    expect(screen.getByRole('alert').textContent).toMatch(/^Choose (?:a|the) customer/);
    await choose('Customer *', /^Osterby Books/);
    expect(screen.queryByRole('alert')).toBeNull();
  },
);

it('lets the price of a pasted credit be corrected', async () => {
  const { user, press, fill, created, closed } = await open();
  await press('Paste / import');
  await fill('Rows to import', 'Item\tPrice\nRoof\t5,000\nLess owner’s fixtures\t1,200');
  await press('Import rows');
  const [, credit] = screen.getAllByLabelText('Price');
  if (!credit) throw new Error('The credit has no price');
  await user.clear(credit);
  await user.type(credit, '-1,120');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ total: 3880 }]);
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

it('bills no contact once "No contact" is chosen', async () => {
  const { press, choose, created, closed } = await open();
  await choose('Billing contact', 'No contact');
  await press('Save draft');
  await closed();
  expect((await created()).map(({ contact_email }) => contact_email ?? '')).toEqual(['']);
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

it('leaves the contact that a refused save has made as it is, once the invoice is for another customer', async () => {
  const { standIn, getToken, customer, press, fill, choose, closed } = await open();
  const contacts = () => listContacts(liveNumber(customer?.id ?? ''), getToken);
  await fill('Billing contact email', 'first@hotel.example');
  standIn.next('POST /api/invoices', { status: 422, detail: 'Not now.' });
  await press('Save draft');
  await screen.findByText('Not now.');
  const made = await contacts();
  await choose('Customer *', /Tavrin/);
  await fill('Billing contact email', 'second@dental.example');
  await press('Save draft');
  await closed();
  expect(await contacts()).toEqual(made);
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

it('changes an address that a colleague has changed too only after it has said so', async () => {
  const { host, getToken, customer, press } = await open();
  const id = liveNumber(customer?.id ?? '');
  await press('Edit');
  await patchCompany(id, { billing_city: 'Salem' }, getToken);
  await userEvent.type(screen.getAllByLabelText('City')[0] as HTMLElement, 'X');
  await press('Save addresses');
  await screen.findByText(/^A colleague has changed these addresses too/);
  expect(await getCompany(id, getToken)).toMatchObject({ billing_city: 'Salem' });
  await press('Save addresses');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Customer addresses saved'));
  expect((await getCompany(id, getToken)).billing_city).toMatch(/X$/);
});

it("clears a customer's addresses that are saved empty", async () => {
  const shippingAddress = { line1: '9 Dock Road', city: 'Salem', state: 'MA', postalCode: '01970', country: 'US' };
  const { host, user, press } = await open(
    async (_, __, getToken) => {
      const [first] = await listCompanies(getToken);
      await patchCompany(first?.id ?? 0, addressToApi('shipping', shippingAddress), getToken);
    },
    { shippingAddress },
  );
  await user.click(screen.getAllByRole('button', { name: 'Edit' })[1] as HTMLElement);
  for (const label of ['Street address', 'City', 'State', 'Postal code']) {
    for (const field of screen.getAllByLabelText(label)) await user.clear(field);
  }
  await press('Save addresses');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Customer addresses saved'));
  const saved = host.onCompanyCreated.mock.lastCall?.[0];
  expect([saved.billingAddress, saved.shippingAddress]).toEqual([undefined, undefined]);
});

it('offers no customers to see or to add where the person’s role may not', async () => {
  const { press } = await open(undefined, {}, { maySee: false, mayManage: false });
  await press('Customer *');
  expect(screen.getByText(/who manages customers, can add one\.$/)).toBeTruthy();
  expect(screen.queryByRole('button', { name: /^\+ Add new customer/ })).toBeNull();
  expect(screen.queryByRole('button', { name: 'Edit' })).toBeNull();
  await userEvent.type(screen.getByLabelText('Search customers'), 'xyz');
  expect(screen.getByText(/for the View customers permission/)).toBeTruthy();
});

it('tells two customers of one name apart by their billing addresses', async () => {
  const { press } = await open(undefined, { name: 'Osterby Books' });
  await press('Customer *');
  const namesakes = screen.getAllByRole('option', { name: /Osterby Books · \d+ .*, [A-Z]{2} \d{5}/ });
  expect(new Set(namesakes.map(({ textContent }) => textContent)).size).toBe(2);
});

it('says at once that a billing contact can only be added by whoever manages customers', async () => {
  const { getToken, customer, fill, press, created, closed } = await open(undefined, {}, { mayManage: false });
  const [contact] = await listContacts(liveNumber(customer?.id ?? ''), getToken);
  const refusal = /isn’t on file.* may stay empty\.$/;
  await fill('Billing contact email', 'new@hotel.example');
  expect(screen.getByText(refusal)).toBeTruthy();
  await fill('Billing contact email', contact?.email ?? '');
  expect(screen.queryByText(refusal)).toBeNull();
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ contact_email: contact?.email }]);
});

it('gives an exempt draft the rate of its template once it is taxed', async () => {
  const { user, fill, press, created, closed, reopen, host } = await open((_, templateId, getToken) =>
    saveNamedTemplate(templateId, { tax_enabled: true, tax_rate: 8.5 }, getToken),
  );
  await fill('Price', '100');
  await user.click(screen.getByLabelText('Tax exempt'));
  await press('Save draft');
  await closed();
  const [draft] = await created();
  reopen(draft?.id);
  await user.click(await screen.findByLabelText('Tax exempt'));
  expect(screen.getByLabelText('Tax rate')).toHaveProperty('value', '8.5');
  await press('Save draft');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Draft updated'));
  expect(await created()).toMatchObject([{ total: 108.5 }]);
});

it('takes a price with the sign of the invoice’s currency, and asks about a sheet in another one', async () => {
  const { user, press, fill, choose, created, closed } = await open();
  await press('Paste / import');
  await fill('Rows to import', 'Item\tPrice\tVAT\nLogo\t£1,200\t20%');
  await press('Import rows');
  expect(screen.getByText(/The prices are in £, but this invoice is in USD\./)).toBeTruthy();
  await choose('Currency', /GBP/);
  expect(screen.queryByText(/The prices are in £/)).toBeNull();
  expect(screen.getByText('The sheet has taxes, but this invoice is tax exempt.')).toBeTruthy();
  await user.click(screen.getByLabelText('Tax exempt'));
  expect(screen.queryByText(/The sheet has taxes/)).toBeNull();
  await fill('Price', '€5');
  expect(screen.getByRole('region', { name: 'Totals' }).textContent).toMatch(/Amount due —/);
  await fill('Price', '£1,250');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ lines: [{ unit_price: 1250 }], currency: 'GBP' }]);
});

it('keeps the lines’ own tax rates in sight while they are typed anew', async () => {
  const { user, press, fill } = await open();
  await user.click(screen.getByLabelText('Tax exempt'));
  await press('Paste / import');
  await fill('Rows to import', 'Item\tPrice\tVAT\nLeaflet\t100\t0%\nLogo\t100\t20%');
  await press('Import rows');
  const rates = screen.getAllByRole('textbox', { name: 'Tax' });
  for (const rate of rates) await user.clear(rate);
  for (const rate of rates) await user.type(rate, '5');
  expect(screen.getByRole('region', { name: 'Totals' }).textContent).toMatch(/\$210\.00/);
});

it('adds a customer from London, where there is no state, with another shipping address and the usual terms', async () => {
  const { host, user, press, fill } = await open();
  await press('Customer *');
  await press('+ Add new customer');
  await fill('Customer name', 'Quill');
  await fill('Street address', '4 Rope Walk');
  await fill('City', 'London');
  expect(screen.getByRole('button', { name: 'Save customer' })).toHaveProperty('disabled', true);
  await fill('Country', 'GB');
  await user.click(screen.getByLabelText('Shipping same as billing'));
  for (const label of ['Street address', 'City', 'State', 'Postal code']) {
    await user.type(screen.getAllByLabelText(label).at(-1) as HTMLElement, '2');
  }
  await press('Save customer');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Quill created'));
  const addresses = { billingAddress: { city: 'London' }, shippingAddress: { city: '2' } };
  const usual = { paymentTerms: 'Net 30', currency: 'USD' };
  expect(host.onCompanyCreated.mock.lastCall).toMatchObject([{ ...addresses, ...usual }]);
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
