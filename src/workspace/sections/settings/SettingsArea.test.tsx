/*
 * Drives the settings as a person would, against a simulated server that runs in the test. `open`
 * signs in, builds the workspace from an address and renders the settings with their pop-ups; the
 * tests then compare the screen, the store and what the server holds. A test that needs something
 * stored beforehand signs in with `testSession` and writes it before `open`. Requests made
 * directly with `getToken` after `open` play the colleague who works at the same time.
 */
import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Activity } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { appCode } from '../../../../stand-in/sign-in/totp.ts';
import { createStandIn } from '../../../../stand-in/stand-in.ts';
import { findBrokenFields } from '../../../../tests/broken-fields';
import { deferred } from '../../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../../auth/AuthProvider';
import { ConfirmHost } from '../../../kit/pop-ups/ConfirmHost';
import { createTyped, TypedContext } from '../../../kit/use-typed';
import { saveBlobToDevice } from '../../../lib/device/save-file';
import { apiPut } from '../../../lib/requests/api';
import { getOrganization, patchOrganization } from '../../../lib/requests/organization-api';
import { getExpensePolicy, saveExpensePolicy } from '../../../settings/expense-policy/expense-policy';
import { listNotificationPrefs } from '../../../settings/notifications/notification-prefs';
import { currentTaxYear } from '../../../settings/tax/tax-api';
import { type ApiApprovalChain, getRawApprovalChain } from '../../../team/approval-chain-list';
import { changeMemberRole, createInvitation } from '../../../team/member-api';
import { getPermissionMatrix, savePermissionMatrix } from '../../../team/permission-matrix';
import { listRoles } from '../../../team/role-api';
import { getInvoiceTemplate } from '../../../templates/invoice-template-api';
import { getInvoiceTemplateSettings, listInvoiceTemplates } from '../../../templates/invoice-template-list';
import { duplicateTemplate, saveNamedTemplate, setSendFrom } from '../../../templates/named-template-api';
import { Overlays } from '../../overlays/Overlays';
import { createStarter } from '../../start';
import type { Workspace } from '../../state';
import { createWorkspace, WorkspaceProvider } from '../../workspace';
import { SettingsArea } from './SettingsArea';

// Replaces one setting and keeps the rest of the module, so code that asks whether there is an API
// takes the path with a server.
vi.mock('../../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));
// The bytes of an upload are the business of the file tests; the browser test stores a real logo.
vi.mock('../../../files/file-api', () => ({ uploadFile: async () => ({ id: 0 }) }));
// With `spy`, the real function still runs and its calls are recorded. A test that wants no real
// saving has to give it a result itself.
vi.mock('../../../lib/device/save-file', { spy: true });

/**
 * These are set anew by `beforeEach` and `open`, and the helpers below read them, so a helper that
 * uses `w` works only after `open`.
 */
let standIn: ReturnType<typeof createStandIn>;
let w: Workspace;
/**
 * Does nothing at first, so that `afterEach` can call it even if no page has been opened yet.
 */
let stop = () => {};
/** Hides the page or shows it again, as a two-step check does. */
let setShown: (isShown: boolean) => void;
beforeEach(() => {
  standIn = createStandIn();
  // A stub, so that code which scrolls to an element can run whatever the test's DOM provides.
  Element.prototype.scrollIntoView = vi.fn();
  // The app asks for paths without the prefix, and it is added here: '/organization' arrives as
  // '/api/organization'. That is why `standIn.next` names paths with '/api', while the wrappers
  // around fetch in the tests compare them without it.
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
});
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

/**
 * The slug may carry a query, as in 'integrations?quickbooks=denied'. The returned token belongs
 * to the same person, and lets a test read or change the server's data behind the page's back.
 */
async function open(slug: string, email = 'ana@x.co') {
  const { getToken, getMe } = await testSession(standIn, email);
  // Holds just the members listed here, hence the cast. `showOrganizationName` is missing, which
  // does no harm: `then(undefined)` passes the result of the save on.
  const session = {
    user: { uid: '1', email },
    me: await getMe(),
    getToken,
    reloadMe: getMe,
  } as unknown as AuthContextValue;
  // The address has to be set first, since the workspace is created from it, and the workspace has
  // to be started before the page is rendered.
  window.history.pushState(null, '', `/app/settings/${slug}`);
  w = createWorkspace(session, new URL(window.location.href));
  stop = createStarter(w)();
  // Created outside `page`, so that hiding and showing the page again hands the same typed values
  // to the context.
  const typed = createTyped();
  // A hidden Activity cleans up the effects but keeps the state and the DOM, so coming back isn't
  // a fresh mount.
  const page = (isShown: boolean) => (
    <Activity mode={isShown ? 'visible' : 'hidden'}>
      <AuthContext value={session}>
        <WorkspaceProvider value={w}>
          <ConfirmHost />
          <TypedContext value={typed}>
            <SettingsArea />
          </TypedContext>
          <Overlays />
        </WorkspaceProvider>
      </AuthContext>
    </Activity>
  );
  const { rerender } = render(page(true));
  setShown = (isShown) => rerender(page(isShown));
  return getToken;
}

/**
 * Waits for the element, and fails if two have the name. A string has to be the whole accessible
 * name, so a part of one needs a regular expression.
 */
const find = (name: string | RegExp, role = 'button') => screen.findByRole(role, { name });
const press = async (name: string, role = 'button') => userEvent.click(await find(name, role));
const field = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
/**
 * Replaces the whole value in one change event instead of typing key by key. The field must
 * already be on the page, because `field` doesn't wait.
 */
function enter(label: string, value: string) {
  fireEvent.change(field(label), { target: { value } });
}
/**
 * Looks in the store, not on the screen, so it also works once the section that caused the notice
 * has been left.
 */
const noticed = (text: string) => waitFor(() => expect(w.getState().notice?.message).toBe(text));
/**
 * Serves in two ways: as an answer for `standIn.next`, and in `Response.json(REFUSED, REFUSED)`,
 * where the first use becomes the body with its detail and the second supplies the status 422.
 */
const REFUSED = { status: 422, detail: 'Not now.' } as const;

it('keeps edits of the organization through another section, a removed logo and a refusal', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  // Written before the page opens, so that the first read brings a logo and the form has something
  // to remove.
  await patchOrganization({ logo_url: '/logo.png' }, getToken);
  await open('organization');
  await find('Remove');
  enter('Phone', '555');
  await press('Subscriptions');
  await press('Organization');
  await press('Remove');
  await screen.findByText('None');
  // Applies to one request. The first press of the save button is refused, and the second, with
  // the same entries still in the form, reaches the server.
  standIn.next('PATCH /api/organization', REFUSED);
  await press('Save organization');
  await noticed('Not now.');
  expect(screen.queryByText('Saved')).toBeNull();
  await press('Save organization');
  await noticed('Organization saved');
  await screen.findByText('Saved');
  // The city was not touched, so 'Portland' shows that saving the phone and the logo has not
  // emptied other fields. The line after it checks that the invoice template in the store follows
  // the new phone.
  expect(await getOrganization(getToken)).toMatchObject({ phone: '555', logoUrl: '', city: 'Portland' });
  expect(w.getState().data.invoiceTemplate.companyPhone).toBe('555');
  expect(await findBrokenFields()).toEqual([]);
});

