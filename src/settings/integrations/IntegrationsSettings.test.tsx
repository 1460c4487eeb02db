/*
 * Drives the whole settings screen through its buttons while a stubbed fetch passes the requests
 * to standIn. The API helpers are also called directly, to change the server behind an open screen
 * as a colleague would, and to read back what was stored. A test therefore usually prepares
 * preferences, opens the screen, presses buttons and then compares the screen or the stored state.
 * The current getToken decides whose session both the helpers and the next render use.
 */
import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { deferred } from '../../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { getInboxScan, setInboxScan } from '../../connections/inbox-scan-api';
import {
  disconnectQuickBooks,
  getQuickBooksStatus,
  patchQuickBooksPreferences,
  type QuickBooksPreferences,
} from '../../connections/quickbooks-api';
import { getSlackStatus, linkSlackPerson } from '../../connections/slack/slack-api';
import type { TokenGetter } from '../../lib/requests/api';
import { IntegrationsSettings } from './IntegrationsSettings';

// With isApiConfigured false the screen would hand on null instead of a token getter, and would
// leave out the Slack card and the live Google and QuickBooks cards.
vi.mock('../../lib/build-settings', async (original) => ({ ...(await original<object>()), isApiConfigured: true }));

/**
 * These spies are shared by all tests, so the call counts are right only because afterEach clears
 * them.
 */
const outside = { onImported: vi.fn(), showNotice: vi.fn() };
let standIn: ReturnType<typeof createStandIn>;
/**
 * Read at the time of each call, not captured by the helpers, so a test can assign another
 * session's getter and open the screen as someone else.
 */
let getToken: TokenGetter;
beforeEach(async () => {
  standIn = createStandIn();
  // An outcome line may scroll itself into view on mounting. Its optional call guards against a
  // null element, not against a DOM that has no such method.
  Element.prototype.scrollIntoView = vi.fn();
  // The app asks for a bare path, but Request needs a full URL here. The path
  // "/integrations/google" becomes TEST_ORIGIN followed by "/api/integrations/google".
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) =>
    standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask)),
  );
  ({ getToken } = await testSession(standIn, 'ana@x.co'));
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.clearAllMocks();
});

/**
 * Writes past the screen: one that is already open does not learn of the change from this call.
 */
const set = (preferences: QuickBooksPreferences) => patchQuickBooksPreferences(preferences, getToken);
const stored = async () => (await getQuickBooksStatus(getToken)).preferences;
/**
 * The context holds nothing but getToken, and the cast hides that from the type checker. A
 * component that starts to read another auth field will get undefined here.
 */
const open = (canManage = true) =>
  render(
    <AuthContext value={{ getToken } as unknown as AuthContextValue}>
      <IntegrationsSettings {...outside} canManage={canManage} />
    </AuthContext>,
  );
const find = (name: string) => screen.findByRole<HTMLButtonElement>('button', { name });
const press = async (name: string) => userEvent.click(await find(name));
/**
 * The choices carry the same words for each category, so the search is confined to the group of
 * the one named.
 */
const mark = async (category: string, kind: string) =>
  userEvent.click(within(await screen.findByRole('group', { name: `Bring ${category} in as` })).getByText(kind));
/**
 * The pattern leaves out the first letter to match both "Connected" and "Not connected". A card
 * without a badge gives undefined, which is how an unknown status is told from an unconnected one.
 */
const badgeOf = (service: string) =>
  within(screen.getByRole('region', { name: service })).queryByText(/onnected$/)?.textContent;

it('keeps the categories that a colleague has marked, and imports', async () => {
  await set({ bills_from_quickbooks: true });
  open();
  await press('Import bills');
  await mark('Printing', 'Bill');
  await mark('Travel', 'Expense');
  // Comes after the marking and before the saving, so the screen saves from an outdated copy.
  // Marks 64 and 81 must be added to the colleague's 7, and the default "7" must stay.
  await set({ bill_account_kinds: { 7: 'expense_report' }, default_vendor_bill_account_id: '7' });
  await press('Save and import');
  // One call is for the import that was pressed first, the other for the import that follows the
  // saving.
  await waitFor(() => expect(outside.onImported).toHaveBeenCalledTimes(2));
  const marks = { 7: 'expense_report', 64: 'vendor_bill', 81: 'expense_report' };
  expect(await stored()).toMatchObject({ bill_account_kinds: marks, default_vendor_bill_account_id: '7' });
});

