import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { getCompany, patchCompany, patchContact } from '../../companies/company-api';
import { listCompanies } from '../../companies/company-list';
import { getVendorBillSchedule } from '../../companies/vendor-api';
import { pluralize } from '../../lib/formats/plural';
import { apiPost } from '../../lib/requests/api';
import { liveContactNumber, liveId } from '../../state/ids';
import type { PlatformInvoice } from '../../state/invoice';
import { showAndReload } from '../lists/loader';
import { isArriving } from '../lists/shown';
import { go } from '../place/go';
import type { Place } from '../place/place';
import { closeCompany, openCompany, openVendors } from '../place/steps';
import { createStarter } from '../start';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { CompaniesSection } from './CompaniesSection';

// Vitest moves this call above the imports, so the modules imported above already see the changed
// setting. The other exports stay as they are.
vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

let standIn: ReturnType<typeof createStandIn>;
/** Answers that replace the stand-in's, by the end of the path. */
let answers: Record<string, () => Response | Promise<Response>>;
/**
 * Does nothing until `open` has replaced it, so the cleanup can call it even if a test fails
 * before that.
 */
let stop = () => {};

beforeEach(() => {
  standIn = createStandIn();
  answers = {};
  // DOM emulations such as jsdom have no `scrollIntoView`, and code that calls it would throw.
  Element.prototype.scrollIntoView = vi.fn();
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    // The first ending that matches wins, and the HTTP method plays no part: an answer for
    // `/bills` would also serve a POST there. The query string belongs to the path, so an ending
    // can pick out one query. Answers are functions because the body of a `Response` can be read
    // just once.
    const own = Object.entries(answers).find(([end]) => path.endsWith(end))?.[1];
    return own ? own() : standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
});
afterEach(() => {
  // Stops the workspace while `fetch` is still stubbed, so that nothing it does until then reaches
  // the real one.
  stop();
  vi.unstubAllGlobals();
});

/**
 * `prepare` gets the id of the company before the workspace starts, so answers set there already
 * hold for its first lists. Answers set after `open` has returned may come too late for those. The
 * lists can still be loading on return, so tests have to wait for what they look for.
 */
