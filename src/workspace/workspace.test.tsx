import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { deferred } from '../../tests/deferred';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { patchCompany } from '../companies/company-api';
import { sampleWorkspace } from '../receivables/sample-workspace';
import { liveNumber } from '../state/ids';
import { cloneInvoiceTemplate } from '../state/invoice-template';
import { reload } from './lists/loader';
import { markAllNotificationsRead, openNotification, shownNotifications, unreadCount } from './notifications/feed';
import { type Entry, takeEntry } from './place/entry';
import { go } from './place/go';
import { closeCompany, openCompany, openMoneyTab, openSection, openSettingsSection, openWork } from './place/steps';
import { openSearch } from './search/shortcut';
import { createStarter } from './start';
import { openTaskItem, tasks, watchDay } from './tasks';
import { createWorkspace, takeSession } from './workspace';

let standIn: ReturnType<typeof createStandIn>;
let asked: string[];
/** Requests that fail the next time. */
let refused: string[];
/**
 * Not reset between tests, because a request takes itself off the count when it ends.
 */
let unanswered = 0;
let held = 0;
let stop = () => {};

beforeEach(() => {
  standIn = createStandIn();
  asked = [];
  refused = [];
  held = 0;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const request = `${ask?.method ?? 'GET'} ${path}`;
    // Chat requests are not recorded: the chat badge refreshes by itself, also after a restart.
    if (!path.startsWith('/chat/')) asked.push(request);
    if (refused.includes(request)) {
      refused = refused.filter((one) => one !== request);
      return Response.json({ detail: 'Out of order.' }, { status: 500 });
    }
    unanswered++;
    try {
      return await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    } finally {
      // In `finally`, so that a request that throws also leaves the count. Otherwise `settled`
      // would wait for it until `waitFor` gives up.
      unanswered--;
    }
  });
});
afterEach(() => {
  // Stops the workspace before the real `fetch` is back, so that nothing still running can use it.
  stop();
  vi.unstubAllGlobals();
});

/** Opens a person's workspace at `path` and waits for all its requests. */
async function open(email: string, path: string) {
  const { getToken, getMe } = await testSession(standIn, email);
  // Must come before `createWorkspace`, which is given the window's address. It adds one history
  // entry, which the vendor test counts on.
  window.history.pushState(null, '', path);
  const w = createWorkspace({ user: null, me: await getMe(), getToken }, new URL(window.location.href));
  const start = createStarter(w);
  stop = start();
  await settled();
  // `takeSession` ignores a session with the same `me`, `getToken` and user, so this asks for `me`
  // anew.
  return { w, start, newMe: async () => takeSession(w, { user: null, me: await getMe(), getToken }) };
}

/** Keeps back the next answer to a path until the returned function is called. */
function holdAnswer(path: string) {
  const { promise, resolve } = deferred();
  standIn.next(path, { after: promise });
  // Lets `settled` return while this one answer is outstanding. The returned function lowers the
  // count before it resolves, so that the next `settled` waits for the answer again.
  held++;
  return () => {
    held--;
    resolve();
  };
}

/** Waits until every request that is not held is answered and no other follows. It counts turns, not time. */
async function settled() {
  // A turn is quiet when `asked` has not grown during it. One new request after seven quiet turns
  // sets the count back to 0, and ten more are needed. Chat requests are waited for, but do not
  // reset the count, as they are not in `asked`.
  for (let quietTurns = 0; quietTurns < 10; ) {
    const before = asked.length;
    // Code that is imported on demand, such as the saving of a report, may send requests once it
    // has loaded.
    await vi.dynamicImportSettled();
    await vi.waitFor(() => expect(unanswered).toBeLessThanOrEqual(held), { interval: 1 });
    quietTurns = before === asked.length ? quietTurns + 1 : 0;
  }
}
const address = () => window.location.pathname + window.location.search;

/**
 * The order counts: tests compare it exactly, or skip this many requests to see what a page adds.
 */
const AT_START = [
  'GET /notifications?limit=100',
  'GET /members',
  'GET /approval-chains/expense_report',
  'GET /approval-chains/invoice',
  'GET /organization',
  'GET /invoice-template',
  'GET /works/active-billing',
];

it('asks for nothing that settings do not need', async () => {
  await open('ana@x.co', '/app/settings/users');
  expect(asked).toEqual([...AT_START, 'GET /companies', 'GET /contacts', 'GET /approvals']);
});