it("saves what was typed and leaves a colleague's changes, which show when the section opens again", async () => {
  const getToken = await open('organization');
  await screen.findByDisplayValue('Portland');
  // Changed after the form has been filled, so the page still shows the old city. A save that sent
  // the whole form would put 'Portland' back over 'Bangor'.
  await patchOrganization({ email: 'new@studio.example', city: 'Bangor' }, getToken);
  enter('Phone', '555');
  await press('Save organization');
  await noticed('Organization saved');
  expect(await getOrganization(getToken)).toMatchObject({ phone: '555', email: 'new@studio.example', city: 'Bangor' });

  // One field of each kind: the city is changed by the colleague alone and has to show as 'Salem',
  // while the industry is changed by both and has to keep what was typed.
  await patchOrganization({ city: 'Salem', industry: 'Theirs' }, getToken);
  enter('Industry', 'Print');
  await press('Subscriptions');
  await press('Organization');
  await screen.findByDisplayValue('Salem');
  expect(field('Industry').value).toBe('Print');

  // What both have changed stops the save once, and a part of the address keeps the other parts.
  await patchOrganization({ industry: 'Signs', postal_code: '04102' }, getToken);
  enter('Apt, suite, etc. (optional)', 'Suite 5');
  // The industry was last read as 'Theirs', is typed as 'Print' and is now stored as 'Signs', so
  // this press stops with a notice. The postal code was not typed, so '04102' simply appears in
  // the form, and the second press replaces the industry alone.
  await press('Save organization');
  await noticed('A colleague has changed the organization too. Your entries are kept: save again to replace theirs.');
  await screen.findByDisplayValue('04102');
  await press('Save organization');
  await noticed('Organization saved');
  expect(await getOrganization(getToken)).toMatchObject({
    industry: 'Print',
    addressLine2: 'Suite 5',
    postalCode: '04102',
  });
});

it('keeps a saved organization when the read from before the save answers late', async () => {
  await open('subscriptions');
  // The section reads the organization again only if the list is ready when it mounts. Without
  // this wait there might be no second read to hold back.
  await waitFor(() => expect(w.getState().lists.organization.state).toBe('ready'));
  const late = deferred();
  const send = fetch;
  // The section reads the organization twice: for the form, and for the two-step requirement.
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    // The request is answered first and the answer held afterwards, so that it carries the
    // organization as it was before the save.
    const answer = await send(path, ask);
    if (path === '/organization') await late.promise;
    return answer;
  });
  await press('Organization');
  await screen.findByDisplayValue('Portland');
  // Put back before the save, which goes to the same path and would otherwise wait for `late` too.
  // The reads already under way stay held.
  vi.stubGlobal('fetch', send);
  enter('Phone', '555');
  await press('Save organization');
  await noticed('Organization saved');
  // Now the old answer arrives, without the new phone. The form must still show '555'.
  await act(async () => late.resolve());
  expect(field('Phone').value).toBe('555');
});

