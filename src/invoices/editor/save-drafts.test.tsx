import { screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { answering, openInvoiceEditor as open, withTwoAccounts } from '../../../tests/open-invoice-editor';
import { emptyProposedInvoice } from '../../contracts/contract-draft';
import type { Editor } from './editor';
import { contentsOf } from './save-drafts';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original()), isApiConfigured: true }));
afterEach(() => vi.unstubAllGlobals());

const CONTRACT = 'Agreement\nClient: Osterby Books LLC\nDeposit: $500\nHandover: $700';

it.each([
  ['Smart Parts LLC', 'Smart Parts LLC is not one of your companies yet. Choose the company before saving.'],
  ['Osterby Books Salem', 'Osterby Books Salem was taken for Osterby Books. Choose another company if it is not.'],
])('says so when the client of a contract, %s, is not known for sure', async (name, notice) => {
  const { host, press, read } = await open();
  await press('From contract');
  await read(`Agreement\nClient: ${name}\nDeposit: $90`);
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith(notice));
});

it('puts the drafts of a contract at the client that it names', async () => {
  const { press, read, created, closed } = await open();
  await press('From contract');
  await read(CONTRACT);
  await press('Create 2 drafts');
  await closed();
  expect((await created()).map(({ company_name }) => company_name)).toEqual(['Osterby Books', 'Osterby Books']);
});

it('keeps the payments and the terms of a contract when a mail of the same client is read', async () => {
  const { press, read, created, closed } = await open();
  await press('From contract');
  await read(`${CONTRACT}\nPayment terms: Net 60`);
  await screen.findByRole('button', { name: 'Create 2 drafts' });
  await read('Mail\nClient: Osterby Books\nThanks for sending the contract.');
  await press('Create 2 drafts');
  await closed();
  expect(await created()).toMatchObject([{ terms: 'Net 60' }, { terms: 'Net 60' }]);
});

it('takes the form’s items and due date for the first payment alone, and terms that were changed by hand for all', async () => {
  const { press, fill, choose, read, created, closed } = await open();
  await press('From contract');
  await read(`${CONTRACT}\nPayment terms: Net 30`);
  await fill('Price', '1200');
  await choose('Payment terms', 'Net 60');
  await fill('Due date', '2031-05-04');
  await screen.findByText('$1,200.00', { selector: 'label *' });
  await press('Create 2 drafts');
  await closed();
  const drafts = (await created()).sort((a, b) => a.total - b.total);
  expect(drafts).toMatchObject([
    { total: 700, terms: 'Net 60', due_date: null },
    { total: 1200, terms: 'Net 60', due_date: '2031-05-04' },
  ]);
});

it.each([
  ['Net 15', 'Net 45'],
  ['Net 60', 'Net 60'],
])('bills a payment of Net 45, in a contract without terms, with %s in the form, at %s', (terms, expected) => {
  const reading = { choices: { values: {}, before: {} } };
  const editor = { form: { terms }, reading, settings: { usualTerms: 'Net 15' } } as unknown as Editor;
  const payment = { ...emptyProposedInvoice({ terms: 'Net 45' }), isTicked: true };
  expect(contentsOf(editor, payment, []).terms).toBe(expected);
});

it('stores a payment once, and asks about the others that are ticked', async () => {
  const answers = [false, true];
  const confirm = vi.fn((_: string) => answers.shift());
  vi.stubGlobal('confirm', confirm);
  const { standIn, press, read, created, closed } = await open();
  await press('From contract');
  await read(CONTRACT);
  await press('Save draft');
  expect(confirm.mock.lastCall?.[0]).toContain('Handover');
  expect(await created()).toEqual([]);

  standIn.next('POST /api/invoices', { status: 422, detail: 'Not now.' });
  await press('Create 2 drafts');
  await screen.findByText('1 of 2 failed: Deposit: Not now.');
  await press('Save draft');
  await closed();
  expect((await created()).map(({ total }) => total).sort()).toEqual([500, 700]);
});

it("puts the form's tax and account and the customer's own terms on drafts from a contract that names none", async () => {
  const { user, press, fill, choose, read, created, closed, patches } = await open(withTwoAccounts);
  await press('From contract');
  await read('Agreement\nClient: Osterby Books\nDeposit: $500\nHandover: $700');
  await user.click(await screen.findByLabelText('Tax exempt'));
  await fill('Tax rate', '10');
  await choose('Account that receives this invoice *', 'Events');
  await press('Create 2 drafts');
  await closed();
  const drafts = (await created()).sort((a, b) => a.total - b.total);
  expect(drafts).toMatchObject([550, 770].map((total) => ({ total, terms: 'Net 15' })));
  expect(patches).toEqual([{ stripe_account_row_id: 2 }, { stripe_account_row_id: 2 }]);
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

it('stores a draft once whose answer was lost while the other drafts of its contract went on', async () => {
  let isDown: boolean | undefined;
  const { press, read, created, closed } = await open(() =>
    answering(async (path, ask, pass) => {
      if (ask?.method === 'POST' && path === '/invoices' && isDown === undefined) {
        await pass(path, ask);
        isDown = true;
        throw new TypeError('Failed to fetch');
      }
      if (!isDown || !path.startsWith('/invoices')) return pass(path, ask);
      isDown = false;
      throw new TypeError('Failed to fetch');
    }),
  );
  await press('From contract');
  await read('Agreement\nClient: Osterby Books\nDeposit: $500\nHandover: $700');
  await press('Create 2 drafts');
  await screen.findByText(/^1 of 2 failed: Deposit/);
  await press('Create 1 draft');
  await closed();
  expect((await created()).map(({ total }) => total).sort()).toEqual([500, 700]);
});