it('keeps a list up to date from its first visit on, and asks for nothing twice after a rest', async () => {
  const { w, start, newMe } = await open('ana@x.co', '/app/settings/users');
  // One visit loads the lists of this section. They stay in use after the person has left it,
  // which the requests after the new session show below.
  go(w, openSection('orders'));
  await settled();
  go(w, openSettingsSection('Users'));
  await settled();
  expect(w.getState().lists.works.state).toBe('ready');

  stop();
  asked = [];
  // Starts the same store again. Its lists are ready, so a rest costs no request.
  stop = start();
  await settled();
  expect(asked).toEqual([]);

  reload(w, 'purchaseRequests');
  await settled();
  expect(asked).toEqual(['GET /approvals', 'GET /purchase-requests']);

  asked = [];
  await newMe();
  await settled();
  // The new session reloads the lists in use, including those from the earlier visit to orders.
  // `arrayContaining` leaves their order open and allows further requests.
  expect(asked).toEqual(expect.arrayContaining([...AT_START, 'GET /works', 'GET /invoices']));
});

it('keeps old rows when a list can not be loaded again, and says why when there are none', async () => {
  // Set before the workspace opens, so the very first load fails and there are no rows to fall
  // back on.
  standIn.next('/api/works', { status: 500, detail: 'Out of order.' });
  const { w } = await open('ana@x.co', '/app/work');
  const works = () => w.getState().lists.works;
  expect(works()).toMatchObject({ state: 'failed', why: 'Out of order.', value: [] });
  reload(w, 'works');
  await settled();
  const { value } = works();
  expect(value.length).toBeGreaterThan(0);
  // This time there are rows, so the list stays `ready` with the same value instead of turning to
  // `failed`.
  standIn.next('/api/works', { status: 500 });
  reload(w, 'works');
  await settled();
  expect(works()).toMatchObject({ state: 'ready', value });
});

it('shows a list that the person may not read as empty, but keeps its rows during a two-step check', async () => {
  standIn.next('/api/invoices', { status: 403 });
  // The directory is filled by two requests. Refusing the contacts must empty that half and leave
  // the companies.
  standIn.next('/api/contacts', { status: 403 });
  const { w } = await open('ana@x.co', '/app');
  const { invoices, directory, works } = w.getState().lists;
  expect(invoices).toMatchObject({ state: 'ready', value: [] });
  expect(directory).toMatchObject({ state: 'ready', value: { contacts: [] } });
  expect(directory.value.companies).not.toEqual([]);
  expect(works.value).not.toEqual([]);

  // The order matters: `mfa_required` must keep the rows, and the plain 403 after it must empty
  // them. The other way round there would be no rows left to keep.
  for (const [code, value] of [
    ['mfa_required', works.value],
    [undefined, []],
  ] as const) {
    standIn.next('/api/works', { status: 403, code });
    reload(w, 'works');
    await settled();
    expect(w.getState().lists.works).toMatchObject({ state: 'ready', value });
  }
});

const NO_QUERY = { state: null, sessionId: null, account: null };
// The columns are the address entered, the entry it leaves, the value of that entry and the
// address written in its place. For example, `remind=action` leaves `live-2` to be read once,
// `remind=later` leaves nothing, and both vanish from the address.
it.each<[string, keyof Entry, unknown, string]>([
  [
    '/app/settings/payments/individual/return/',
    'paymentReturn',
    { ...NO_QUERY, path: '/app/settings/payments/individual/return' },
    '/app/settings/payment-methods',
  ],
  [
    '/app/settings/payments/refresh?account=4',
    'paymentReturn',
    { ...NO_QUERY, path: '/app/settings/payments/refresh', account: '4' },
    '/app/settings/payment-methods?account=4',
  ],
  [
    '/app/payment-method?state=a&session_id=b',
    'paymentReturn',
    { ...NO_QUERY, path: '/app/payment-method', state: 'a', sessionId: 'b' },
    '/app/settings/payment-methods?state=a&session_id=b',
  ],
  ['/app/payment-method', 'paymentReturn', undefined, '/app/settings/payment-methods'],
  ['/app/integrations?quickbooks=denied', 'paymentReturn', undefined, '/app/settings/integrations?quickbooks=denied'],
  ['/app/money?invoice=live-2&remind=action', 'finishPayingInvoiceId', 'live-2', '/app/money?invoice=live-2'],
  ['/app/money?invoice=live-2&remind=later', 'finishPayingInvoiceId', undefined, '/app/money?invoice=live-2'],
  ['/app/money?new=expense', 'startNewExpense', true, '/app/money?section=payables'],
])('remembers for one reading what %s asks', async (entered, name, request, written) => {
  const { w } = await open('ana@x.co', entered);
  expect(address()).toBe(written);
  expect(takeEntry(w, name)).toEqual(request);
  // The first reading removes the entry, so a request is not carried out twice.
  expect(takeEntry(w, name)).toBeUndefined();
});