async function open(name: string, companyTab: Place['companyTab'], prepare?: (id: number) => void) {
  const { getToken, getMe } = await testSession(standIn, 'ana@x.co');
  // Without a match the id is 0, and the test then fails at a later step.
  const id = (await listCompanies(getToken)).find((company) => company.name.includes(name))?.id ?? 0;
  prepare?.(id);
  const session = { user: null, me: await getMe(), getToken };
  const w = createWorkspace(session, new URL(`${TEST_ORIGIN}/app/companies/`));
  stop = createStarter(w)();
  // Goes to the company before rendering, so the first render already has it open on the wanted
  // tab.
  go(w, openCompany(liveId(id)), { companyTab });
  render(
    <AuthContext value={session as unknown as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <CompaniesSection />
      </WorkspaceProvider>
    </AuthContext>,
  );
  return { w, id, getToken };
}
/**
 * Waits for the element to appear and fails if more than one matches, so the name must be unique
 * on the page at that moment.
 */
const press = async (name: string | RegExp, role = 'button') =>
  userEvent.click(await screen.findByRole(role, { name }));
/**
 * The option is looked up after the click, once the list has opened.
 */
async function choose(select: string, option: string | RegExp) {
  await userEvent.click(await screen.findByLabelText(select));
  await press(option, 'option');
}

it("opens a client's invoice with a way back to the Money tab", async () => {
  const { w } = await open('Kelluna', 'overview');
  await screen.findByRole('list', { name: 'projects' });
  await press(/Money/, 'tab');
  const [row] = within(await screen.findByRole('list', { name: 'invoices' })).getAllByRole('button');
  await userEvent.click(row as HTMLElement);
  // The tab labelled Money is called `financials` in the place.
  expect(w.getState().place).toMatchObject({ nav: 'money', previewBack: { tab: 'financials' } });
});

// Both sides change the email and the colleague alone changes the phone. The first Save therefore
// stops with a notice, and the second one sends. Cancel closes the form while that save is still
// under way, and the edit button must stay disabled until it is answered; otherwise a new form
// could start from values about to be replaced.
it('edits a contact again only after its earlier save, and starts from what that has stored', async () => {
  const { w, getToken } = await open('Kelluna', 'overview');
  const edit = await screen.findByRole<HTMLButtonElement>('button', { name: 'Edit Petra Solheim' });
  const contact = w.getState().lists.directory.value.contacts.find(({ name }) => name === 'Petra Solheim');
  const id = liveContactNumber(contact?.id ?? '');
  const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
  await userEvent.click(edit);
  await patchContact(id, { phone: '555', email: 'old@kelluna.example' }, getToken);
  const { promise, resolve } = deferred();
  // Has to follow the colleague's own patch, which would otherwise be the request that is held
  // back and never finish.
  standIn.next(`PATCH /api/contacts/${id}`, { after: promise });
  fireEvent.change(field('Email'), { target: { value: 'new@kelluna.example' } });
  await press('Save');
  await screen.findByText(/^A colleague has changed this contact too/);
  await press('Save');
  await press('Cancel');
  expect(edit.disabled).toBe(true);
  // The directory is loaded again after the save. The page must not need its answer.
  answers['/contacts'] = () => new Promise(() => {});
  // Lets the held save finish. Its path ends in the contact's id, so the endless `/contacts`
  // answer does not catch it. The new email and the colleague's 555 must therefore come from the
  // save itself.
  resolve();
  await waitFor(() => expect(edit.disabled).toBe(false));
  await userEvent.click(edit);
  expect([field('Email').value, field('Phone').value]).toEqual(['new@kelluna.example', '555']);
});

it('takes out a phone number that was emptied, and adds a contact who gets the invoices', async () => {
  const { w } = await open('Kelluna', 'overview');
  const contact = (wanted: string) => w.getState().lists.directory.value.contacts.find(({ name }) => name === wanted);
  const save = async () => {
    await press('Save');
    // Waits until the dialog is gone, so that the next step cannot find fields of the old one.
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  };
  await press('Edit Petra Solheim');
  // Makes sure there is a number to take out; without it the check for `undefined` below would
  // prove nothing.
  expect(contact('Petra Solheim')?.phone).toBeTruthy();
  fireEvent.change(screen.getByLabelText('Phone'), { target: { value: '' } });
  await save();
  expect(contact('Petra Solheim')?.phone).toBeUndefined();
  await press('Add a contact');
  fireEvent.change(screen.getByLabelText('Name'), { target: { value: 'Jo Berg' } });
  await save();
  // No role was picked in the form, so Billing has to be its default here.
  expect(contact('Jo Berg')?.roles).toEqual(['Billing']);
});

it.each([
  ['vendor', 'supplier'],
  ['vendor who is a client too', 'both'],
])('stores what was switched for a %s, and ships to the billing address after "Same as billing"', async (_, type) => {
  const { id, getToken } = await open('Halverd Electric', 'overview');
  // Both flags start as true, so one press on each must end in false. The two addresses differ, so
  // the copy from billing to shipping can be seen.
  const before = { active: true, track_1099: true, billing_line1: '40 Mill Road', shipping_line1: '1 Pier Road' };
  await patchCompany(id, { ...before, type }, getToken);
  await press('Edit');
  await press('Active', 'checkbox');
  await press('Contractor', 'checkbox');
  await press('Same as billing');
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getCompany(id, getToken)).toMatchObject({
    active: false,
    track_1099: false,
    billing_line1: '40 Mill Road',
    shipping_line1: '40 Mill Road',
  });
});

it("saves only the changed fields of a company, and leaves a colleague's", async () => {
  const { id, getToken } = await open('Kelluna', 'overview');
  await press('Edit');
  fireEvent.change(await screen.findByLabelText('Website'), { target: { value: 'https://kelluna.example' } });
  // Lands between opening the form and saving it. A save that sent the whole form would write the
  // old industry and city back. The fields do not overlap, so a single Save has to be enough.
  await patchCompany(id, { industry: 'Dentistry', billing_city: 'Salem' }, getToken);
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getCompany(id, getToken)).toMatchObject({
    industry: 'Dentistry',
    billing_city: 'Salem',
    website: 'https://kelluna.example',
  });
});

