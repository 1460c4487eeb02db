import { fireEvent, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn, type StandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { listCompanies } from '../../companies/company-list';
import type { ContractExtraction } from '../../contracts/read-contract';
import { listFiles } from '../../files/file-api';
import type { TokenGetter } from '../../lib/requests/api';
import type { PlatformData } from '../../state/data';
import { liveNumber } from '../../state/ids';
import { PLATFORM_SEED } from '../../state/sample/seed';
import { getWork } from '../../work/work-api';
import { type KeptProjectChoices, NewProjectDialog } from './NewProjectDialog';

let standIn: StandIn;
let getToken: TokenGetter;
/** The texts that were sent to be read. */
let texts: string[];
/**
 * The second argument carries what went wrong after the project itself was created, such as a
 * document that was not uploaded.
 */
const onLiveCreated = vi.fn<(work: { id: string; value: number }, problems?: string) => void>();

beforeEach(async () => {
  standIn = createStandIn();
  const { getMe, ...session } = await testSession(standIn, 'ana@x.co');
  ({ getToken } = session);
  texts = [];
  onLiveCreated.mockClear();
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    // The text is noted before the request is answered, so a reading that the server refuses is in
    // the list too.
    if (path === '/works/extract') texts.push(JSON.parse(String(ask?.body)).text);
    return standIn.fetch(new Request(path.startsWith('http') ? path : `${TEST_ORIGIN}/api${path}`, ask));
  });
  render(
    <AuthContext value={{ ...session, me: await getMe() } as unknown as AuthContextValue}>
      <Host />
    </AuthContext>,
  );
});
afterEach(() => vi.unstubAllGlobals());

/**
 * These terms and this currency are what a new client gets when its contract names none.
 */
const data: PlatformData = {
  ...PLATFORM_SEED,
  invoiceTemplate: { ...PLATFORM_SEED.invoiceTemplate, paymentTerms: 'net_15', currency: 'EUR' },
};

/**
 * Plays the dialog's owner: what the dialog hands to `onKept` comes back to it as `kept`. The
 * paste field starts open and filled, so a test can press "Extract from paste" at once.
 */
function Host() {
  const [kept, keep] = useState<KeptProjectChoices>({
    askForApproval: false,
    language: '',
    pasteOpen: true,
    pasteText: PASTE,
  });
  const ignore = () => {};
  return (
    <NewProjectDialog
      getToken={getToken}
      kept={kept}
      onLiveCreated={onLiveCreated}
      data={data}
      liveCompanies={[]}
      mayAddClient
      onKept={keep}
      onClose={ignore}
      onCreated={ignore}
      onLiveCompanyCreated={ignore}
    />
  );
}

/**
 * Names a client and a project but no fee, so payments seen after this paste come from an earlier
 * contract.
 */
const PASTE = 'Client: Birch\nProject: Labels';
const text = (client: string, title: string, fee: string) =>
  `Client: ${client}\nProject: ${title}\nScope: ${title} for ${client}\nPrinting: $${fee}`;
const contract = (name: string, ...parts: Parameters<typeof text>) => new File([text(...parts)], name);
const ALDER = contract('alder.txt', 'Alder', 'Menus', '9,000');

const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));
/**
 * The label differs once there is a contract, so the pattern takes both forms and the same helper
 * also replaces a contract.
 */
const upload = async (file: File) =>
  fireEvent.change(await screen.findByLabelText(/^(Upload|Replace) contract$/), { target: { files: [file] } });
const shows = (label: string, value: string) => waitFor(() => expect(field(label).value).toBe(value));
/**
 * The text of an entry includes that of its button, which is why the expected entries end in
 * "Remove".
 */
const files = () =>
  [...screen.getByRole('list', { name: 'Contract and documents' }).children].map(({ textContent }) => textContent);

