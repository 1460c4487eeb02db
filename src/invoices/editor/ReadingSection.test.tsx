import { screen, waitFor } from '@testing-library/react';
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

it("repeats the customer's last invoice with its discount, tax and currency, and saves the chosen account", async () => {
  const { press, choose, created, closed, patches } = await open(() => {
    withTwoAccounts();
    answering(async (path, ask, pass) => {
      const answer = await pass(path, ask);
      if (!path.startsWith('/invoices?')) return answer;
      const all: InvoiceRecord[] = await answer.json();
      const rows = all.filter(({ lines }) => lines?.[0]?.description === 'Site survey');
      const taxed = rows.map((row) => ({ ...row, lines: row.lines?.map((line) => ({ ...line, tax_pct: 5 })) }));
      return Response.json(taxed.map((row) => ({ ...row, currency: 'EUR', bill_discount_pct: 10 })));
    });
  });
  await press('Repeat last');
  await screen.findByDisplayValue('Site survey');
  expect(screen.getByLabelText('Tax rate')).toHaveProperty('value', '5');
  expect(screen.getByRole('region', { name: 'Totals' }).textContent).toContain('€6,993.00');
  await choose('Account that receives this invoice *', 'Events');
  await press('Save draft');
  await closed();
  expect(patches).toEqual([{ stripe_account_row_id: 2 }]);
  expect(await created()).toMatchObject([{ total: 6993, currency: 'EUR' }]);
});

it('fills the form from a pasted order', async () => {
  const { press, read, created, closed } = await open();
  await read('Order\nBill to: Osterby\nPO: 77\nDue date: 2031-05-04\n3 x Poster at $40');
  await screen.findByText('Custom · May 4, 2031');
  await press('Save draft');
  await closed();
  expect(await created()).toMatchObject([{ company_name: 'Osterby Books', customer_po: '77', total: 120 }]);
});

it.each([
  [
    'drops the document of one customer, and names it,',
    'Osterby Books',
    'No longer attached: order.pdf (Osterby Books)',
  ],
  ['keeps a document that was only taken for one of a customer', 'Osterby Books Salem', null],
])('%s when another is chosen by hand', async (_, customer_name, notice) => {
  const { host, user, press } = await open(() =>
    answering((path) =>
      path.endsWith('/extract-file') ? Response.json({ customer_name, customer_po: '77', lines: null }) : undefined,
    ),
  );
  await user.upload(screen.getByLabelText('Upload'), new File(['x'], 'order.pdf'));
  await screen.findByText('order.pdf');
  host.onToast.mockClear();
  await press('Customer *');
  await user.click(screen.getAllByRole('option')[0] as HTMLElement);
  expect(host.onToast.mock.calls).toEqual(notice ? [[notice]] : []);
  expect(screen.queryByText('order.pdf') === null).toBe(notice !== null);
  expect(screen.getByLabelText('PO number')).toHaveProperty('value', '77');
});

it('leaves the customer that was corrected for one document when another of the same party is read', async () => {
  const { host, choose, read } = await open();
  const customer = () => screen.getByRole('button', { name: 'Customer *' }).textContent;
  await read('Order\nBill to: Osterby Books Salem\n3 x Poster at $40');
  await waitFor(() => expect(customer()).toBe('Osterby Books'));
  await choose('Customer *', /^Kelluna Outfitters/);
  host.onToast.mockClear();
  await read('Order\nBill to: Osterby Books Salem\n2 x Flag at $7');
  await screen.findByDisplayValue('Flag');
  expect([customer(), host.onToast.mock.calls]).toEqual(['Kelluna Outfitters', []]);
});

/** Answers that the customers have one earlier invoice each, of the given terms and PO number. */
const withLastInvoices = () =>
  answering(async (path, ask, pass) => {
    const answer = await pass(path, ask);
    if (!path.startsWith('/invoices?company_id')) return answer;
    const [last]: InvoiceRecord[] = await answer.json();
    const of = `of ${last?.company_name}`;
    return Response.json([{ ...last, terms: 'net_7', customer_po: `PO ${of}`, notes: `Note ${of}`, status: 'sent' }]);
  });

it('leaves what "Repeat last" has copied with its customer, and asks before it replaces corrected items', async () => {
  const confirm = vi.fn(() => false);
  vi.stubGlobal('confirm', confirm);
  const { customer, press, choose, fill } = await open(withLastInvoices);
  const shown = () =>
    ['PO number', 'Message on invoice'].map((name) => screen.getByLabelText<HTMLInputElement>(name).value);
  await press('Repeat last');
  await waitFor(() => expect(shown()).toEqual([`PO of ${customer?.name}`, `Note of ${customer?.name}`]));
  await choose('Customer *', /^Osterby Books/);
  expect(shown()).toEqual(['', expect.not.stringContaining('Note of')]);
  expect(screen.getByLabelText('Payment terms').textContent).toBe('Net 15');
  expect(confirm).not.toHaveBeenCalled();
  await press('Repeat last');
  await waitFor(() => expect(shown()).toEqual(['PO of Osterby Books', 'Note of Osterby Books']));
  await fill('Price', '7');
  await press('Repeat last');
  await waitFor(() => expect(confirm).toHaveBeenCalledTimes(1));
  expect(screen.getByLabelText('Price')).toHaveProperty('value', '7.00');
});