// The limit is 2 × 1024 × 1024 = 2,097,152 bytes. A file of just that size passes the check and is
// refused later, because the mocked upload returns id 0, which the server doesn't know. One byte
// more, or another type, is stopped with the hint about PNG or JPEG.
it.each([
  ['image/png', 2_097_152, /^Could not upload the logo: This file does not exist/],
  ['image/png', 2_097_153, /^Use a PNG or JPEG/],
  ['image/gif', 1, /^Use a PNG or JPEG/],
])('checks a logo of type %s and %i bytes before sending it', async (type, size, text) => {
  await open('organization');
  await screen.findByDisplayValue('Portland');
  fireEvent.change(field('Upload'), { target: { files: [new File([new Uint8Array(size)], 'logo', { type })] } });
  await screen.findByText(text);
});

it('tells of a refused logo also when the settings have been left', async () => {
  await open('organization');
  await screen.findByDisplayValue('Portland');
  fireEvent.change(field('Upload'), { target: { files: [new File(['x'], 'logo', { type: 'image/png' })] } });
  // Takes the page away while the upload is still being dealt with. The refusal then has no form
  // to appear in and must reach the store's notice, which names the place it came from.
  cleanup();
  await waitFor(() => expect(w.getState().notice?.message).toMatch(/^Not saved in “.+”: This file does not exist/));
});

it('asks before a website replaces edits, and says when its address is refused', async () => {
  await open('organization');
  await screen.findByDisplayValue('Portland');
  // The first press is refused for the address in the field at that moment. Escape closes what it
  // opened, so that the second press, with an address entered, can lead to the question and its
  // 'Continue'.
  await press('Fill from website');
  await screen.findByText('Enter a public https website address.');
  await userEvent.keyboard('{Escape}');
  enter('Website', 'lark.example');
  await press('Fill from website');
  await press('Continue');
  await screen.findByDisplayValue('hello@lark.example');
});

// In the second row the server has stored its findings by the time the answer arrives. The billing
// email set back by hand equals the value from before, yet differs from what is now stored, so the
// save has to send it. The phone is left as found and must be stored in both rows.
it.each([
  ['proposes', false],
  ['stores', true],
])('saves what a website has told, and a field that was set back, where the server only %s it', async (_, stores) => {
  const getToken = await open('organization');
  await screen.findByDisplayValue('Portland');
  // Read before the website is asked: the phone to see that it has changed, the email to type it
  // in again.
  const [phone, email] = [field('Phone').value, field('Billing email').value];
  const send = fetch;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const found = { phone: '(207) 555-0101', email: 'hello@lark.example' };
    if (stores && path === '/organization/extract') await patchOrganization(found, getToken);
    return send(path, ask);
  });
  enter('Website', 'lark.example');
  await press('Fill from website');
  await press('Continue');
  await screen.findByDisplayValue('hello@lark.example');
  expect(field('Phone').value).not.toBe(phone);
  enter('Billing email', email);
  await press('Save organization');
  await noticed('Organization saved');
  expect(await getOrganization(getToken)).toMatchObject({ phone: '(207) 555-0101', email, industry: 'Consulting' });
});

it('sets the organization up again without undoing what a colleague has changed', async () => {
  const getToken = await open('organization');
  await screen.findByDisplayValue('Portland');
  await press('Replay onboarding');
  await userEvent.type(await screen.findByLabelText('Company website'), 'lark.example');
  await press('Extract from website');
  // The organization form is still on the page behind the dialog, and could show the same value,
  // so the search is limited to the dialog.
  const dialog = within(await find(/Set up your organization/, 'dialog'));
  await dialog.findByDisplayValue('hello@lark.example');
  // Comes after the dialog has filled its fields, so its postal code is out of date by now. The
  // save has to leave out what the person has not changed.
  await patchOrganization({ postal_code: '04102' }, getToken);
  await press('Save & continue');
  await noticed('Organization ready');
  expect(await getOrganization(getToken)).toMatchObject({ email: 'hello@lark.example', postalCode: '04102' });
});

// The wrapper signs the logo's address anew in each answer about the organization, as in
// 'old.png?signature=1' and then 'old.png?signature=2'. Compared as plain text, an untouched logo
// would look edited after each read and be sent along with the next save.
it('takes the logo for the same while only the signature of its address differs', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  await patchOrganization({ logo_url: 'https://files.x.co/old.png' }, getToken);
  const send = fetch;
  const saved: object[] = [];
  let reads = 0;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    // Collects the bodies of the saves, so that the test can see which fields were sent and not
    // just what the server made of them.
    if (ask?.method === 'PATCH') saved.push(JSON.parse(`${ask.body}`));
    const answer = await send(path, ask);
    if (!path.startsWith('/organization')) return answer;
    const record = await answer.json();
    const logo = path === '/organization/extract' ? 'https://lark.example/new.png' : record.logo_url;
    return Response.json({ ...record, logo_url: `${logo}?signature=${++reads}` });
  });
  await open('organization');
  await screen.findByDisplayValue('Portland');
  enter('Website', 'lark.example');
  await press('Fill from website');
  await press('Continue');
  await screen.findByDisplayValue('hello@lark.example');
  await press('Save organization');
  await noticed('Organization saved');
  // The website has brought another file, 'new.png' for 'old.png', so this difference is real and
  // must be sent.
  expect(saved.at(-1)).toMatchObject({ logo_url: expect.stringContaining('new.png') });

  await press('Replay onboarding');
  await userEvent.type(await screen.findByLabelText('Company website'), '.invalid');
  // This attempt ends in an alert and brings no new logo, so the save that follows must not
  // mention one.
  await press('Extract from website');
  await find('Company details', 'alertdialog');
  await userEvent.keyboard('{Escape}');
  await press('Save & continue');
  await noticed('Organization ready');
  expect(saved.at(-1)).not.toHaveProperty('logo_url');
});

