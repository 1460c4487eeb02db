import { screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { answering, openInvoiceEditor as open } from '../../../tests/open-invoice-editor';
import { listFiles, listFileVersions, uploadFile } from '../../files/file-api';
import { newVersionOf } from '../../files/stored-file';
import { localIsoDate } from '../../lib/formats/dates';
import { addCalendarDays } from '../../state/payment-terms';
import { getInvoice, patchInvoice } from '../invoice-api';
import { listInvoices } from '../invoice-list';
import type { InvoiceChanges } from '../invoice-payload';
import type { Editor } from './editor';
import { attachToInvoice } from './editor-api';
import { chooseReceivingAccount } from './save-live';

vi.mock('../../lib/build-settings', async (original) => ({ ...(await original()), isApiConfigured: true }));
afterEach(() => vi.unstubAllGlobals());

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
  await screen.findByText(/^A colleague has changed this invoice too/);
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

it('replaces a note that a colleague has changed too only after it has said so', async () => {
  const { press, fill, closed, stored } = await openSaved({ notes: 'Theirs', customer_po: 'PO 2' });
  await fill('Message on invoice', 'Mine');
  await press(/^Submit/);
  await screen.findByText(/^A colleague has changed this invoice too/);
  expect(await stored()).toMatchObject({ status: 'draft', notes: 'Theirs' });
  expect(screen.getByLabelText('PO number')).toHaveProperty('value', 'PO 2');
  await press(/^Submit/);
  await closed();
  expect(await stored()).toMatchObject({ notes: 'Mine', customer_po: 'PO 2' });
});

it('submits no file that was taken off after a submission had failed', async () => {
  const { user, press, closed, stored, getToken } = await openSaved({});
  await user.upload(screen.getByLabelText('Upload files'), new File(['x'], 'slip.txt'));
  answering((path, _, pass) => {
    if (!path.endsWith('/submit')) return;
    vi.stubGlobal('fetch', pass);
    return Response.json({ detail: 'Not now.' }, { status: 422 });
  });
  await press(/^Submit/);
  await screen.findByText('Not now.');
  await press('Remove slip.txt');
  await press(/^Submit/);
  await closed();
  expect(await listFiles('invoice', (await stored()).id, getToken)).toEqual([]);
});

it('leaves a file that has a newer version, says so, and saves the rest', async () => {
  const { host, getToken, press, fill, closed, reopen, created } = await open();
  await press('Save draft');
  await closed();
  const [draft] = await created();
  const slip = await attachToInvoice(new File(['x'], 'slip.txt'), draft?.id ?? 0, getToken);
  reopen(draft?.id);
  await press('Remove slip.txt');
  await uploadFile(new File(['y'], 'slip.txt'), newVersionOf(slip), getToken);
  await fill('Price', '70');
  await press('Save draft');
  const kept = 'Draft updated. Still attached, with a newer version: slip.txt';
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith(kept));
  expect(await listFileVersions(slip.id, getToken)).toHaveLength(2);
  expect(await created()).toMatchObject([{ total: 70 }]);
});

it('submits no invoice whose due date has passed, but saves it, and "Due on receipt" is due today', async () => {
  const { press, fill, created, closed, reopen, getToken } = await open();
  const today = localIsoDate(new Date());
  await fill('Price', '40');
  await fill('Due date', '2026-01-15');
  await press(/^Submit/);
  await screen.findByText(/^The due date, Jan 15, 2026, has passed/);
  expect(await created()).toEqual([]);
  await press('Save draft');
  await closed();
  const [draft] = await created();
  expect(draft).toMatchObject({ due_date: '2026-01-15', status: 'draft' });
  await patchInvoice(draft?.id ?? 0, { terms: 'due_on_receipt' }, getToken);
  reopen(draft?.id);
  await press(/^Submit/);
  await waitFor(async () => expect(await created()).toMatchObject([{ due_date: today, status: 'in_review' }]));
});

it('submits an invoice of the day on which it is sent with the due date of its terms, which no server has to set', async () => {
  const { press, fill, choose, created, closed } = await open(() =>
    answering((path, ask, pass) =>
      path.endsWith('/submit') ? pass(path.replace('/submit', ''), { headers: ask?.headers }) : undefined,
    ),
  );
  await fill('Price', '40');
  await choose('Invoice date basis', 'Date sent');
  await choose('Payment terms', 'Net 15');
  screen.getByText('The due date is set when the invoice is submitted.');
  await press(/^Submit/);
  await closed();
  expect(await created()).toMatchObject([{ due_date: localIsoDate(addCalendarDays(new Date(), 15)) }]);
});

it('moves the due date of a stored draft when other terms are chosen', async () => {
  const { press, fill, choose, created, closed, reopen } = await open();
  await fill('Price', '40');
  await press('Save draft');
  await closed();
  reopen((await created())[0]?.id);
  await choose('Payment terms', 'Net 60');
  await press('Save draft');
  const due_date = localIsoDate(addCalendarDays(new Date(), 60));
  await waitFor(async () => expect(await created()).toMatchObject([{ terms: 'Net 60', due_date }]));
});

it('leaves the due date to the day of issue once the invoice date is "Date sent"', async () => {
  const { host, press, fill, choose, created, closed, reopen, standIn } = await open();
  await fill('Price', '40');
  await press('Save draft');
  await closed();
  const [draft] = await created();
  expect(draft?.due_date).toBeTruthy();
  standIn.next('GET /api/files', { status: 500 });
  reopen(draft?.id);
  await screen.findByText(/^The files of this invoice could not be listed/);
  await choose('Invoice date basis', 'Date sent');
  await press('Save draft');
  await waitFor(() => expect(host.onToast).toHaveBeenCalledWith('Draft updated'));
  expect(await created()).toMatchObject([{ due_date: null }]);
});

it('says so when the chosen account could not be saved', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ detail: 'Not now.' }, { status: 422 }));
  const setError = vi.fn();
  chooseReceivingAccount({ invoiceId: 1, getToken: async () => '', change() {}, setError } as unknown as Editor, 2);
  await waitFor(() => expect(setError).toHaveBeenLastCalledWith('Not now.'));
});