it('another contract takes the place of the first, with all that was read from it and nobody has edited', async () => {
  await upload(ALDER);
  await shows('Title', 'Menus');
  // This date is entered by hand, so it has to outlive the second contract. The description came
  // from the first contract's scope, and is emptied because the second has none.
  fireEvent.change(field('End date'), { target: { value: '2031-05-01' } });
  const second = 'Client: Birch\nProject: Bags\nValue: $1,000';
  await upload(new File([second], 'b.txt'));
  await shows('Title', 'Bags');
  // Each text is sent by itself: the replaced contract must not be read again together with the
  // new one.
  expect(texts).toEqual([await ALDER.text(), second]);
  expect([field('New client name').value, field('Description').value, field('End date').value]).toEqual([
    'Birch',
    '',
    '2031-05-01',
  ]);
  expect(field('Amount (optional)').value).toBe('$1,000.00');
  await press('Create project');
  await waitFor(() => expect(onLiveCreated).toHaveBeenCalled());
  const [{ id, value }] = onLiveCreated.mock.lastCall ?? [{ id: '', value: 0 }];
  expect(value).toBe(1000);
  expect((await listFiles('work', liveNumber(id), getToken)).map(({ filename }) => filename)).toEqual(['b.txt']);
});

// The dialog gets an empty `liveCompanies`, so it offers Osterby as a new client although the
// server has it already. "Osterby Books, Inc." has to be matched with the stored "Osterby Books"
// when the project is created.
it('adds no client that a colleague has added since the dialog opened', async () => {
  await upload(contract('o.txt', 'Osterby Books, Inc.', 'Menus', '9,000'));
  await shows('New client name', 'Osterby Books, Inc.');
  await press('Create project');
  await waitFor(() => expect(onLiveCreated).toHaveBeenCalled());
  const clients = (await listCompanies(getToken)).filter(({ name }) => name.startsWith('Osterby'));
  expect(onLiveCreated.mock.lastCall?.[0]).toMatchObject({ companyName: 'Osterby Books' });
  expect(clients).toHaveLength(1);
});

// The empty list in the second case leaves `terms` and `currency` undefined, so the values must
// come from the invoice template in `data`.
it.each([
  ["the contract's terms and currency", ['Net 45', 'GBP'], ['Net 45', 'GBP']],
  ["the usual template's terms and currency, where the contract names none", [], ['Net 15', 'EUR']],
])('gives a new client %s, by which its plan is billed', async (_, [terms, currency], expected) => {
  readContractsAs({ name: 'Alder', terms, currency, proposed_invoices: [{ label: 'Menus', amount: 900 }] });
  await upload(ALDER);
  await shows('Title', 'Menus');
  await press('Create project');
  await waitFor(() => expect(onLiveCreated).toHaveBeenCalled());
  const alder = (await listCompanies(getToken)).find(({ name }) => name === 'Alder');
  expect([alder?.payment_terms, alder?.currency]).toEqual(expected);
});

// The $90 is listed as a second payment, yet the value stays at 9000 and does not become 9090.
it('counts no monthly fee towards the value of a project', async () => {
  await upload(new File([`${await ALDER.text()}\nMonthly care: $90 per month`], 'care.txt'));
  await shows('Payment 2 amount', '90');
  await press('Create project');
  await waitFor(() => expect(onLiveCreated.mock.lastCall?.[0].value).toBe(9000));
});

it('shows that a contract is being read, drops its reading with the contract, and keeps what was typed', async () => {
  const held = deferred();
  standIn.next('POST /api/contracts/extract-file', { after: held.promise });
  await upload(ALDER);
  await screen.findByText('Reading the billing terms…');
  // Both readings are held back, so the second contract is in place before the first one's answer
  // arrives. That late answer must change nothing, and the first contract's text is never sent to
  // `/works/extract`.
  const later = deferred();
  standIn.next('POST /api/contracts/extract-file', { after: later.promise });
  await upload(contract('birch.txt', 'Birch', 'Bags', '1,000'));
  // Typed while the reading is still under way, so the title "Bags" from the contract must not
  // replace it.
  fireEvent.change(field('Title'), { target: { value: 'Paper bags' } });
  held.resolve();
  later.resolve();
  await shows('New client name', 'Birch');
  expect([field('Title').value, field('Payment 1 amount').value]).toEqual(['Paper bags', '1000']);
  expect(texts).toEqual([expect.stringContaining('Birch')]);
});

