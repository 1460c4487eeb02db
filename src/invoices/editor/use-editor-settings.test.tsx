import { screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { answering, openInvoiceEditor as open } from '../../../tests/open-invoice-editor';
import type { TokenGetter } from '../../lib/requests/api';
import {
  deleteTemplate,
  duplicateTemplate,
  endPaperDraft,
  saveNamedTemplate,
  updatePaperDraft,
} from '../../templates/named-template-api';
import { voidInvoice } from '../detail/detail-api';
import { listInvoices } from '../invoice-list';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original()), isApiConfigured: true }));
afterEach(() => vi.unstubAllGlobals());

it("bills a customer by its own terms and currency, or else the template's, and names the one not taken", async () => {
  const template = { payment_terms: 'net_15', currency: 'EUR' };
  const { press, choose, user } = await open((_, id, getToken) => saveNamedTemplate(id, template, getToken), {
    paymentTerms: 'Net 60',
    currency: 'GBP',
  });
  const shown = () => [
    ...['Payment terms', 'Currency'].map((name) => screen.getByLabelText(name).textContent),
    ...screen.queryAllByText(/^The template says|^On file for/).map(({ textContent }) => textContent),
  ];
  const pick = async (name: string) => {
    await press('Customer *');
    await user.click(await screen.findByRole('option', { name: new RegExp(`^${name}`) }));
  };
  await waitFor(() => expect(screen.getByRole('button', { name: 'Save draft' })).toHaveProperty('disabled', false));
  expect(shown()).toEqual(['Net 60', 'GBP', 'The template says Net 15', 'The template says EUR']);
  await pick('Osterby Books');
  expect(shown()).toEqual(['Net 15', 'USD', 'The template says EUR']);
  await choose('Payment terms', 'Net 7');
  await choose('Currency', 'USD');
  await pick('Kelluna Outfitters');
  expect(shown()).toEqual(['Net 7', 'USD', 'The template says EUR']);
});

it('bills in dollars whom they were billed to before, but not by a template that is chosen for the invoice', async () => {
  const { choose } = await open(async (standIn, templateId, getToken) => {
    await saveNamedTemplate(templateId, { currency: 'EUR' }, getToken);
    await withSecondTemplate(standIn, templateId, getToken);
    for (const { id, company_name, issued_at } of await listInvoices(getToken)) {
      if (company_name === 'Corvane Brewing' && issued_at) await voidInvoice(id, getToken);
    }
  });
  const currency = () => screen.getByLabelText('Currency').textContent;
  const sums = () => screen.getAllByText('Amount due').map((sum) => sum.closest('div')?.textContent);
  await choose('Customer *', /^Corvane Brewing/);
  await waitFor(() => expect(currency()).toBe('EUR'));
  expect(sums()).toEqual(Array(2).fill('Amount due €0.00 EUROn file for this client: USD'));
  await choose('Customer *', /^Osterby Books/);
  expect(currency()).toBe('USD');
  expect(sums()).toEqual(Array(2).fill('Amount due $0.00 USD'));
  await choose('Template', 'Plain');
  await waitFor(() => expect(currency()).toBe('EUR'));
  await choose('Template', /default/);
  await waitFor(() => expect(currency()).toBe('USD'));
});

it("waits for the customer's contacts, so that the invoice goes to the billing contact", async () => {
  const { press, choose, fill, created, closed } = await open();
  await fill('Price', '100');
  const contacts = deferred();
  answering((path, ask, pass) =>
    path.endsWith('/contacts') ? contacts.promise.then(() => pass(path, ask)) : undefined,
  );
  await choose('Customer *', /^Kelluna Outfitters/);
  expect(screen.getByRole('button', { name: 'Save draft' })).toHaveProperty('disabled', true);
  contacts.resolve();
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ contact_email: 'ruben@kelluna.example' }]);
});