it('replaces an address that was changed meanwhile only after it has said so, and then as it is typed', async () => {
  const { id, getToken } = await open('Kelluna', 'overview');
  await press('Edit');
  const billing = within(await screen.findByRole('group', { name: 'Billing address' }));
  fireEvent.change(billing.getByLabelText(/line 1|Street/i), { target: { value: '40 Mill Road' } });
  const theirs = { industry: 'Dentistry', billing_line2: 'Suite 210' };
  await patchCompany(id, theirs, getToken);
  await press('Save');
  await screen.findByText(/^A colleague has changed this company too/);
  // The first Save must have stored nothing over the colleague's values, and the form already
  // shows their industry.
  expect(await getCompany(id, getToken)).toMatchObject(theirs);
  expect(screen.getByLabelText<HTMLInputElement>('Industry').value).toBe('Dentistry');
  await press('Save');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(await getCompany(id, getToken)).toMatchObject({
    industry: 'Dentistry',
    billing_line1: '40 Mill Road',
    billing_line2: '',
  });
});

it('saves terms and the monthly bill: on waits for Save, off is sent at once', async () => {
  const { id, getToken } = await open('Halverd Electric', 'financials');
  await choose('Currency', /^EUR/);
  // The colleague changes the terms while the form has a new currency. The fields differ, so both
  // values must survive one Save.
  await patchCompany(id, { payment_terms: 'Net 45' }, getToken);
  await press('Save');
  await screen.findByText('Saved');
  expect(await getCompany(id, getToken)).toMatchObject({ payment_terms: 'Net 45', currency: 'EUR' });

  const stored = () => getVendorBillSchedule(id, getToken);
  await press('Ask every month', 'checkbox');
  await choose('Day', '28');
  // Ticking the box and choosing a day are still local; the server knows of neither before Save.
  expect((await stored()).active).toBe(false);
  await press('Save');
  // Searches within the region because the terms form above has shown a "Saved" of its own.
  await within(screen.getByRole('region', { name: 'Monthly bill' })).findByText('Saved');
  expect(await stored()).toMatchObject({ active: true, day_of_month: 28 });
  await press('Ask every month', 'checkbox');
  // Switching off goes out without Save and keeps day 28. No message is awaited here, so the
  // stored schedule is asked for until it has changed.
  await waitFor(async () => expect(await stored()).toMatchObject({ active: false, day_of_month: 28 }));
});

it("corrects a client's terms and currency, and shows what is left to pay", async () => {
  const { w, id, getToken } = await open('Kelluna', 'financials');
  await screen.findByText(/^A billing plan uses these\./);
  await choose('Terms', 'Net 7');
  await choose('Currency', /^EUR/);
  // Now both sides change the same field: the form says EUR, the colleague GBP. GBP must stay
  // stored until the second Save.
  await patchCompany(id, { currency: 'GBP' }, getToken);
  await press('Save');
  await screen.findByText(/^A colleague has changed this company too/);
  expect((await getCompany(id, getToken)).currency).toBe('GBP');
  await press('Save');
  await screen.findByText('Saved');
  expect(await getCompany(id, getToken)).toMatchObject({ payment_terms: 'Net 7', currency: 'EUR' });
  expect(screen.queryByText(/^A billing plan uses these/)).toBeNull();
  // The monthly bill is offered for the vendor in the test above, but not for this client.
  expect(screen.queryByLabelText('Ask every month')).toBeNull();

  const rows = w.getState().lists.invoices.value;
  const [sent] = rows.filter(({ companyId, status }) => companyId === liveId(id) && status === 'Overdue');
  // An overdue invoice of the client lends its remaining fields. With an amount of 3000 and a
  // balance of 2000 the row must show $2,000.00, the part still open.
  const invoice = { ...sent, id: 'live-1', companyId: liveId(id), status: 'Sent', amount: 3000, balance: 2000 };
  act(() => showAndReload(w, 'invoices', () => [invoice as PlatformInvoice]));
  await screen.findByText(/^\$2,000\.00 left/);
});