// Category 64 starts as both a Bill and the default for sending out. Marking it Expense must clear
// that default to null, even though the colleague's 81 is a Bill by then and could have taken its
// place.
it('changes a wrong mark, and sends out no bills to a category that is no Bill any more', async () => {
  await set({
    bills: true,
    bills_from_quickbooks: true,
    default_vendor_bill_account_id: '64',
    bill_account_kinds: { 64: 'vendor_bill' },
  });
  open();
  await press('Change categories');
  // Nothing has been marked differently yet, so there is nothing to save.
  expect((await find('Save')).disabled).toBe(true);
  await mark('Printing', 'Expense');
  await set({ bill_account_kinds: { 64: 'vendor_bill', 81: 'vendor_bill' } });
  await press('Save');
  await screen.findAllByText('Categories saved.');
  expect(await stored()).toMatchObject({
    bill_account_kinds: { 64: 'expense_report', 81: 'vendor_bill' },
    default_vendor_bill_account_id: null,
  });
  // Saving through "Change categories" must not set off an import, unlike "Save and import".
  expect(outside.onImported).not.toHaveBeenCalled();
});

it.each<[keyof QuickBooksPreferences, string, string]>([
  ['invoices', 'Sync invoices', 'invoices/sync'],
  ['customers_to_quickbooks', 'Sync customers', 'customers/sync'],
  ['vendors_to_quickbooks', 'Sync suppliers', 'vendors/sync'],
  ['bills', 'Sync bills out', 'bills/sync'],
  ['invoices_from_quickbooks', 'Import invoices', 'invoices/import'],
  ['customers_from_quickbooks', 'Import from QuickBooks', 'customers/import'],
  ['vendors_from_quickbooks', 'Import vendors', 'vendors/import'],
])('with %s on, "%s" moves no other records', async (field, button, request) => {
  // The mark and the default matter to the "bills" row, whose button stays blocked without a
  // default category. The other rows merely carry them along.
  await set({ [field]: true, bill_account_kinds: { 64: 'vendor_bill' }, default_vendor_bill_account_id: '64' });
  open();
  await find(button);
  // Spying starts after the preferences were written, so that write cannot be taken for the
  // button's first one.
  const sent = vi.spyOn(standIn, 'fetch');
  await press(button);
  // The other cards may still be reading.
  const firstWrite = () => sent.mock.calls.map(([ask]) => ask).find(({ method }) => method !== 'GET');
  await waitFor(() => expect(firstWrite()?.url).toMatch(new RegExp(`/quickbooks/${request}$`)));
});

it('goes on with an import whose panel was left, and tells whoever started it how it ended', async () => {
  await set({ customers_from_quickbooks: true });
  async function start() {
    // The answer to the import is held back until the returned function is called, which lets the
    // panel unmount while the request is still under way.
    const answer = deferred();
    standIn.next('POST /api/integrations/quickbooks/customers/import', { after: answer.promise });
    const { unmount } = open();
    await press('Import from QuickBooks');
    unmount();
    return answer.resolve;
  }
  const end = await start();
  const owner = getToken;
  // Work under way belongs to the session that began it: under this other session the same button
  // is idle, while the owner's reopened screen shows it as busy.
  ({ getToken } = await testSession(standIn, 'admin+ana@x.co'));
  const others = open();
  expect((await find('Import from QuickBooks')).disabled).toBe(false);
  others.unmount();
  getToken = owner;
  const { unmount } = open();
  expect((await find('Importing…')).getAttribute('aria-busy')).toBe('true');
  end();
  await screen.findByText(/^Imported 2 new customers/);
  unmount();
  // The result was told in the reopened panel, so it must not be announced a second time outside.
  expect(outside.showNotice).not.toHaveBeenCalled();

  // This time the import ends with no panel open, so the outcome has to arrive through showNotice.
  // It counts 0 new customers because the first run already brought in the 2.
  (await start())();
  await waitFor(() => expect(outside.showNotice).toHaveBeenCalledOnce());
  expect(outside.showNotice).toHaveBeenCalledWith(expect.stringMatching(/^Imported 0 new customers/), 'success');
});