it('stays in onboarding until the server has taken the skip', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  // With this flag off, the onboarding opens by itself, whichever section the address names.
  await patchOrganization({ onboarding_completed: false }, getToken);
  await open('subscriptions');
  await screen.findByLabelText('Company website');
  enter('Company website', 'lark.invalid');
  await press('Extract from website');
  await find('Company details', 'alertdialog');
  await userEvent.keyboard('{Escape}');
  expect(field('Website').value).toBe('https://lark.invalid');
  // Refuses the first skip. The dialog has to stay, or the second press would find no button; it
  // closes once the server has accepted the change.
  standIn.next('PATCH /api/organization', REFUSED);
  await press('Skip for now');
  await noticed('Not now.');
  await press('Skip for now');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect((await getOrganization(getToken)).onboardingCompleted).toBe(true);
});

it('lets a slow website be skipped', async () => {
  await open('organization');
  await screen.findByDisplayValue('Portland');
  await press('Replay onboarding');
  await userEvent.type(await screen.findByLabelText('Company website'), 'lark.example');
  // Nobody resolves this promise, so the extraction gets no answer for the rest of the test.
  // Skipping has to close the dialog without waiting for it.
  standIn.next('POST /api/organization/extract', { after: deferred<void>().promise });
  await press('Extract from website');
  await press('Skip for now');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

it.each([
  ['users', 'members', "Couldn't load your team — Not for you."],
  ['organization', 'organization', 'The organization could not be loaded. Not for you.'],
])('does not show the section %s as empty when its read is forbidden', async (slug, path, text) => {
  const send = fetch;
  vi.stubGlobal('fetch', async (asked: string, ask?: RequestInit) =>
    asked === `/${path}` ? Response.json({ detail: 'Not for you.' }, { status: 403 }) : send(asked, ask),
  );
  await open(slug);
  await screen.findByText(text);
});

/** Holds back the answer to the switches of mentions. */
function holdMentioned() {
  // Looks for the word in the request's body. A request without a body becomes the text
  // 'undefined' and passes through, as do the saves of other switches. The test gets the pending
  // answer and decides when it comes.
  const answer = deferred<Response>();
  const send = fetch;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    `${ask?.body}`.includes('mentioned') ? answer.promise : send(path, ask),
  );
  return answer;
}

it('turns back only the notification switch that failed', async () => {
  await open('notifications');
  const first = await find('Mentioned — Email', 'switch');
  const answer = holdMentioned();
  await userEvent.click(first);
  // The switch turns at once, while its answer is still held back.
  expect(first.getAttribute('aria-checked')).toBe('false');
  const second = await find('Assigned work — In-app', 'switch');
  await userEvent.click(second);
  // The second switch has to be saved before the first is refused. The refusal then arrives when a
  // newer state exists, and must turn back the first switch alone instead of restoring both.
  await waitFor(() => expect(second.hasAttribute('disabled')).toBe(false));
  await act(async () => answer.resolve(Response.json(REFUSED, REFUSED)));
  await screen.findByText("Couldn't save that — Not now. It has been reverted.");
  await waitFor(() =>
    expect([first.getAttribute('aria-checked'), second.getAttribute('aria-checked')]).toEqual(['true', 'false']),
  );
});

it.each([
  ['Mentioned', 'Email', 'email'],
  ['Approval requested', 'Slack', 'slack'],
] as const)('saves the switch %s — %s as such, and no other', async (event, column, channel) => {
  const getToken = await open('notifications');
  const before = await listNotificationPrefs(getToken);
  await press(`${event} — ${column}`, 'switch');
  // Builds the whole list as it should be, with one channel of one event reversed. For the first
  // row that is `email` of 'Mentioned'. Comparing the full list also catches a save that changes
  // another switch.
  const expected = before.map((pref) => (pref.label === event ? { ...pref, [channel]: !pref[channel] } : pref));
  await waitFor(async () => expect(await listNotificationPrefs(getToken)).toEqual(expected));
});

it('tells of a refused notification switch also when another section is open', async () => {
  await open('notifications');
  const answer = holdMentioned();
  await press('Mentioned — Email', 'switch');
  await press('Subscriptions');
  // The refusal comes after the section has been left, so the message has to name the section it
  // is about.
  answer.resolve(Response.json(REFUSED, REFUSED));
  await noticed('Not saved in “Notifications”: Not now.');
});

it('keeps unsaved roles through a two-step check, and asks before another section opens', async () => {
  await open('roles');
  const [grant] = await screen.findAllByTitle('Revoke for Finance');
  // The button is disabled at first and again after the page has been hidden, so it is waited for
  // before the click and after the return.
  const isReady = () => waitFor(() => expect(grant).toHaveProperty('disabled', false));
  await isReady();
  await userEvent.click(grant as HTMLElement);
  // Hides and shows the page. Activity keeps the DOM, so `grant` is still the same button and its
  // 'no' proves that the unsaved change was kept.
  setShown(false);
  setShown(true);
  await isReady();
  expect(grant?.textContent).toBe('no');
  await press('Subscriptions');
  // Confirms that the changes may be lost. Opening the roles again then has to show the stored
  // 'yes'.
  await press('Leave');
  await press('Roles');
  const [after] = await screen.findAllByTitle('Revoke for Finance');
  expect(after?.textContent).toBe('yes');
});

it("shows how connecting QuickBooks ended, also when Google's status can't be read", async () => {
  // Google's status fails on purpose, to show that one failed integration doesn't hide what is
  // said about the other. The query must be gone afterwards, or a reload would tell the outcome
  // again.
  standIn.next('GET /api/integrations/google', REFUSED);
  await open('integrations?quickbooks=denied');
  await screen.findByText('QuickBooks was not connected: no permission was granted.');
  await screen.findByText('Could not load Google status: Not now.');
  expect(window.location.search).toBe('');
});

// Both switches begin with the same words, so the first pattern excludes ' email' after them;
// without that it would match two elements. The pairs give the link on the invoice first and the
// one in the email second: switching off the first turns [true, true] into [false, true].
it.each([
  [/^Pay link on the invoice(?! email)/, [false, true]],
  [/^Pay link on the invoice email/, [true, false]],
])('gives the invoice defaults a pay link that was switched off: %s', async (name, expected) => {
  await open('payment-methods');
  await press('Receive invoice payments', 'tab');
  const payLink = await screen.findByRole('switch', { name });
  // The switch is disabled until its settings have been read, and a click before that would do
  // nothing.
  await waitFor(() => expect(payLink.hasAttribute('disabled')).toBe(false));
  const links = () => {
    const { includePaymentLink, emailIncludePaymentLink } = w.getState().data.invoiceTemplate;
    return [includePaymentLink, emailIncludePaymentLink];
  };
  expect(links()).toEqual([true, true]);
  await userEvent.click(payLink);
  await waitFor(() => expect(links()).toEqual(expected));
});

it('saves the expense policy only after it has been read', async () => {
  standIn.next('GET /api/expense-report-settings', REFUSED);
  await open('expense-reports');
  await screen.findByText('Not now.');
  // A form with a save button here would hold values that nobody has read, and could store them
  // over the real policy. 'Try again' succeeds because the refusal applied to one request.
  expect(screen.queryByRole('button', { name: 'Save' })).toBeNull();
  await press('Try again');
  await find('Save');
  enter('Max receipt age (days)', '30');
  // A comma is accepted as the decimal sign, so '0,8' is shown later as 0.8 per mile. The amount
  // with a currency sign can't be read, and the save stops with the field's name until a plain
  // '40' is entered.
  enter('Mileage rate ($/mile)', '0,8');
  enter('Receipt required over ($)', '€40');
  await press('Save');
  await screen.findByText(/^Receipt required over \(\$\) can't be read\./);
  enter('Receipt required over ($)', '40');
  await press('Save');
  await screen.findByText('Saved');
  await press('Subscriptions');
  await press('Expense reports');
  await screen.findByText(/within 30 days/);
  await screen.findByText(/\$0\.8 per mile/);
});

it('offers no approval chain that has not been read', async () => {
  // One of the two chains fails. The other keeps its row and can be switched, and the failed one
  // appears only after it has been read.
  standIn.next('GET /api/approval-chains/expense_report', REFUSED);
  await open('approvals');
  await find('Invoice approval', 'rowheader');
  expect(screen.queryByText('Expense report')).toBeNull();
  // The pattern fits both 'Enabled' and 'Disabled', so the test doesn't depend on how the chain
  // starts: it compares the text before and after.
  const status = screen.getByRole('button', { name: /abled$/ });
  const before = status.textContent;
  await userEvent.click(status);
  await noticed('Approval process saved');
  expect(status.textContent).not.toBe(before);
  await press('Try again');
  await find('Expense report', 'rowheader');
});

it("saves an approval chain without undoing a colleague's steps or switch", async () => {
  const getToken = await open('subscriptions');
  // Makes sure that the store holds the chain as it was at first, so that the colleague's save on
  // the next lines makes it out of date.
  await waitFor(() => expect(w.getState().lists.invoiceApprovals.state).toBe('ready'));
  const { steps } = await getRawApprovalChain('invoice', getToken);
  const saveTheirs = (chain: ApiApprovalChain) => apiPut('/approval-chains/invoice', chain, getToken);
  await saveTheirs({ enabled: false, steps: steps.slice(0, 1) });
  await press('Approvals');
  // Looks the button up afresh at each call, since the row may have been rendered again after a
  // read.
  const status = async () => within(await find(/^Invoice approval/, 'row')).getByRole('button', { name: /abled$/ });
  await waitFor(async () => expect((await status()).textContent).toBe('Disabled'));

  // The table was read with one step, and the server now has all of them. Switching the chain on
  // must send the switch and keep the stored steps, not the single step that the page knows.
  await saveTheirs({ enabled: false, steps });
  await userEvent.click(await status());
  await noticed('Approval process saved');
  expect(await getRawApprovalChain('invoice', getToken)).toEqual({ enabled: true, steps });

  await userEvent.click(within(await find(/^Invoice approval/, 'row')).getByRole('button', { name: 'Edit chain' }));
  await screen.findByLabelText('Amount from which step 2 takes part');
  enter('Amount from which step 2 takes part', '7,500');
  // The editor was opened with the chain enabled. The save has to bring the new amount, typed as
  // '7,500' and stored as 7500, and leave the colleague's switch off.
  await saveTheirs({ enabled: false, steps });
  await press('Save process');
  await find('Disabled');
  // `at` counts from 0, so 1 is the second step, the one that the field's label calls step 2.
  const raisedTo = (min_amount: number) => steps.map((step, at) => (at === 1 ? { ...step, min_amount } : step));
  expect(await getRawApprovalChain('invoice', getToken)).toEqual({ enabled: false, steps: raisedTo(7500) });

  // Without an edit, the colleague's approver stays; where both have changed a step, the save stops once.
  await saveTheirs({ enabled: false, steps: steps.slice(0, 1) });
  await press('Save process');
  // The editor gives up the steps that the colleague has removed. The later steps of the test need
  // it to be in line with the server again.
  await waitFor(() => expect(screen.queryByLabelText('Amount from which step 3 takes part')).toBeNull());
  expect((await getRawApprovalChain('invoice', getToken)).steps).toEqual(steps.slice(0, 1));
  await saveTheirs({ enabled: false, steps: raisedTo(7500) });
  await press('Save process');
  await screen.findByDisplayValue('7500');
  enter('Amount from which step 2 takes part', '9,000');
  await press('Subscriptions');
  await within(await find('Leave without saving?', 'alertdialog')).findByText(/will be lost/);
  await press('Cancel');
  // Now both have changed one amount: the editor started from 7500 and has 9,000 typed, and the
  // server is back at the original. The first press stops with the notice, and the second stores
  // 9000.
  await saveTheirs({ enabled: false, steps });
  await press('Save process');
  await noticed(
    'A colleague has changed this approval chain too. Your entries are kept: save again to replace theirs.',
  );
  await press('Save process');
  await noticed('Approval process saved');
  expect((await getRawApprovalChain('invoice', getToken)).steps).toEqual(raisedTo(9000));
});

it('puts a member in the place of an approver who is gone', async () => {
  const getToken = await open('subscriptions');
  const { steps } = await getRawApprovalChain('invoice', getToken);
  const send = fetch;
  let isSaved = false;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    // Set by the save itself, before it is sent. Until then the chain is read with a second step
    // whose approver has a name but no id; afterwards the server's own answer counts, so the final
    // check sees what was really stored.
    isSaved ||= ask?.method === 'PUT';
    if (path !== '/approval-chains/invoice' || isSaved) return send(path, ask);
    const gone = { approver_name: 'Dan Lund', approver_user_id: null };
    return Response.json({ enabled: true, steps: steps.map((step, at) => (at === 1 ? { ...step, ...gone } : step)) });
  });
  await press('Approvals');
  await userEvent.click(within(await find(/^Invoice approval/, 'row')).getByRole('button', { name: 'Edit chain' }));
  await press('Approver for step 2');
  await press('Finn Berg', 'option');
  await press('Save process');
  await noticed('Approval process saved');
  // The member chosen is the one whom the stored chain already names in step 2, so the result
  // equals the steps read at the start.
  expect((await getRawApprovalChain('invoice', getToken)).steps).toEqual(steps);
});