it('gives the sample its three templates', () => {
  // With sample data the templates are `ready` from creation, so nothing has to be started or
  // awaited.
  const w = createWorkspace({ user: null, me: null, getToken: null }, new URL(`${TEST_ORIGIN}/app`), sampleWorkspace());
  expect(w.getState().lists.templates.value).toMatchObject([
    { name: 'Standard invoice', live: true, defaults: w.getState().data.invoiceTemplate },
    { name: 'Deposit invoice', live: false, defaults: { paymentTerms: 'net_15', layoutStyle: 'minimal' } },
    { name: 'Recurring services', live: false, defaults: { paymentTerms: 'net_45', layoutStyle: 'modern' } },
  ]);
});

it('drops the answer to an older question', async () => {
  const { w } = await open('ana@x.co', '/app/work');
  const before = w.getState().lists.works.value;
  // Applies to the first of the two reloads; the second is answered normally and overtakes it.
  const answer = holdAnswer('/api/works');
  reload(w, 'works');
  reload(w, 'works');
  await settled();
  const newer = w.getState().lists.works.value;
  expect(newer).not.toBe(before);
  answer();
  await settled();
  // Compares by identity: an older answer with equal rows would still put a new array here and
  // fail.
  expect(w.getState().lists.works.value).toBe(newer);
});

it('asks for the comments of a company each time that it is opened', async () => {
  const { w } = await open('ana@x.co', '/app/companies');
  const [company] = w.getState().lists.directory.value.companies;
  if (!company) throw new Error('There is no company');
  go(w, openCompany(company.id));
  // Closes the company while its comments are still being asked for.
  go(w, closeCompany);
  await settled();
  // A list closed before its response must not stay "loading": the realtime connection would wait for it.
  expect(w.getState().lists.companyComments.state).toBe('ready');
  for (const step of [openCompany(company.id), closeCompany, openCompany(company.id)]) {
    go(w, step);
    await settled();
  }
  // One request from the quick opening above and two from the openings in the loop; closing adds
  // none.
  expect(asked.filter((request) => request.includes('comments'))).toHaveLength(3);
});

it('opens the company of a notice with its overview, also from another one’s comments', async () => {
  // Starts at another company and on another tab, so that the notice has to change both.
  const { w } = await open('ana@x.co', '/app/companies?company=live-1&ctab=comments');
  const notice = { id: '1', kind: '', title: '', body: '', at: '', read: true, companyId: 'live-2' };
  openNotification(w, notice);
  expect(w.getState().place).toMatchObject({ openCompanyId: 'live-2', companyTab: 'overview' });
});

it.each([
  ['payment_action_required', 'live-2'],
  ['invoice_paid', undefined],
])('a notice of the kind %s asks for the finish-paying reminder of: %s', async (kind, invoice) => {
  // Another invoice is open, so the reminder must come from the notice and not from the place.
  const { w } = await open('ana@x.co', '/app/money?invoice=live-1');
  openNotification(w, { id: '1', kind, title: '', body: '', at: '', read: true, invoiceId: 'live-2' });
  expect(takeEntry(w, 'finishPayingInvoiceId')).toBe(invoice);
});

it('leads a vendor to their bills, and past that page again', async () => {
  window.history.pushState(null, '', '/before');
  const entries = window.history.length;
  const { w } = await open('vendor+ana@x.co', '/app');
  expect(address()).toBe('/app/money?section=bills');
  // `open` itself adds the one entry. The redirect to the bills must replace it: a second entry
  // would make the Back button return to `/app` and be redirected again.
  expect(window.history.length).toBe(entries + 1);
  expect(asked).toEqual([...AT_START, 'GET /bills/requests', 'GET /bills']);

  go(w, openWork('live-1'));
  // A vendor has no place for a work, so the step leaves them where they are.
  expect(address()).toBe('/app/money?section=bills');
  go(w, openMoneyTab('payables'));
  expect(address()).toBe('/app/money?section=payables');
  go(w, openSection('settings'));
  expect(address()).toBe('/app/settings/payment-methods');
  // The two-step reminder links to My Account.
  go(w, openSettingsSection('My Account'));
  expect(address()).toBe('/app/settings/my-account');
});

it('lets a vendor search the bills, wherever they are', async () => {
  const { w } = await open('vendor+ana@x.co', '/app/settings/payment-methods');
  expect(asked).not.toContain('GET /bills');
  openSearch(w);
  await settled();
  // Opening the search is what loads the bills here; the settings page had not asked for them.
  expect(asked.slice(AT_START.length)).toEqual(['GET /bills/requests', 'GET /bills']);
});