it('fills what is open while the billing terms are read: a removed document and "Fees" are no entries', async () => {
  const held = deferred();
  standIn.next('POST /api/contracts/extract-file', { after: held.promise });
  await upload(ALDER);
  const add = (name: string) =>
    fireEvent.change(field('Add documents'), { target: { files: [new File(['x'], name)] } });
  // One document comes and goes and another stays while the answer is held back. Neither these
  // steps nor the press of "Fees" may keep the title and the first payment from being filled in.
  add('old.txt');
  await press('Remove old.txt');
  add('plan.txt');
  await press('Fees');
  held.resolve();
  await shows('Title', 'Menus');
  expect(files()).toEqual(['Contract · alder.txtRemove', 'Document · plan.txtRemove']);
  expect(field('Payment 1 amount').value).toBe('9000');
});

/** Answers each reading of a contract's billing terms. */
function readContractsAs(answer: ContractExtraction) {
  const serve = fetch;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    path === '/contracts/extract-file' ? Promise.resolve(Response.json(answer)) : serve(path, ask),
  );
}

it('shows the payments of a new client in the currency that its contract names', async () => {
  readContractsAs({ name: 'Alder', currency: 'GBP', proposed_invoices: [{ label: 'Menus', amount: 900 }] });
  await upload(new File(['Client: Alder\nProject: Menus'], 'alder.txt'));
  await shows('Title', 'Menus');
  expect(field('Amount (optional)').value).toBe('£900.00');
  // The search is for an element whose whole text is the sign, so the formatted amount above can't
  // satisfy it.
  expect(screen.getByText('£')).toBeDefined();
});

// The one proposed invoice has an amount of 0. It must not stop the project from being created.
it('creates a project from a contract without amounts, which has no payments', async () => {
  readContractsAs({ name: 'Alder', proposed_invoices: [{ label: 'Contract draft invoice', amount: 0 }] });
  await upload(new File(['Client: Alder\nProject: Menus'], 'alder.txt'));
  await shows('Title', 'Menus');
  await press('Create project');
  await waitFor(() => expect(onLiveCreated).toHaveBeenCalled());
});

it('says why the server has refused a project, also in words that the form itself uses', async () => {
  await upload(ALDER);
  await shows('Title', 'Menus');
  fireEvent.change(field('Title'), { target: { value: '' } });
  await press('Create project');
  expect(screen.getByRole('alert').textContent).toBe('Enter a title.');
  fireEvent.change(field('Title'), { target: { value: 'Menus' } });
  // The form's own message has to be gone first, or the search for an alert below could find it in
  // place of the server's.
  expect(screen.queryByRole('alert')).toBeNull();
  // Replaces the answer to the next request of this kind, after the form's own check has passed.
  standIn.next('POST /api/works', { status: 422, detail: "The billing plan can't be read." });
  await press('Create project');
  expect((await screen.findByRole('alert')).textContent).toBe("The billing plan can't be read.");
});

it('payments on the end date move with it, once the field is left', async () => {
  await upload(new File(['Client: Alder\nProject: Menus\nEnd: 2031-05-01\nPrinting: $100 May 1, 2031'], 'alder.txt'));
  await shows('End date', '2031-05-01');
  fireEvent.focus(field('End date'));
  // A date field can hold a year such as 0003 while 2033 is being typed. The payment must not
  // follow that value, so it moves when the field is left. It was due on the old end date, and is
  // therefore stored as due at the end, now 2033-05-01.
  for (const value of ['0003-05-01', '2033-05-01']) fireEvent.change(field('End date'), { target: { value } });
  fireEvent.blur(field('End date'));
  await press('Create project');
  await waitFor(() => expect(onLiveCreated).toHaveBeenCalled());
  const { payment } = await getWork(liveNumber(onLiveCreated.mock.lastCall?.[0].id ?? ''), getToken);
  expect(payment).toMatchObject({ items: [{ billWhen: { type: 'end' }, endDate: '2033-05-01' }] });
});

