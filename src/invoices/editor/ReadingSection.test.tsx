import { screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { answering, openInvoiceEditor as open, withTwoAccounts } from '../../../tests/open-invoice-editor';
import type { InvoiceRecord } from '../invoice-record';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original()), isApiConfigured: true }));
afterEach(() => vi.unstubAllGlobals());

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

it("repeats the customer's last invoice with its tax and currency, and saves the chosen account", async () => {
  const { press, choose, created, closed, patches } = await open(() => {
    withTwoAccounts();
    answering(async (path, ask, pass) => {
      const answer = await pass(path, ask);
      if (!path.startsWith('/invoices?')) return answer;
      const rows: InvoiceRecord[] = await answer.json();
      const taxed = rows.map((row) => ({ ...row, lines: row.lines?.map((line) => ({ ...line, tax_pct: 5 })) }));
      return Response.json(taxed.map((row) => ({ ...row, currency: 'EUR' })));
    });
  });
  await press('Repeat last');
  await screen.findByDisplayValue('Site survey');
  expect(screen.getByLabelText('Tax rate')).toHaveProperty('value', '5');
  expect(screen.getByRole('region', { name: 'Totals' }).textContent).toContain('€7,770.00');
  await choose('Account that receives this invoice *', 'Events');
  await press('Save draft');
  await closed();
  expect(patches).toEqual([{ stripe_account_row_id: 2 }]);
  expect(await created()).toMatchObject([{ total: 7770, currency: 'EUR' }]);
});

it('fills the form from a pasted order', async () => {
  const { press, read, created, closed } = await open();
  await read('Order\nBill to: Osterby\nPO: 77\nDue date: 2031-05-04\n3 x Poster at $40');
  await screen.findByText('Custom · May 4, 2031');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ company_name: 'Osterby Books', customer_po: '77', total: 120 }]);
});

it('drops the document of one customer, and names it, when another is chosen by hand', async () => {
  const { host, user, press } = await open(() =>
    answering((path) =>
      path.endsWith('/extract-file')
        ? Response.json({ customer_name: 'Osterby Books', customer_po: '77', lines: null })
        : undefined,
    ),
  );
  await user.upload(screen.getByLabelText('Upload'), new File(['x'], 'order.pdf'));
  await screen.findByText('order.pdf');
  await press('Customer *');
  await user.click(screen.getAllByRole('option')[0] as HTMLElement);
  expect(host.onToast).toHaveBeenCalledWith('No longer attached: order.pdf (Osterby Books)');
  expect(screen.queryByText('order.pdf')).toBeNull();
  expect(screen.getByLabelText('PO number')).toHaveProperty('value', '77');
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