/** Offers a second template that differs in all that the form takes from it. */
async function withSecondTemplate(_: unknown, templateId: number, getToken: TokenGetter) {
  const { id } = await duplicateTemplate(templateId, 'Plain', getToken);
  await updatePaperDraft(id, '<p>{{customer_name}}</p>', getToken);
  await endPaperDraft(id, 'save', getToken);
  const default_attachments = [{ id: '9', name: 'Terms.pdf', size: 1 }];
  const own = { include_payment_link: false, default_invoice_date: 'date_sent' as const, default_attachments };
  await saveNamedTemplate(id, { ...own, tax_enabled: true, tax_rate: 8, default_note: 'Thanks' }, getToken);
}

it('takes the payment link, the files, the dates and the tax from the chosen template, also when opened again', async () => {
  const { user, press, fill, choose, created, closed, reopen, host } = await open(withSecondTemplate);
  await waitFor(() => expect(screen.getByLabelText('Stripe')).toHaveProperty('checked', true));
  await choose('Template', 'Plain');
  await waitFor(() => expect(screen.getByLabelText('Stripe')).toHaveProperty('checked', false));
  expect(screen.getByLabelText('Message on invoice')).toHaveProperty('value', 'Thanks');
  await user.clear(screen.getByLabelText('Message on invoice'));
  await press('Save draft');
  await closed();
  const [draft] = await created();
  expect(draft).toMatchObject({ show_stripe_link: false, due_date: null, total: 0 });

  reopen(draft?.id);
  await screen.findByText('Terms.pdf');
  expect(screen.getByLabelText('Message on invoice')).toHaveProperty('value', '');
  expect(screen.getByLabelText('Tax rate')).toHaveProperty('value', '8');
  await choose('Payment terms', 'Net 60');
  await fill('Price', '1000');
  await press('Save draft');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Draft updated'));
  expect(await created()).toMatchObject([{ terms: 'Net 60', due_date: null, total: 1080 }]);
});

it('saves no new invoice while the contacts can’t be read, and keeps a link whose provider is unknown', async () => {
  const { press, choose, created, closed } = await open((standIn) =>
    standIn.next('GET /api/integrations/quickbooks', { status: 500 }),
  );
  await screen.findByText(/^The connection to a provider could not be checked/);
  answering((path, _, pass) => {
    if (!path.endsWith('/contacts')) return;
    vi.stubGlobal('fetch', pass);
    return Response.json({}, { status: 500 });
  });
  await choose('Customer *', /^Osterby Books/);
  await screen.findByText(/^The customer's contacts could not be loaded/);
  expect(screen.getByRole('button', { name: 'Save draft' })).toHaveProperty('disabled', true);
  await press('Try again');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ contact_email: 'joss@osterbybooks.example', show_stripe_link: true }]);
});

it('keeps the payment link of a draft whose accounts can’t be read', async () => {
  const { press, created, closed } = await open((standIn) =>
    standIn.next('GET /api/integrations/stripe/choices', { status: 500 }),
  );
  await screen.findByText('The accounts could not be loaded');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ show_stripe_link: true }]);
});

it('keeps the tax that was ticked when a draft without items was saved only in part', async () => {
  const { standIn, user, press, fill, created, closed } = await open();
  await user.click(screen.getByLabelText('Tax exempt'));
  await fill('Tax rate', '8');
  await user.upload(screen.getByLabelText('Upload files'), new File(['x'], 'slip.txt'));
  standIn.next('POST /api/files/upload-url', { status: 422, detail: 'No room.' });
  await press('Save draft');
  await screen.findByText('Changes save on this draft');
  await fill('Price', '1000');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ total: 1080 }]);
});

it.each([
  ['has been deleted since', (id: number, getToken: TokenGetter) => deleteTemplate(id, getToken)],
  [
    'the person may not read',
    (id: number) =>
      answering((path) => (path === `/invoice-templates/${id}` ? Response.json({}, { status: 403 }) : undefined)),
  ],
])('opens a draft whose template %s', async (_, lose) => {
  const { press, choose, created, closed, reopen, getToken, host } = await open(withSecondTemplate);
  await choose('Template', 'Plain');
  await press('Save draft');
  await closed();
  const [draft] = await created();
  await lose(draft?.template_id ?? 0, getToken);
  reopen(draft?.id);
  await press('Save draft');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Draft updated'));
  expect(screen.queryByText('This template could not be read')).toBeNull();
});