it('counts the drafts of a client that have another currency than was just chosen, whatever their terms', async () => {
  await open('Kelluna', 'financials', (company_id) => {
    const row = {
      company_id,
      status: 'draft',
      currency: 'USD',
      total: 1,
      created_at: '2026-12-01',
      updated_at: '2026-12-01',
    };
    // After EUR is chosen, the USD draft and the scheduled USD invoice count, which makes 2. The
    // EUR draft already fits, and the sent invoice can no longer be corrected as a draft.
    const rows = [row, { ...row, status: 'scheduled' }, { ...row, currency: 'EUR' }, { ...row, status: 'sent' }];
    answers['/invoices'] = () => Response.json(rows.map((one, at) => ({ ...one, id: at + 1 })));
  });
  await screen.findByRole('list', { name: 'invoices' });
  await choose('Currency', /^EUR/);
  await press('Save');
  const alerts = (await screen.findAllByRole('alert')).map(({ textContent }) => textContent);
  // Compares the whole list, so a further alert, for example about terms, would fail the test.
  expect(alerts).toEqual(['Saved', 'Correct before sending: 2 drafts in another currency']);
});

it('sets the ticked clients inactive', async () => {
  const { w, id, getToken } = await open('Kelluna', 'overview');
  // `go` changes the state outside a user event, so `act` lets React finish rendering the list
  // before the checkbox is looked for.
  act(() => go(w, closeCompany));
  await press(/^Select Kelluna/, 'checkbox');
  await press('Set inactive');
  await waitFor(async () => expect((await getCompany(id, getToken)).active).toBe(false));
});

it.each([
  ['Needs Approval', '$70'],
  ['Ready to Pay', '$70'],
  ['Paid', '$0'],
])('counts a bill as owed to its vendor until it is paid: %s', async (status, owed) => {
  const { w } = await open('Halverd Electric', 'overview', (supplier_id) => {
    answers['/bills'] = () => Response.json([{ id: 1, supplier_id, amount: 70, status }]);
  });
  act(() => go(w, openVendors));
  // The row is read below without waiting, so both lists must be there first: the directory for
  // the vendor and the bills for the sum. A bill of 70 counts in full until its status is Paid,
  // then as 0.
  await waitFor(() => expect(isArriving(w.getState(), 'directory', 'bills')).toBe(false));
  within(screen.getByRole('row', { name: /Halverd Electric/ })).getByText(owed);
});

it('says how much a deleted client takes along, and forgets it everywhere', async () => {
  const { w, id } = await open('Kelluna', 'overview');
  // Agrees to the question and keeps its text, which is checked below.
  const confirm = vi.fn((_: string) => true);
  vi.stubGlobal('confirm', confirm);
  // Counts the client's projects and invoices in the workspace lists: first for the numbers
  // expected in the question, later to see both fall to 0.
  const left = () => {
    const { works, invoices } = w.getState().lists;
    return [works, invoices].map(({ value }) => value.filter(({ companyId }) => companyId === liveId(id)).length);
  };
  await screen.findByRole('list', { name: 'projects' });
  // Counting before these lists are complete would give numbers that differ from those in the
  // question.
  await waitFor(() => expect(isArriving(w.getState(), 'works', 'invoices', 'bills')).toBe(false));
  const [works = 0, invoices = 0] = left();
  await press('Delete');
  expect(confirm.mock.lastCall?.[0]).toContain(
    `its ${pluralize(works, 'project')} and ${pluralize(invoices, 'invoice')}, paid or not.`,
  );
  await waitFor(() => expect(left()).toEqual([0, 0]));
});

it('deletes no project that a colleague has just given to the client', async () => {
  const { w, id, getToken } = await open('Kelluna', 'overview');
  vi.stubGlobal('confirm', () => true);
  await screen.findByRole('list', { name: 'projects' });
  await waitFor(() => expect(isArriving(w.getState(), 'works', 'invoices', 'bills')).toBe(false));
  // Goes straight to the server, so the page does not know of the project when Delete is pressed.
  await apiPost('/works', { name: 'Shop sign', company_ids: [id] }, getToken);
  await press('Delete');
  await screen.findByText('This company has changed since you opened it. Look at it again.');
  await screen.findByText('Shop sign');
  // The first press was refused and brought the new project onto the page. Now that it is shown,
  // the same press goes through.
  await press('Delete');
  await waitFor(async () => expect((await listCompanies(getToken)).some((company) => company.id === id)).toBe(false));
});