it('fetches a finished report once, however often it is pressed', async () => {
  const { w } = await open('ana@x.co', '/app');
  const reports = () => tasks(w.getState()).filter(({ target }) => target.kind === 'invoice_report');
  const [first, ...others] = reports();
  if (!first) throw new Error('There is no report');
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  // The stub reads this variable at each request, so a new array is enough to start a fresh log.
  asked = [];
  openTaskItem(w, first);
  openTaskItem(w, first);
  await settled();
  expect(saved).toHaveBeenCalledOnce();
  saved.mockRestore();
  const path = '/invoices/status-report/ready';
  // The task's id is the report's number behind a prefix, and the request paths need the bare
  // number.
  const id = first.id.replace('invoice-report-', '');
  expect(asked).toEqual([`GET ${path}/${id}/download`, `POST ${path}/${id}/reviewed`, `GET ${path}`]);
  expect(reports()).toEqual(others);
  expect(w.getState().notice).toMatchObject({ message: 'Invoice report downloaded', tone: 'success' });
});

it('looks again at what is due when a day has passed', async () => {
  const { w } = await open('ana@x.co', '/app');
  const mostUrgent = () => tasks(w.getState())[0]?.sort ?? 0;
  const before = mostUrgent();
  stop();
  vi.useFakeTimers();
  // Kept in `stop`, so that `afterEach` clears the interval even if the test fails halfway.
  // Clearing it twice does no harm.
  stop = watchDay(w);
  const seen: number[] = [];
  w.subscribe(() => seen.push(mostUrgent()));
  vi.advanceTimersByTime(86_400_000);
  stop();
  vi.useRealTimers();
  // One notification with one day less: if the most urgent task had a `sort` of 5, this expects
  // `[4]`.
  expect(seen).toEqual([before - 1]);
});

it('leads away from what a person may no longer see', async () => {
  const { w } = await open('ana@x.co', '/app/documents');
  const { server } = w.getState();
  if (!server) throw new Error('There is no server');
  const { me, getToken } = server;
  // The copied `me` is a new object, so the session counts as changed. Documents are closed to
  // this role, so `takeSession` corrects the place and with it the address.
  takeSession(w, { user: null, me: { ...me, user: { ...me.user, role: 'Vendor', permissions: [] } }, getToken });
  expect(address()).toBe('/app/money?section=bills');
});

it('goes to what was opened while a two-step check stood in front of it', async () => {
  const { w, start, newMe } = await open('ana@x.co', '/app/documents');
  stop();
  // Changes the address behind the store's back, whose place is still the documents. As that place
  // remains allowed, `newMe` leaves the address alone, and the restart then reads it.
  window.history.pushState(null, '', '/app/work');
  await newMe();
  stop = start();
  expect(w.getState().place.nav).toBe('orders');
  // The section's lists are asked for a moment later. After the test, those requests would reach the real network.
  await settled();
});

it('marks notices as read at once, and goes back to what the server says when it refuses', async () => {
  const { w } = await open('ana@x.co', '/app/notifications');
  const unread = () => unreadCount(w.getState());
  const before = unread();
  const notice = shownNotifications(w.getState()).find(({ read, invoiceId }) => !read && invoiceId);
  if (!notice) throw new Error('There is no unread notice of an invoice');
  openNotification(w, notice);
  // Read before any answer can arrive: the count drops at once, not when the server agrees.
  expect(unread()).toBe(before - 1);
  expect(address()).toBe(`/app/money?invoice=${notice.invoiceId}`);
  // `notice` is the old object, still marked as unread. Opening it again must not lower the count
  // a second time.
  openNotification(w, notice);
  await settled();
  expect(unread()).toBe(before - 1);

  standIn.next('/api/notifications/read-all', { status: 500 });
  markAllNotificationsRead(w);
  expect(unread()).toBe(0);
  await settled();
  // Back to one less than at the start, not to the start, because the server did accept the
  // reading of the single notice.
  expect(unread()).toBe(before - 1);
});

it('counts none as unread after "Mark all read", and all again when neither that nor the reload gets through', async () => {
  const { w } = await open('ana@x.co', '/app/notifications');
  const { lists } = w.getState();
  // The feed asks for 100 notices at most, so a count of 250 cannot come from the loaded rows
  // alone.
  const value = { ...lists.notifications.value, unread: 250 };
  w.setState({ lists: { ...lists, notifications: { ...lists.notifications, value } } });
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  markAllNotificationsRead(w);
  expect(unreadCount(w.getState())).toBe(0);
  // `settled` would not help, since this `fetch` neither logs nor counts its requests.
  await vi.waitFor(() => expect(w.getState().lists.notifications.value).toEqual(value));
});

