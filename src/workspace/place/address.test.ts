/*
 * Checks the round trip between an address and a place. An address is read by `firstPlace`, as
 * when the page is opened there, and `addressOf` writes the result back with the same address as
 * the current one. The table covers aliases, defaults, malformed values and queries from outside
 * services. The tests after it cover what the written address leaves out and what the place still
 * holds.
 */
import { expect, it } from 'vitest';
import { addressOf, firstPlace, placeAt } from './go';
import { START } from './place';
import { openBill, openSection, openWork } from './steps';

/**
 * The host only makes the path a complete URL. `addressOf` returns path and query, so the host
 * does not appear in any expected result.
 */
const at = (path: string) => new URL(path, 'https://x.co');
/** The address that the workspace writes after being opened at `path`. */
const rewritten = (path: string) => addressOf(firstPlace(at(path)), at(path));

// A parameter already in the query keeps its position and a new one goes to the end. So
// `?expense=12` gets `section=payables` after it, while `?section=bills&expense=12` has its first
// value replaced. In `backlog,Closed,Draft` the names become Draft, Void and Draft, the repeated
// one is dropped, and the comma is written as `%2C`. A positive `org` is removed and appended
// last.
it.each([
  ['/app', '/app'],
  ['/app/', '/app'],
  ['/app/nowhere', '/app'],
  ['/app/constructor', '/app'],
  ['/app/orders', '/app/work'],
  ['/app/vendors', '/app/companies?ctype=vendors'],
  ['/app/companies', '/app/companies?ctype=clients'],
  ['/app/companies?ctype=all', '/app/companies?ctype=all'],
  ['/app/companies?company=live-3&ctab=work', '/app/companies?company=live-3&ctab=work&ctype=clients'],
  ['/app/work?work=live-12&wtab=documents&orders=work', '/app/work?work=live-12&wtab=documents'],
  [`/app/work?work=${'a'.repeat(81)}`, '/app/work'],
  ['/app/work?po=has%20blank&pr=live-4', '/app/work?pr=live-4'],
  ['/app/money?invoices=backlog,Closed,Draft&org=12', '/app/money?invoices=Draft%2CVoid&org=12'],
  ['/app/money?bill=live-5', '/app/money?bill=live-5&section=bills'],
  ['/app/money?expense=12', '/app/money?expense=12&section=payables'],
  ['/app/money?section=bills&expense=12', '/app/money?section=payables&expense=12'],
  ['/app/money?section=payables&bill=live-5', '/app/money?section=bills&bill=live-5'],
  ['/app/money?section=approvals&new=expense', '/app/money?section=payables'],
  ['/app/money?expense=-1&section=Bills', '/app/money'],
  ['/app/money?new=expense', '/app/money?section=payables'],
  ['/app/documents?doc=7&sign=signed&files=all&work=live-1', '/app/documents?doc=7&sign=signed'],
  ['/app/notifications?org=0', '/app/notifications'],
  ['/app/notifications?x=1&org=7', '/app/notifications?org=7'],
  ['/app/chat/c/12/m/340', '/app/chat/c/12'],
  ['/app/chat/c/12/t/9', '/app/chat/c/12/t/9'],
  ['/app/chat/c/x/t/9', '/app/chat'],
  ['/app/settings', '/app/settings/organization'],
  ['/app/settings/nowhere?foo=1', '/app/settings/organization'],
  ['/app/settings/constructor', '/app/settings/organization'],
  ['/app/settings/billing', '/app/settings/subscriptions'],
  ['/app/settings/users/roles', '/app/settings/roles'],
  ['/app/settings/users/manage', '/app/settings/users'],
  ['/app/settings/approvals/manage', '/app/settings/approvals'],
  ['/app/settings/approvals/rule%2D1%2F2', '/app/settings/approvals/rule-1%2F2'],
  ['/app/settings/approvals/%E0%A4', '/app/settings/approvals'],
  ['/app/templates?ttab=provided&template=tpl-1', '/app/settings/templates?ttab=provided&template=tpl-1'],
  ['/app/integrations?slack=connected', '/app/settings/integrations?slack=connected'],
  ['/app/integrations?quickbooks=denied', '/app/settings/integrations?quickbooks=denied'],
  ['/app/settings/payments/refresh/?account=4', '/app/settings/payment-methods?account=4'],
  ['/app/payment-method?state=abc&session_id=x', '/app/settings/payment-methods?state=abc&session_id=x'],
  ['/app/settings/payments/return?x=1', '/app/settings/payment-methods?x=1'],
])('%s becomes %s', (before, after) => {
  expect(rewritten(before)).toBe(after);
  // The rewritten address must name the same place, or a reload would lead somewhere else.
  expect(placeAt(at(after), START)).toEqual(placeAt(at(before), START));
});

it('keeps a selection for the section that it belongs to', () => {
  // `expense` is read from the first address in any section and also selects the payables tab. The
  // work section then reads only its own parameters, so both fields survive although `nav` is
  // `orders`.
  const place = firstPlace(at('/app/work?expense=12'));
  expect(place).toMatchObject({ nav: 'orders', moneyTab: 'payables', selectedExpenseId: 12 });
  expect(addressOf(place, at('/app/work?expense=12'))).toBe('/app/work');

  const inWork = { ...START, ...openWork('live-1') };
  // Reading a Money address leaves `openWorkId` as it was. Only the step that opens the orders
  // section clears it.
  const back = placeAt(at('/app/money?invoice=live-2'), inWork);
  expect(back).toMatchObject({ nav: 'money', selectedInvoiceId: 'live-2', openWorkId: 'live-1' });
  expect({ ...back, ...openSection('orders') }.openWorkId).toBeNull();
});

it('keeps what another company’s page has sent only where it was sent', () => {
  // The query is kept as it came only while the place has the path that the return address leads
  // to. Opening a bill changes the path to `/app/money`, so `state` and `session_id` are dropped.
  const back = at('/app/payment-method?state=abc&session_id=x');
  expect(addressOf({ ...firstPlace(back), ...openBill('live-5') }, back)).toBe('/app/money?section=bills&bill=live-5');
});