it.each([
  ['invoice', '/invoices', 'company_id'],
  ['bill', '/bills', 'supplier_id'],
])('deletes no company that has just got a new %s', async (_, path, company) => {
  const { w, id, getToken } = await open('Kelluna', 'overview');
  vi.stubGlobal('confirm', () => true);
  await screen.findByRole('list', { name: 'projects' });
  await waitFor(() => expect(isArriving(w.getState(), 'works', 'invoices', 'bills')).toBe(false));
  const row = { id: 1, status: 'draft', created_at: '2026-12-01', updated_at: '2026-12-01' };
  // Set once the lists have arrived, so the page was drawn without this row. Invoices name the
  // company in `company_id`, bills in `supplier_id`, hence the computed key.
  answers[path] = () => Response.json([{ ...row, [company]: id }]);
  await press('Delete');
  await screen.findByText('This company has changed since you opened it. Look at it again.');
  expect((await listCompanies(getToken)).some((one) => one.id === id)).toBe(true);
});

it('says "Sent" only when the mail of a bill request went out', async () => {
  await open('Moreau', 'financials');
  await press('Resend');
  await screen.findByRole('button', { name: 'Sent' });
  answers['/resend'] = () => Response.json({ link: 'https://elsewhere.example/bill/abc', email_sent: false });
  // After a successful resend the button itself reads "Sent", and pressing it sends again. This
  // time the answer says that no mail went out, so the page must show the link and drop the claim.
  await press('Sent');
  await screen.findByText(/\/bill\/abc$/);
  expect(screen.queryByRole('button', { name: 'Sent' })).toBeNull();
});

it('invites a vendor with the chosen role', async () => {
  await open('Halverd Electric', 'overview');
  // Waits for the text of the portal role, which shows that the invitation form is ready.
  await screen.findByText('Vendor portal — own bills and expenses only.');
  await choose('Login role', 'Finance');
  await press('Invite to the team');
  await screen.findByText('Invitation emailed. They join as Finance.');
  await screen.findByText('Invited · Finance');
});

it('finds an invitation whose answer was lost, and makes no claim about its mail', async () => {
  // Arranged in `prepare` because the path needs the company's id. The page cannot tell from a
  // lost answer whether mail was sent, so it must ask the user to find out.
  await open('Halverd Electric', 'overview', (id) => standIn.next(`POST /api/companies/${id}/vendor-invite`, 'lost'));
  await screen.findByText('Vendor portal — own bills and expenses only.');
  await press('Invite to the team');
  await screen.findByText(/Ask them whether the invitation email arrived/);
});

it('shows no slot as missing while the files load or after they failed', async () => {
  const files = deferred<Response>();
  await open('Halverd Electric', 'documents', (id) => {
    answers[`company&subject_id=${id}`] = () => files.promise;
  });
  // The counts are there while the files are still pending, so they cannot depend on them. They
  // also give the number checked at the end: 2 required and 1 recommended make 3 on file.
  await screen.findByText('Required 2 of 2 · Recommended 1 of 2');
  expect(screen.queryByText('Not on file')).toBeNull();
  files.resolve(Response.json({ detail: 'Out of order.' }, { status: 500 }));
  await screen.findByText('The documents could not be loaded');
  expect(screen.getAllByText('On file')).toHaveLength(3);
});

it("refuses a selection with a file over 25 MB, and a page in the template's place", async () => {
  await open('Kelluna', 'documents');
  // One byte over the limit: 25 × 1,048,576 is 26,214,400. The size is overridden so that no such
  // file has to be built.
  const large = Object.defineProperty(new File([''], 'large.pdf'), 'size', { value: 26_214_401 });
  await userEvent.upload(await screen.findByLabelText('Upload document'), [new File(['x'], 'small.pdf'), large]);
  await screen.findByText('Nothing was uploaded. Files can be up to 25 MB, so leave out large.pdf.');
  // One file that is too large stops the whole selection, the small one included.
  expect(screen.queryByText('small.pdf')).toBeNull();

  // The status is 200, so the HTML has to be noticed by its type or content; otherwise a web page
  // would be stored as the template.
  answers['/fw9.pdf'] = () => new Response('<!doctype html>', { headers: { 'Content-Type': 'text/html' } });
  await press('From W-9 template');
  await screen.findByText('The W-9 template could not be loaded');
});
