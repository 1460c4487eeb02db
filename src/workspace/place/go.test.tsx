/*
 * Runs navigation on an opened workspace and checks its effects on the real address bar, the
 * history and the stored entry requests. Steps go through `go`, which may first ask about unsaved
 * work, while redirects and Back go through `correct`, which adds no history entry. The address
 * bar and the list of unsaved work are shared by the tests, so each test must remove what it
 * registers and wait for requests that it has set off.
 */
import { expect, it, vi } from 'vitest';
import { AT_START, address, asked, openWorkspace, settled, stop } from '../../../tests/open-workspace';
import { openInWorkspace } from '../../lib/address-bar';
import { addUnsaved, turnPage } from '../../lib/leaving';
import { isRecordShown } from '../lists/shown';
import { takeSession } from '../workspace';
import { type Entry, takeEntry } from './entry';
import { go } from './go';
import { openMoneyTab, openSection, openSettingsSection, openWork } from './steps';

/**
 * `readEntry` gives null for a parameter that the address lacks, and `toEqual` tells null from
 * undefined.
 */
const NO_QUERY = { state: null, sessionId: null, account: null };
// Each row has the address entered, the request to take, its expected value and the address then
// written. `quickbooks=denied` stays in the address, but it is no payment return, because
// `readEntry` looks only for `state`, `session_id`, `account` or a return path.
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
  const { w } = await openWorkspace('ana@x.co', entered);
  expect(address()).toBe(written);
  // The first reading clears the request, so the second must find nothing.
  expect(takeEntry(w, name)).toEqual(request);
  expect(takeEntry(w, name)).toBeUndefined();
});

it('remembers also what a notice asks that opens within the page', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/money');
  // The message number is missing from the rewritten address, so it has to be stored before the
  // correction is written.
  openInWorkspace('/app/chat/c/12/m/340');
  expect(address()).toBe('/app/chat/c/12');
  expect(takeEntry(w, 'chatMessage')).toEqual({ conversationId: 12, messageId: 340 });
});

// The third address selects an invoice but names the approvals tab, which has no record of its
// own. In the last one, `expense=12` itself switches to payables, so record and tab agree.
it.each([
  ['vendor+ana@x.co', '/app/money?invoice=live-2', false],
  ['vendor+ana@x.co', '/app?expense=12', false],
  ['ana@x.co', '/app/money?section=approvals&invoice=live-2', false],
  ['ana@x.co', '/app/money?expense=12', true],
])('hides the navigation only for a record of the shown tab: %s at %s', async (email, entered, isShown) => {
  const { w } = await openWorkspace(email, entered);
  expect(isRecordShown(w.getState())).toBe(isShown);
});

it('leads a vendor to their bills, and past that page again', async () => {
  window.history.pushState(null, '', '/before');
  const entries = window.history.length;
  const { w } = await openWorkspace('vendor+ana@x.co', '/app');
  expect(address()).toBe('/app/money?section=bills');
  // The redirect to the bills replaces the entry of `/app`. If it added one, Back would return to
  // `/app` and be redirected again.
  expect(window.history.length).toBe(entries + 1);
  expect(asked).toEqual([...AT_START, 'GET /bills/requests', 'GET /bills']);

  // A step to a section that the vendor may not see is settled back to the bills, so the address
  // stays the same.
  go(w, openWork('live-1'));
  expect(address()).toBe('/app/money?section=bills');
  go(w, openMoneyTab('payables'));
  expect(address()).toBe('/app/money?section=payables');
  go(w, openSection('settings'));
  expect(address()).toBe('/app/settings/payment-methods');
  // The two-step reminder links to My Account.
  go(w, openSettingsSection('My Account'));
  expect(address()).toBe('/app/settings/my-account');
});

it('leads away from what a person may no longer see', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/documents');
  const { server } = w.getState();
  if (!server) throw new Error('There is no server');
  const { me, getToken } = server;
  // Only the session changes here, without a navigation step, so the place must be settled again
  // for the new rights.
  takeSession(w, { user: null, me: { ...me, user: { ...me.user, role: 'Vendor', permissions: [] } }, getToken });
  expect(address()).toBe('/app/money?section=bills');
});

it('goes to what was opened while a two-step check stood in front of it', async () => {
  const { w, start, newMe } = await openWorkspace('ana@x.co', '/app/documents');
  stop();
  // `pushState` fires no `popstate` event. The workspace notices the change only on starting, by
  // comparing the address with the one stored when it stopped.
  window.history.pushState(null, '', '/app/work');
  await newMe();
  start();
  expect(w.getState().place.nav).toBe('orders');
  // The section's lists are asked for a moment later. After the test, those requests would reach the real network.
  await settled();
});

it('asks before it leaves a screen with unsaved work, but lets a dialog go on from its own save', async () => {
  const { w } = await openWorkspace('ana@x.co', '/app/documents');
  const closed = addUnsaved(async () => false, true);
  // The address is checked at once, without `settled`, so this step must not wait for the unsaved
  // work to be saved.
  go(w, openSection('orders'));
  expect(address()).toBe('/app/work');
  closed();
  const saved = addUnsaved(async () => false);
  // `nav` is one of the fields that take the screen away, so this step waits for the save. The
  // save answers false, and the address must still be the old one after `settled`.
  go(w, openSection('documents'));
  await settled();
  expect(address()).toBe('/app/work');
  // `ordersTab` is not one of those fields, so the step goes through although the unsaved work is
  // still registered.
  go(w, { ordersTab: 'purchase_orders' });
  expect(address()).toBe('/app/work?orders=purchase_orders');
  saved();
});

it('asks about the second of two forms when the first one is saved', async () => {
  const turn = vi.fn();
  const isFirstSaved = addUnsaved(async () => true);
  const isSecondSaved = addUnsaved(async () => false);
  // Removing the first registration must leave the second in force, whose failed save then keeps
  // `turn` from being called.
  isFirstSaved();
  turnPage(turn);
  await settled();
  expect(turn).not.toHaveBeenCalled();
  isSecondSaved();
});

it('leaves the address alone while it is stopped, when the page may be the next person’s', async () => {
  const { w, start } = await openWorkspace('ana@x.co', '/app/documents');
  stop();
  // The place changes while the workspace is stopped, but the address does not. On starting, the
  // address is still the one stored, so the place wins and is written.
  go(w, openSection('orders'));
  expect(address()).toBe('/app/documents');
  start();
  expect(address()).toBe('/app/work');
  await settled();
});
