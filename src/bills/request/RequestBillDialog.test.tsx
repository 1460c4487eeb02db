/*
 * Drives the dialog as a user would, against an in-memory server that replaces fetch. The helpers
 * open the dialog, choose options, press buttons and collect posted bodies. The cases follow the
 * link between vendor and address, what is posted, and what a second press does after a partial
 * failure. The vendors handed to the dialog are fixed data, while works, contacts and created
 * companies come from the server.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { findBrokenFields } from '../../../tests/broken-fields';
import { noTo } from '../../../tests/question';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { submitBillLink } from '../../bill-link/bill-link-api';
import { listAllContacts, listCompanies } from '../../companies/company-list';
import { ConfirmHost } from '../../kit/pop-ups/ConfirmHost';
import { listWorks } from '../../work/work-list';
import { createBillRequest } from '../bill-request-api';
import { RequestBillDialog } from './RequestBillDialog';

// Overrides a single setting and keeps the rest of the module, so that the dialog and the list
// helpers talk to the stubbed fetch.
vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

/**
 * The odd entries serve the cases below: an address with capitals and a trailing space, one
 * address shared by Elm and Fir, a vendor with no address, and two vendors named Fir.
 */
const VENDORS = [
  { id: 'live-1', name: 'Oak', emails: ['oak@x.co'] },
  { id: 'live-2', name: 'Elm', emails: ['elm@x.co', 'Books@Elm.co ', 'both@x.co'] },
  { id: 'live-3', name: 'Yew', emails: [] },
  { id: 'live-4', name: 'Fir', emails: ['fir@x.co', 'both@x.co'] },
  { id: 'live-5', name: 'Fir', emails: ['fir@y.co'] },
];

let standIn: ReturnType<typeof createStandIn>;
beforeEach(() => {
  standIn = createStandIn();
  // Callers pass a bare path, but Request needs an absolute URL here, hence the origin in front.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  // Vitest runs a function returned from beforeEach as the cleanup of that test, so no stub
  // reaches the next one.
  return () => vi.unstubAllGlobals();
});

/**
 * The list of works is passed empty on purpose of the props' fallback; names chosen in the tests
 * must come from the dialog's own load.
 */
async function open(seedFiles: File[] = [], mayAddVendor = true) {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const done = vi.fn();
  render(
    <RequestBillDialog
      getToken={getToken}
      seedFiles={seedFiles}
      mayAddVendor={mayAddVendor}
      vendors={VENDORS}
      works={[]}
      onClose={() => {}}
      onSent={done}
      onVendorCreated={() => {}}
    />,
  );
  return { getToken, done };
}

const field = (name: string) => screen.getByLabelText<HTMLInputElement>(name);
async function choose(list: string, name: string) {
  await userEvent.click(field(list));
  await userEvent.click(await screen.findByRole('option', { name }));
}
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

/** Sends the request, and gives the bodies of what is posted. */
async function send(done: () => void) {
  // The spy starts after the dialog has opened and still calls through. Only bodies posted from
  // the press onwards are collected; other methods map to an empty array, which flatMap drops.
  const sent = vi.spyOn(globalThis, 'fetch');
  await press('Send link');
  await expect.poll(() => done).toHaveBeenCalled();
  return sent.mock.calls.flatMap(([, ask]) => (ask?.method === 'POST' ? JSON.parse(`${ask.body}`) : []));
}

it.each([
  ['', ['Oak', 'Elm'], 'elm@x.co'],
  ['', ['Oak', 'Yew'], ''],
  ['', ['Oak', '+ New vendor'], ''],
  ['typed@x.co', ['Yew'], 'typed@x.co'],
  ['oak@x.co', ['Yew'], ''],
  ['typed@x.co', ['Yew', '+ New vendor', 'Oak', 'Yew'], ''],
])('after "%s" and the choice of %j, the link goes to "%s"', async (typed, choices, email) => {
  await open();
  if (typed) await userEvent.type(field('Vendor email'), typed);
  for (const vendor of choices) await choose('Vendor', vendor);
  expect(field('Vendor email').value).toBe(email);
  expect(await findBrokenFields()).toEqual([]);
});

it('tells two vendors of one name apart by their addresses', async () => {
  await open();
  await userEvent.click(field('Vendor'));
  const options = screen.getAllByRole('option').map(({ textContent }) => textContent);
  // Only the names that occur twice get an address added.
  expect(options).toEqual(['+ New vendor', 'Oak', 'Elm', 'Yew', 'Fir · fir@x.co', 'Fir · fir@y.co']);
});

it('offers no new vendor to somebody who may not add one', async () => {
  await open([], false);
  await userEvent.click(field('Vendor'));
  // queryByRole gives null for a missing option, whereas getByText below throws and so is an
  // assertion by itself.
  expect(screen.queryByRole('option', { name: '+ New vendor' })).toBeNull();
  screen.getByText(/a colleague who manages contacts, can add one/);
});

it.each([true, false])('asks for what was typed and chosen, with the invitation ticked: %s', async (isTicked) => {
  const { done, getToken } = await open();
  const work = (await listWorks(getToken)).find(({ name }) => name === 'Tap room boards');
  await choose('Vendor', 'Elm');
  await userEvent.type(field('What is the bill for?'), 'March');
  await choose('Work', 'Tap room boards');
  // The box starts ticked, so a click is needed only for the unticked case.
  if (!isTicked) await userEvent.click(screen.getByLabelText(/^Invite them to Plovrin/));
  expect(await send(done)).toEqual([
    { email: 'elm@x.co', purpose: 'March', work_id: work?.id, company_id: 2, invite: isTicked },
  ]);
});