it('invites somebody with the role that was chosen for them', async () => {
  await open('users');
  await press('Invite');
  enter('Email', 'ben@x.co');
  await press('Role');
  await press('Finance', 'option');
  // The page has an 'Invite' button too, the one that opened the dialog, so the search stays
  // inside the dialog.
  await userEvent.click(within(await find('Invite teammate', 'dialog')).getByRole('button', { name: 'Invite' }));
  await find('Invited', 'dialog');
  const ben = () => w.getState().data.teamMembers.find(({ email }) => email === 'ben@x.co');
  await waitFor(() => expect(ben()?.role).toBe('Finance'));
});

it('mails a new link to somebody who has not used their invitation', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const [role] = await listRoles(getToken);
  // Sends the first message. Resending adds the second, which makes the two that are expected
  // below.
  await createInvitation('ben@x.co', role?.id ?? 0, 'Ben', getToken);
  await open('users');
  await press('Resend');
  await find('Invitation resent', 'dialog');
  expect(standIn.messages.filter(({ to }) => to === 'ben@x.co')).toHaveLength(2);
});

it("saves one right without undoing a colleague's, or removing their new role", async () => {
  const getToken = await open('roles');
  const [grant] = await screen.findAllByTitle('Revoke for Finance');
  await waitFor(() => expect(grant).toHaveProperty('disabled', false));
  // The state that both people start from. `savePermissionMatrix` takes it as its second argument,
  // beside the wanted matrix, and a role with id 0 is a new one.
  const opened = await getPermissionMatrix(getToken);
  const theirs = opened.map((role) => (role.name === 'Business' ? { ...role, permissions: [] } : role));
  const withIntern = [...theirs, { id: 0, name: 'Intern', isBuiltin: false, permissions: [] }];
  await savePermissionMatrix(withIntern, opened, getToken);
  // Whoever has got no answer presses again, which must not add the role twice.
  await savePermissionMatrix(withIntern, opened, getToken);
  await userEvent.click(grant as HTMLElement);
  await press('Save roles');
  await screen.findByText('Saved');
  const held = Object.fromEntries((await getPermissionMatrix(getToken)).map((role) => [role.name, role.permissions]));
  expect(held).toMatchObject({ Business: [], Intern: [] });
  // One right fewer than at the start: the withdrawn right is stored, and nothing else about
  // Finance has changed. The check before it shows that the colleague's empty 'Business' and new
  // 'Intern' are still there.
  expect(held.Finance).toHaveLength((opened.find(({ name }) => name === 'Finance')?.permissions.length ?? 0) - 1);
});

