/*
 * Checks what opening the payments page does for each way back from Stripe, without rendering it.
 * `enter` builds an address, answers `fetch` from a table and runs the resolvers until they
 * finish, applying their changes to a plain state. The tests then compare the requests sent, the
 * view before and after, and the final state.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { resolveAccountReturn, resolveDebitReturn, resolveRecipientReturn } from './payment-returns';
import { type Change, type PaymentReturn, paymentReturnMode, startingPayments, viewOf } from './payments-state';

/**
 * `vi.mock` is moved above the imports, so the mock it uses has to be hoisted too. It resolves at
 * once, as if the person had come straight back.
 */
const leavePage = vi.hoisted(() => vi.fn(async (_: string) => {}));
vi.mock('../../lib/device/leave-page', () => ({ leavePage }));
// A fake clock lets the pauses between readings pass without real waiting.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  leavePage.mockClear();
});

/**
 * Relative addresses resolve below `/app/settings/`, so `payments/return?state=a` gets the path
 * `/app/settings/payments/return`, while one with a leading slash replaces the whole path.
 */
function at(address: string): PaymentReturn {
  const { pathname: path, searchParams: query } = new URL(address, 'http://site.test/app/settings/');
  return { path, state: query.get('state'), sessionId: query.get('session_id'), account: query.get('account') };
}

// Covers a trailing slash, an address with both state and session, where the state decides, and
// unknown paths, which count as plain settings.
it.each([
  ['payments/individual/refresh', 'individual-refresh'],
  ['payments/individual/return?state=a', 'individual-return'],
  ['payments/debit/return?session_id=a', 'debit-return'],
  ['payments/refresh/', 'refresh'],
  ['payments/return?state=a', 'return'],
  ['/app/payment-method?state=a&session_id=b', 'individual-return'],
  ['/app/payment-method?session_id=b', 'debit-return'],
  ['payments?session_id=b', 'settings'],
  ['/app/money/return', 'settings'],
])('enters %s as %s', (address, mode) => expect(paymentReturnMode(at(address))).toBe(mode));

const READY = { connected: true, ready: true, accounts: [] };
const UNREADY = { connected: true, ready: false, accounts: [] };

/** Opens the panel twice at once, as React does in development. A number in `answers` is a failure's status. */
async function enter(entered: string, answers: Record<string, object | number> = {}, canManage = true) {
  const requests: string[] = [];
  vi.stubGlobal('fetch', async (url: string, { method = 'GET', body = '' }: RequestInit) => {
    // Cuts everything up to `/stripe`, so a read of the recipient becomes `GET /recipient` and the
    // status itself `GET /`. These are the keys of `answers`.
    const request = `${method} ${url.replace(/.*\/stripe/, '') || '/'}`;
    requests.push(`${request} ${body ?? ''}`.trim());
    const answer = answers[request] ?? { ...READY, url: 'https://stripe.test' };
    return typeof answer === 'number' ? Response.json({ detail: 'No.' }, { status: answer }) : Response.json(answer);
  });
  // Both runs must share this one object, because `callOnce` recognizes a return by the object's
  // identity.
  const address = at(entered);
  let state = startingPayments(paymentReturnMode(address), true);
  const before = viewOf(state, canManage);
  const apply = (...changes: Change[]) => {
    for (const change of changes) state = change(state);
  };
  const base = { address, getToken: async () => 'token' };
  // The first run is already aborted and its changes are dropped, like an effect that React has
  // cleaned up. It still makes the single post, whose answer the second run joins.
  const runs = [
    { ...base, signal: AbortSignal.abort(), apply() {} },
    { ...base, signal: new AbortController().signal, apply },
  ];
  const resolvers = [resolveRecipientReturn, ...(canManage ? [resolveAccountReturn, resolveDebitReturn] : [])];
  let isDone = false;
  void Promise.all(runs.flatMap((run) => resolvers.map((resolve) => resolve(run)))).then(() => {
    isDone = true;
  });
  // Awaiting the runs directly would hang, since the fake clock moves only when told to.
  while (!isDone) await vi.advanceTimersByTimeAsync(100);
  const posts = requests.filter((request) => request.startsWith('POST'));
  return { state, requests, posts, views: [before, viewOf(state, canManage)] };
}

// `account=4` is posted as a number, `account=x` is left out because it is none, and a missing
// state of the person's own return is posted as an empty string.
it.each([
  ['payments', 'loading', []],
  ['payments/return?state=a', 'returning', ['POST /return {"state":"a"}']],
  ['payments/refresh?account=4', 'opening', ['POST /refresh {"account_id":4}']],
  ['payments/refresh?account=x', 'opening', ['POST /refresh {}']],
  ['payments/individual/return', 'returning', ['POST /recipient/return {"state":""}']],
  ['payments/individual/refresh', 'opening', ['POST /recipient/refresh {}']],
  ['payments/debit/return?session_id=s', 'loading', ['POST /debit/return {"session_id":"s"}']],
])('%s posts once and ends in the settings, whether the post succeeds or fails', async (address, view, expected) => {
  const { posts, views, state } = await enter(address);
  expect([posts, views, state.isChecking]).toEqual([expected, [view, 'settings'], false]);
  expect(leavePage).toHaveBeenCalledTimes(view === 'opening' ? 1 : 0);

  // Cuts the body off the expected post to get its key, so `POST /return {"state":"a"}` becomes
  // `POST /return`.
  const failing = await enter(address, { [expected[0]?.replace(/ \{.*/, '') ?? '']: 400 });
  expect(failing.views[1]).toBe('settings');
  // Each connection still has its value, because a resolver whose post failed reads the connection
  // again.
  expect(failing.state).toMatchObject({
    status: { value: READY },
    recipient: { value: READY },
    debit: { value: READY },
  });
});

// A failed company return keeps its error although the later read succeeds. The person's own
// return drops the error once the account reads as connected.
it.each([
  ['payments/return?state=a', { 'POST /return': UNREADY }, { notice: expect.stringContaining('not finished') }],
  ['payments/return?state=a', { 'POST /return': 400 }, { status: { error: 'No.' } }],
  ['payments/return', { 'GET /': UNREADY }, { status: { error: 'Stripe could not be confirmed' } }],
  ['payments/individual/return', { 'POST /recipient/return': 400 }, { recipient: { error: undefined } }],
  ['payments', { 'GET /recipient': 400 }, { recipient: { value: undefined, error: 'No.' } }],
])('tells how %s ended after %j', async (address, answers, expected) => {
  expect((await enter(address, answers)).state).toMatchObject(expected);
});

// The post gives the first answer and six reads follow, 300 ms apart. The aborted run stops after
// its first pause and adds none.
it('reads an unfinished own account six more times, and then stops checking', async () => {
  const answers = { 'POST /recipient/return': UNREADY, 'GET /recipient': UNREADY };
  const { requests, state } = await enter('payments/individual/return?state=a', answers, false);
  expect(requests.filter((request) => request === 'GET /recipient')).toHaveLength(6);
  expect(state.isChecking).toBe(false);
});

// Without the right to manage, the company's resolvers are not run, so its single-use return is
// not spent.
it("leaves the company's returns to an administrator", async () => {
  const { posts, views } = await enter('payments/return?state=a', {}, false);
  expect([posts, views[1]]).toEqual([[], 'needs-administrator']);
});