it.each([
  ['books@elm.co', 'Elm', 2],
  ['both@x.co', 'Not in the vendor list', null],
  ['new@x.co', 'Not in the vendor list', null],
])('files the bill that "%s" is asked for under "%s"', async (email, vendor, company_id) => {
  const { done } = await open();
  await userEvent.type(field('Vendor email'), email);
  expect(field('Vendor').textContent).toBe(vendor);
  expect(await send(done)).toMatchObject([{ email, company_id }]);
});

it('files the bill of a listed vendor under them when whoever asked for it could see no vendors', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const [vendor] = await listCompanies(getToken, 'supplier');
  const contact = (await listAllContacts(getToken)).find(({ company_id }) => company_id === vendor?.id);
  // Upper case shows that the server's match ignores case too. The request carries no company_id,
  // so the address is all that can lead to the vendor.
  const email = `${contact?.email.toUpperCase()}`;
  const request = { email, purpose: '', work_id: null, company_id: null, invite: false };
  const { token } = await createBillRequest(request, getToken);
  const lines = [{ description: 'Oak', amount: '400.00' }];
  const bill = { company_name: 'Vic', contact_name: 'Vic', payment_terms: 'Net 30', notes: '', number: '', lines };
  expect(await submitBillLink(token, bill)).toMatchObject({ supplier_name: vendor?.name });
});

it('names the file that the vendor does not get, attaches the one behind it, and tries that file again', async () => {
  const { done } = await open([new File(['1'], 'oak.txt'), new File(['2'], 'elm.txt')]);
  await userEvent.type(field('Vendor email'), 'joiner@x.co');
  // Holds the stub from beforeEach, so that calls which are not refused still reach the server.
  // Within this test the name hides the send helper.
  const send = fetch;
  let uploads = 0;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    // The counter rises only for paths that end in /files, because || stops before it for the
    // others. The first upload is refused and later ones pass.
    if (!path.endsWith('/files') || ++uploads !== 1) return send(path, ask);
    return Promise.resolve(Response.json({ detail: 'Too large.' }, { status: 422 }));
  });
  await press('Send link');
  expect((await screen.findByRole('alert')).textContent).toBe('Not attached: oak.txt. Too large. Try again');
  // Both files were tried although the first failed, and onSent has not been called yet.
  expect([uploads, done.mock.calls]).toEqual([2, []]);
  await press('Copy link');
  await screen.findByRole('button', { name: 'Copied' });
  await press('Try again');
  await expect.poll(() => done.mock.calls.length).toBe(1);
  // Three uploads in total: two at first, then oak.txt alone. The file that went through is not
  // sent again.
  expect([uploads, screen.queryByRole('alert')]).toEqual([3, null]);
});

it('names the files that a logged bill has no room for', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const nothing = () => {};
  const events = { onClose: nothing, onSent: nothing, onVendorCreated: nothing };
  render(<RequestBillDialog own getToken={getToken} {...events} vendors={VENDORS} works={[]} mayAddVendor />);
  // Ten files are two more than fit. Removing the first moves 9.pdf into the eighth place, so only
  // 10.pdf stays left out.
  const files = Array.from({ length: 10 }, (_, at) => new File(['1'], `${at + 1}.pdf`));
  await userEvent.upload(screen.getByLabelText('Choose files'), files);
  screen.getByText('A bill takes 8 files. Left out: 9.pdf, 10.pdf.');
  await userEvent.click(screen.getAllByRole('button', { name: 'Remove' })[0] as HTMLElement);
  screen.getByText('A bill takes 8 files. Left out: 10.pdf.');
});

it('asks before a listed vendor gets a second entry', async () => {
  const { done } = await open();
  // The question is drawn by this host and not by the dialog, so it has to be rendered as well.
  render(<ConfirmHost />);
  await choose('Vendor', '+ New vendor');
  await userEvent.type(field('Vendor name'), 'halverd electric');
  await userEvent.click(await noTo('Create a second Halverd Electric?', ['Send link']));
  // Declining keeps the typed name in the form and sends nothing.
  expect([field('Vendor name').value, done.mock.calls]).toEqual(['halverd electric', []]);
});

it('says that a new vendor exists although the request was refused, and corrects its address at another try', async () => {
  const { getToken, done } = await open();
  await choose('Vendor', '+ New vendor');
  await userEvent.type(field('Vendor name'), 'Ash Tools');
  await userEvent.type(field('Vendor email'), 'ash@x.c');
  // The vendor is created first and only the request after it is refused, which leaves the
  // half-finished state that this test is about.
  standIn.next('POST /api/bills/requests', { status: 422, detail: 'No such mailbox.' });
  await press('Send link');
  await screen.findByText('No such mailbox.');
  await screen.findByText(/^Ash Tools is a vendor by now\./);
  await userEvent.type(field('Vendor email'), 'o');
  await press('Send link');
  await expect.poll(() => done.mock.calls.length).toBe(1);
  // One company means that the second press reused the vendor, and the contact below holds the
  // corrected address.
  expect((await listCompanies(getToken, 'supplier')).filter(({ name }) => name === 'Ash Tools')).toHaveLength(1);
  const contacts = (await listAllContacts(getToken)).filter(({ name }) => name === 'Ash Tools');
  expect(contacts.map(({ email }) => email)).toEqual(['ash@x.co']);
});