it('lets administrators change the roles even when they have taken that right from themselves', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const matrix = await getPermissionMatrix(getToken);
  // Leaves each role with just its first right, so the button to add a role can't depend on the
  // usual right to manage roles.
  const without = matrix.map((role) => ({ ...role, permissions: role.permissions.slice(0, 1) }));
  await savePermissionMatrix(without, matrix, getToken);
  await open('roles');
  await find('+ Add role');
});

it('removes the role that was taken out of the matrix, and no other', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const builtIn = await getPermissionMatrix(getToken);
  const added = ['Clerk', 'Intern'].map((name) => ({ id: 0, name, isBuiltin: false, permissions: [] }));
  // Two roles are added, so that the test can tell whether removing 'Clerk' also takes the one
  // beside it.
  await savePermissionMatrix([...builtIn, ...added], builtIn, getToken);
  await open('roles');
  await press('Remove Clerk');
  await press('Save roles');
  await screen.findByText('Saved');
  expect((await listRoles(getToken)).map(({ name }) => name)).toEqual([...builtIn.map(({ name }) => name), 'Intern']);
});

it("saves two fields of the expense policy, one of them emptied, and leaves a colleague's", async () => {
  const getToken = await open('expense-reports');
  await find('Save');
  // Comes after the form has been filled, so the form still holds the old meal budget. The save
  // must send the two edited fields and then show the colleague's 99.
  await saveExpensePolicy({ ...(await getExpensePolicy(getToken)), daily_meal_budget_usd: 99 }, getToken);
  enter('Max receipt age (days)', '30');
  // An emptied field has to be stored as null, which differs from a field that was left alone and
  // isn't sent.
  enter('Mileage rate cutover date', '');
  await press('Subscriptions');
  // Stays in the section: the unsaved entries are still there for the save that follows.
  await press('Cancel');
  await press('Save');
  await screen.findByText('Saved');
  expect(field('Daily personal meal budget ($)').value).toBe('99');
  expect(await getExpensePolicy(getToken)).toMatchObject({
    daily_meal_budget_usd: 99,
    expense_max_age_days: 30,
    mileage_rate_cutover_date: null,
  });

  // The form was last saved with 30, the colleague stores 45 and the person types 90. Both differ
  // from 30, so the first press stops with a message and the second one stores 90.
  await saveExpensePolicy({ ...(await getExpensePolicy(getToken)), expense_max_age_days: 45 }, getToken);
  enter('Max receipt age (days)', '90');
  await press('Save');
  await screen.findByText(/^A colleague has changed the expense policy too/);
  await press('Save');
  await screen.findByText('Saved');
  expect((await getExpensePolicy(getToken)).expense_max_age_days).toBe(90);
  expect(await findBrokenFields()).toEqual([]);
});