// "Birch, LLC" and "Birch" count as one client. The paste therefore changes the title, while the
// contract file and its payment of 9000 stay.
it('a mail of the same client, written in another way, adds to its contract', async () => {
  await upload(contract('birch.pdf', 'Birch, LLC', 'Menus', '9,000'));
  await shows('Title', 'Menus');
  await press('Extract from paste');
  await shows('Title', 'Labels');
  expect(files()).toContain('Contract · birch.pdfRemove');
  expect(field('Payment 1 amount').value).toBe('9000');
});

const FEES = `${text('Cedar', 'Posters', '9,000')}\nDesign: $1,000\nCedar, 4 Rope Walk`;
/**
 * Shares its first and last lines with `FEES`, as mails of one client do. Such shared lines must
 * not make it pass for a part of the earlier text.
 */
const NEXT_MAIL = 'Client: Cedar\nHanging: $500\nCedar, 4 Rope Walk';

// The last value of each case is the text of the second reading. A paste that repeats the file's
// text, or a part of it, adds nothing. One that contains the whole text and more takes its place,
// and a different mail is put after it.
it.each([
  ['as it was', FEES, FEES],
  ['with other blanks', FEES.replaceAll('\n', ' \r\n\r\n'), FEES],
  ['in part', 'Design: $1,000', FEES],
  ['with another fee', `${FEES}\nHanging: $500`, `${FEES}\nHanging: $500`],
  ['with the next mail in its place', NEXT_MAIL, `${FEES}\n${NEXT_MAIL}`],
])('after a text file, its text counts once when it is pasted %s', async (_, pasted, expected) => {
  await upload(new File([FEES], 'fees.txt'));
  await shows('Title', 'Posters');
  fireEvent.change(field('Paste an email, note, or contract text.'), { target: { value: pasted } });
  await press('Extract from paste');
  // Line breaks and the blanks around them are made equal, so the comparison is about the lines
  // and not about how they are separated.
  const inLines = () => texts.map((one) => one.replace(/\s*\n\s*/g, '\n'));
  await waitFor(() => expect(inLines()).toEqual([FEES, expected]));
});

it('lists each file that will be uploaded, until it is removed or a paste names another company', async () => {
  const pdf = contract('alder.pdf', 'Alder', 'Menus', '9,000');
  await upload(pdf);
  await shows('Title', 'Menus');
  fireEvent.change(field('Add documents'), { target: { files: [new File(['x'], 'plan.txt')] } });
  expect(files()).toEqual(['Contract · alder.pdfRemove', 'Document · plan.txtRemove']);
  await press('Remove plan.txt');
  // One refusal is set up, so the first press fails and the second sends the same paste again.
  // This is why `PASTE` is in `texts` twice. The PDF adds nothing to that list.
  standIn.next('POST /api/works/extract', { status: 422, detail: 'Not now.' });
  await press('Extract from paste');
  await screen.findByText('Not now.');
  await press('Extract from paste');
  await shows('New client name', 'Birch');
  // The paste names Birch, so Alder's file goes, and its payment with it.
  expect(files()).toEqual(['Contract · Pasted text']);
  expect(texts).toEqual([PASTE, PASTE]);
  expect(screen.queryByLabelText('Payment 1 amount')).toBeNull();
  await upload(pdf);
  await shows('Title', 'Menus');
  await press('Remove alder.pdf');
  expect(screen.queryByText(/alder\.pdf/)).toBeNull();

  fireEvent.change(field('Add documents'), { target: { files: [new File(['x'], 'plan.txt')] } });
  // The refused document does not undo the project: it is created, and the failure is reported
  // beside it. The server's full stop is dropped within the brackets.
  standIn.next('POST /api/files/upload-url', { status: 409, detail: 'No room.' });
  await press('Create project');
  await waitFor(() => expect(onLiveCreated.mock.lastCall?.[1]).toBe('plan.txt was not uploaded (No room)'));
});