it('no longer calls QuickBooks connected after a colleague has disconnected it', async () => {
  await set({ invoices: true });
  open();
  await find('Sync invoices');
  // The open screen still shows QuickBooks as connected. The refused sync is what has to make it
  // drop that status.
  await disconnectQuickBooks(getToken);
  await press('Sync invoices');
  await waitFor(() => expect(badgeOf('QuickBooks')).toBe('Not connected'));
  within(screen.getByRole('alert')).getByText('Could not sync invoices: Connect QuickBooks first.');
});

it('has all of QuickBooks off for whoever may not manage it, and says whom to ask', async () => {
  await set({ bills_from_quickbooks: true, bill_account_kinds: { 64: 'vendor_bill' } });
  const { unmount } = open(false);
  await screen.findByLabelText('Default QuickBooks category');
  const quickBooks = within(screen.getByRole('region', { name: 'QuickBooks' }));
  quickBooks.getByText('Ask an administrator to change these settings.');
  const controls = [...quickBooks.getAllByRole('switch'), ...quickBooks.getAllByRole('button')];
  // Comparing the list with an empty one, instead of checking a count, makes a failure print the
  // controls that were left enabled.
  expect(controls.filter((control) => !control.hasAttribute('disabled'))).toEqual([]);
  // The restriction covers the QuickBooks card; this button elsewhere on the screen has to stay
  // usable.
  expect((await find('Stop reading email')).disabled).toBe(false);
  unmount();
  await disconnectQuickBooks(getToken);
  open(false);
  await screen.findByText('Ask an administrator to connect QuickBooks.');
  expect(within(screen.getByRole('region', { name: 'QuickBooks' })).queryByRole('button')).toBeNull();
});

it('starts reading new email for suggestions, and stops', async () => {
  await setInboxScan(false, getToken);
  open();
  // The same switch is pressed twice, from a known off state. Waiting for the server's answer each
  // time keeps the second press from overtaking the first change.
  for (const enabled of [true, false]) {
    await userEvent.click(await screen.findByRole('switch', { name: /^Suggest records from new email/ }));
    await waitFor(async () => expect(await getInboxScan(getToken)).toMatchObject({ enabled }));
  }
});

it('keeps the Slack person whom a colleague has chosen for a member', async () => {
  open();
  await press('Review 2 suggested matches');
  const [member] = (await getSlackStatus(getToken)).people.filter(({ suggestion }) => suggestion);
  // Makes the suggestion on the open screen outdated. Pressing it must then report the change and
  // show the colleague's choice, not overwrite it.
  await linkSlackPerson(member?.user_id ?? 0, 'U900', getToken);
  await press(`Link to ${member?.suggestion?.name}`);
  await screen.findByText(/: The Slack link of .+ has changed since you opened it\./);
  await screen.findByText('In Slack as Remy Sato · remy@printworks.example · linked by hand');
});

it('calls no service unconnected while its status is unknown', async () => {
  const answer = deferred();
  // Covers both ways of not knowing: Google's answer is still awaited and QuickBooks' has failed.
  standIn.next('/api/integrations/google', { after: answer.promise });
  standIn.next('/api/integrations/quickbooks', { status: 500 });
  open();
  await screen.findByText(/^Could not load QuickBooks status/);
  expect(['Google', 'QuickBooks'].map(badgeOf)).toEqual([undefined, undefined]);
  // The text must match in full, so this also proves that no "connected" tally follows the
  // subtitle.
  expect(screen.getByText('Connect the tools your team already uses')).toBeTruthy();
  answer.resolve();
  await waitFor(() => expect(badgeOf('Google')).toBe('Connected'));
});