it('lists and downloads what vendors were paid in the tax year that was chosen', async () => {
  await open('1099s');
  const lastYear = `${currentTaxYear() - 1}`;
  await press('Tax year');
  await press(lastYear, 'option');
  // Waits until the text names the chosen year, whether or not somebody is eligible, so that the
  // download isn't started for the year shown before.
  await screen.findByText(new RegExp(`(eligible for|paid in) ${lastYear}\\.`));
  // The spy would otherwise run the real function. The result given here stands for one finished
  // save, and the file's name is the second argument of the call.
  vi.mocked(saveBlobToDevice).mockResolvedValueOnce(undefined);
  await press('Download CSV');
  await waitFor(() => expect(vi.mocked(saveBlobToDevice).mock.lastCall?.[1]).toBe(`1099-nec-${lastYear}.csv`));
});

it('shows a person their profile, and asks for no changes that the server would not take', async () => {
  await open('my-account');
  await screen.findByText('Everything, including users, roles and settings.');
  // The profile has no text fields when there is a server. The wait above is needed, because an
  // empty page would pass this check too.
  expect(screen.queryByRole('textbox')).toBeNull();
});

it('shows a vendor the security of their account, but no profile', async () => {
  // The address decides who signs in: this one gives a vendor's login, as others in these tests
  // give a finance or an administrator's login.
  await open('my-account', 'vendor+ana@x.co');
  await find('Turn on two-step verification');
  expect(screen.queryByText('Your profile')).toBeNull();
  await press('Delete my account');
  expect(screen.getByRole('alert').textContent).toBe('Delete your account?');
});