it('shows a write whose fate was unknown as soon as the server answers again', async () => {
  const { w } = await open('ana@x.co', '/app/companies');
  const { server, lists } = w.getState();
  const id = liveNumber(lists.directory.value.companies[0]?.id ?? '');
  if (!server) throw new Error('There is no server');
  standIn.next(`/api/companies/${id}`, 'lost');
  // The patch loses its answer, and this refuses one request for the company as well. The caller
  // thus gets an error although the new name was stored.
  refused = [`GET /companies/${id}`];
  await expect(patchCompany(id, { name: 'Renamed' }, server.getToken)).rejects.toThrow();
  const names = () => w.getState().lists.directory.value.companies.map(({ name }) => name);
  // The test reloads nothing itself. It allows five seconds, because the name appears only once
  // the workspace has asked again.
  await vi.waitFor(() => expect(names()).toContain('Renamed'), 5000);
});

it('does not bring back as unread what was read while the feed was loading', async () => {
  const { w } = await open('ana@x.co', '/app/notifications');
  // Keeps the stub from `beforeEach`, so that requests are still logged and counted.
  const ask = fetch;
  let answer = () => {};
  const late = new Promise<void>((resolve) => (answer = resolve));
  vi.stubGlobal('fetch', async (path: string, options?: RequestInit) => {
    // The answer is fetched first and delayed afterwards, so it carries the unread count from
    // before the marking. `settled` does not wait for it, as the inner stub has already counted it
    // as answered.
    const response = await ask(path, options);
    if (path.startsWith('/notifications?')) await late;
    return response;
  });
  reload(w, 'notifications');
  await settled();
  markAllNotificationsRead(w);
  answer();
  await settled();
  expect(unreadCount(w.getState())).toBe(0);
});

it('gives templates the invoice defaults, also when those arrive after them', async () => {
  // Held before opening, so the templates arrive first and the defaults reach them later.
  const answer = holdAnswer('/api/invoice-template');
  const { w } = await open('ana@x.co', '/app/settings/templates');
  expect(w.getState().lists.templates.value.length).toBeGreaterThan(0);
  answer();
  await settled();
  const { lists, data } = w.getState();
  for (const { defaults } of lists.templates.value)
    expect(defaults).toEqual(cloneInvoiceTemplate(data.invoiceTemplate));
});

it('moves the approver of the invoice defaults into the chain once, and repeats only what failed', async () => {
  const { w } = await open('ana@x.co', '/app/settings');
  const { server } = w.getState();
  const approver = server?.me.user.id ?? 0;
  // `token` is declared below, which works because it is read when `save` runs and not here.
  const save = (method: string, path: string, body: object) =>
    fetch(path, { method, body: JSON.stringify(body), headers: { Authorization: `Bearer ${token}` } });
  const token = await server?.getToken(false);
  await save('PUT', '/approval-chains/invoice', { enabled: true, steps: [] });
  // Together with the empty chain above, this is the state to be moved: the defaults name an
  // approver and the chain has no step.
  await save('PATCH', '/invoice-template', { require_approval: true, default_approver_id: approver });
  const moves = () => asked.filter((request) => /^(PUT|PATCH)/.test(request));

  vi.resetModules(); // The page is loaded anew.
  asked = [];
  refused = ['PATCH /invoice-template'];
  // Imported after the reset to get a new copy of the module, which remembers nothing of an
  // earlier move.
  const { loadInvoiceApprovals } = await import('./lists/approval-move');
  if (!server) throw new Error('There is no server');
  // Two calls at the same time must share one move. Its second half, the patch of the defaults, is
  // refused.
  await Promise.all([loadInvoiceApprovals(server), loadInvoiceApprovals(server)]);
  expect(moves()).toEqual(['PUT /approval-chains/invoice', 'PATCH /invoice-template']);

  const change = await loadInvoiceApprovals(server);
  // The chain was saved the first time, so the repeat sends just the patch: two requests before,
  // three now.
  expect(moves()).toEqual(['PUT /approval-chains/invoice', 'PATCH /invoice-template', 'PATCH /invoice-template']);
  const { approvalRules, invoiceTemplate } = change(w.getState().data);
  expect(approvalRules.find(({ id }) => id === 'rule-invoice')?.steps).toMatchObject([
    { approverUserId: String(approver), minAmount: 0 },
  ]);
  expect(invoiceTemplate.requireApproval).toBe(false);

  await loadInvoiceApprovals(server);
  // Nothing is left to move, so a further call writes nothing.
  expect(moves()).toHaveLength(3);
});