it('offers no "Cancel" beside new recovery codes, which one press would throw away', async () => {
  await open('my-account');
  await press('Turn on two-step verification');
  await find('Cancel');
  await press("Can't scan? Enter the key by hand");
  // The key is shown as eight groups of four characters, with spaces between them. The spaces are
  // removed before the code is computed.
  const key = screen.getByText(/^([A-Z2-7]{4} ?){8}$/).textContent ?? '';
  enter('6-digit code', appCode(key.replaceAll(' ', '')));
  await press('Turn on two-step verification');
  await find('Recovery codes', 'region');
  // 'Cancel' was there before the code was entered, so its absence now shows that finishing has
  // removed it.
  expect(screen.queryByRole('button', { name: 'Cancel' })).toBeNull();
});

// The second person is required to have two-step verification and is offered no way to turn it
// off. The test waits for 'New recovery codes' first, since before that the button would be
// missing for both.
it.each([
  ['two-step+ana@x.co', 1],
  ['required+two-step+ana@x.co', 0],
])('lets two-step verification be turned off unless the person must have it: %s', async (email, offers) => {
  await open('my-account', email);
  await find('New recovery codes');
  expect(screen.queryAllByRole('button', { name: 'Turn off' })).toHaveLength(offers);
});

it.each([
  ['ana@x.co', 'Receive reimbursed expenses'],
  ['vendor+ana@x.co', 'Receive bill payments'],
])('tells %s what is paid into their bank account', async (email, title) => {
  await open('payment-methods', email);
  await find(title, 'heading');
});

it("makes a vendor's contact a vendor's login again, and nobody else", async () => {
  const idOf = async (email: string) => (await (await testSession(standIn, email)).getMe()).user.id;
  const vic = await idOf('vendor+ana@x.co');
  await idOf('finance+ana@x.co');
  const { getToken } = await testSession(standIn, 'ana@x.co');
  // Takes the third role by its place in the list. The vendor's contact gets it first, so that
  // there is a role to change back from.
  const [, , business] = await listRoles(getToken);
  if (business) await changeMemberRole(vic, business, getToken);
  await open('users');
  const offered = () => screen.getAllByRole('option').map(({ textContent }) => textContent);
  await press('Role of Finn Berg');
  // The same menu is opened for two people: a member who isn't a vendor's contact must not be
  // offered 'Vendor', and the contact must be.
  expect(offered()).not.toContain('Vendor');
  await userEvent.keyboard('{Escape}');
  await press('Role of Vic Moreau');
  await press('Vendor', 'option');
  await press('Change role');
  // The store holds ids as text and the server as numbers, hence the template string.
  await waitFor(() => expect(w.getState().data.teamMembers.find(({ id }) => id === `${vic}`)?.role).toBe('Vendor'));
});

// Calls the request function directly and opens no page. The answer to the change is lost, so the
// function can't take the new role from it, and must still come back with the member as 'Finance'.
it('finds a lost change of a role, also where the server tells only the name of a member’s role', async () => {
  const ana = (await (await testSession(standIn, 'ana@x.co')).getMe()).user.id;
  const { getToken } = await testSession(standIn, 'admin+ana@x.co');
  const [, finance = { id: 0, name: '', description: null }] = await listRoles(getToken);
  standIn.next(`PATCH /api/members/${ana}`, 'lost');
  expect(await changeMemberRole(ana, finance, getToken)).toMatchObject({ id: ana, role: 'Finance' });
});

it('changes the open template and its mailbox, and leaves the default one', async () => {
  const { getToken } = await testSession(standIn, 'ana@x.co');
  const [first] = await listInvoiceTemplates(getToken);
  const { id } = await duplicateTemplate(first?.id ?? 0, 'Deposits', getToken);
  // Here null means the default template. Both start with the same mailbox, so that a change which
  // reaches the wrong one can be seen.
  for (const template of [null, id]) await setSendFrom(template, 'gmail', getToken);
  await saveNamedTemplate(id, { footer_text: 'Half now' }, getToken);
  await open('templates');
  await press('Deposits');
  await screen.findByDisplayValue('Half now');
  enter('Footer text', 'Half in advance');
  await press('Save changes');
  await noticed('Invoice defaults saved');
  await press('Email preview', 'tab');
  await userEvent.click(await screen.findByRole('radio', { name: /^Plovrin/ }));
  await noticed('Invoices will be sent from Plovrin');
  // The default keeps its mailbox and its empty footer, while the copy has the new mailbox and the
  // new text. Reading both from the server shows which template was written.
  expect([await getInvoiceTemplateSettings(getToken), await getInvoiceTemplate(id, getToken)]).toMatchObject([
    { send_via: 'gmail', footer_text: null },
    { send_via: 'plovrin', footer_text: 'Half in advance' },
  ]);
});

it('opened by its address, refuses an invoice number that is taken', async () => {
  await open('templates');
  await press('Standard invoice Default');
  await screen.findByLabelText('Next invoice number');
  // Invoice 2001 exists already, so the save has to be refused. The message may stand in more than
  // one place, which is why `findAllByText` is used.
  enter('Next invoice number', '2001');
  await press('Save changes');
  await screen.findAllByText('INV-2001 has already been used.');
});

it('offers to copy the default template, but not to delete it', async () => {
  await open('templates');
  await press('Actions for Standard invoice');
  // Compares the complete menu in its order, so that an added 'Delete' would fail the test.
  expect((await screen.findAllByRole('menuitem')).map(({ textContent }) => textContent)).toEqual(['Edit', 'Duplicate']);
});
