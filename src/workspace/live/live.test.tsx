/*
 * Plays the realtime service, the server and the browser's notifications against the real
 * workspace code. The fake client keeps the callbacks it is given in `line`, so a test speaks as
 * the service by calling `line.say`, `line.attached` or `line.authorize`. The stubbed fetch
 * answers from `answers` and notes the paths in `asked`, in order; tests empty that list to count
 * from a certain moment. Time is faked, so waits end when a test advances the clock. What a test
 * does not stop itself goes into `stops`, to be ended before the stubs are taken away.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { MeRecord } from '../../auth/me';
import { dispatchChatEvent, subscribeChatEvents } from '../../chat/chat-events';
import { clearCurrentOrganizationId, setCurrentOrganizationId } from '../../lib/requests/current-organization';
import { createLoader, reload } from '../lists/loader';
import { TABLE } from '../lists/table';
import { createWorkspace } from '../workspace';
import { watchChatBadge } from './chat-badge';
import { openConnection } from './connection';
import { watchPresence } from './presence';

// The tests need the real connection, even if a setup file mocks that module. Vitest moves this
// call above the imports, so its place below them does no harm.
vi.unmock('./connection');
type Ask = (failure: string | null, token: unknown) => void;
/** Fakes of the realtime client and of the browser's notifications. */
const line = vi.hoisted(() => ({
  channel: '',
  // A placeholder until a connection is opened: the fake client then puts the callback it was
  // given here. `attached` is filled in the same way.
  authorize: (_: unknown, answer: Ask) => answer(null, null),
  say: {} as Record<'notification' | 'chat', (message: { data: unknown }) => Promise<void> | void>,
  attached: (_: { resumed: boolean }) => {},
  activate: vi.fn(async () => {}),
  subscribeDevice: vi.fn(async () => {}),
  close: vi.fn(),
  connection: { state: 'connected' },
}));
// The other exports stay real, since the plugins for the client come from this module too.
vi.mock('ably/modular', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  BaseRealtime: class {
    constructor({ authCallback }: { authCallback: typeof line.authorize }) {
      line.authorize = authCallback;
    }
    channels = {
      get(name: string) {
        line.channel = name;
        return {
          on(_: string[], listener: typeof line.attached) {
            line.attached = listener;
          },
          // Holds one handler per event, so a later connection takes the place of an earlier one.
          async subscribe(event: 'notification' | 'chat', handler: (typeof line.say)['chat']) {
            line.say[event] = handler;
          },
          unsubscribe() {},
          push: { subscribeDevice: line.subscribeDevice },
        };
      },
    };
    push = { activate: line.activate };
    close = line.close;
    /**
     * Shared by reference: a state that a test writes into `line.connection` is what the code
     * reads, also after the client was made.
     */
    connection = line.connection;
  },
}));

/**
 * The typed `this` lets a test reach the notification itself through `mock.contexts`, with the
 * onclick that the code gave it.
 */
const shown = vi.fn<(this: FakeNotification, title: string, body: string, tag?: string) => void>();
let isPress = false;
class FakeNotification {
  static permission = 'granted';
  static answer = 'granted';
  /**
   * `answer` becomes the permission only if the call comes while isPress is set. Otherwise the
   * permission comes back unchanged, and the call still counts as a question.
   */
  static requestPermission = vi.fn(async () => {
    // Firefox and Safari don't ask outside a press.
    if (!isPress) return FakeNotification.permission;
    FakeNotification.permission = FakeNotification.answer;
    return FakeNotification.permission;
  });
  onclick = () => {};
  constructor(title: string, { body, tag }: { body: string; tag?: string }) {
    shown.call(this, title, body, tag);
  }
}

/**
 * Functions and not responses, because a body can be read only once: each request gets a new
 * Response. A path without an entry is answered with an empty list and status 200.
 */
let answers: Record<string, () => Response>;
let asked: string[];
const stops: (() => void)[] = [];
const me: MeRecord = {
  user: { id: 42, email: 'ana@x.co', display_name: 'Ana', role: 'Business', permissions: [], organization_id: 7 },
  organizations: [],
  platform_admin: false,
};

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
  answers = {};
  // Tests change these two static fields, and the class outlives a test, so both start at
  // 'granted' again here.
  vi.stubGlobal('Notification', Object.assign(FakeNotification, { permission: 'granted', answer: 'granted' }));
  vi.stubGlobal('PushManager', class {});
  vi.stubGlobal('fetch', async (path: string) => {
    asked.push(path);
    return answers[path]?.() ?? Response.json([]);
  });
  localStorage.clear();
  setCurrentOrganizationId(7);
});
afterEach(() => {
  // Runs first, while the fake clock and the stubs still stand: timers set on that clock have to
  // be cleared on it. `splice(0)` empties the list, so no stop runs again after a later test.
  for (const stop of stops.splice(0)) stop();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function open(path = '/app', role = me.user.role) {
  const person = { ...me, user: { ...me.user, role } };
  return createWorkspace({ user: null, me: person, getToken: async () => 'token' }, new URL(path, 'http://site.test'));
}
function connect() {
  const w = open();
  stops.push(openConnection(w));
  return w;
}
/**
 * Complete enough for the feed of organization 7. It names no record, so by itself it makes no
 * list outdated.
 */
const NOTICE = {
  id: 1,
  title: 'Paid',
  body: 'MP-26',
  kind: 'bill_changed',
  created_at: '2026-03-07',
  organization_id: 7,
};

// An id of '1' is text and no number, so that notice cannot join the feed, but it still has the
// title and body needed to show it. Without a body the whole message is dropped.
it.each([
  { notice: 'of the current organization', data: NOTICE, joins: 1, shows: true },
  { notice: 'of another organization', data: { ...NOTICE, organization_id: 8 }, joins: 0, shows: true },
  { notice: 'without an id', data: { ...NOTICE, id: '1' }, joins: 0, shows: true },
  { notice: 'without a time', data: { ...NOTICE, created_at: undefined }, joins: 0, shows: true },
  { notice: 'that is not to pop up', data: { ...NOTICE, popup: false }, joins: 1, shows: false },
  { notice: 'without a text', data: { ...NOTICE, body: null }, joins: 0, shows: false },
  { notice: 'that is none', data: null, joins: 0, shows: false },
])('a notice $notice joins the feed and shows beside the page as it should', async ({ data, joins, shows }) => {
  const w = connect();
  expect(line.channel).toBe('notify:user-42');
  await line.say.notification({ data });
  // The same message again: the feed keeps one row per id, so length and unread stay at 1, while
  // the browser shows both.
  await line.say.notification({ data });
  expect(w.getState().lists.notifications.value).toMatchObject({ items: { length: joins }, unread: joins });
  expect(shown).toHaveBeenCalledTimes(shows ? 2 : 0);
});

it('a notice that has just arrived leads to its record', async () => {
  const w = connect();
  await line.say.notification({ data: { ...NOTICE, subject_type: 'bill', subject_id: 3 } });
  // 'live-3' comes from the subject_type 'bill' and the subject_id 3.
  expect(w.getState().lists.notifications.value.items).toMatchObject([{ title: 'Paid', billId: 'live-3' }]);
});

it('a pressed notice of another organization opens there', async () => {
  // Keeps the press from leaving the test page. `clearAllMocks` does not bring the real method
  // back, hence the restore at the end.
  const load = vi.spyOn(window.location, 'assign').mockImplementation(() => {});
  connect();
  await line.say.notification({ data: { ...NOTICE, organization_id: 8, url: '/app/money?bill=live-3' } });
  shown.mock.contexts[0]?.onclick();
  expect(load).toHaveBeenCalledExactlyOnceWith(expect.stringMatching(/\/app\/money\?bill=live-3&org=8$/));
  load.mockRestore();
});

it('where only the worker can show notices, it learns to which organization a notice belongs', async () => {
  const showNotification = vi.fn();
  const serviceWorker = Object.assign(new EventTarget(), { ready: Promise.resolve({ showNotification }) });
  vi.stubGlobal('navigator', { serviceWorker });
  // Chrome on Android throws this from the constructor and shows notices only through a service
  // worker. The fake constructor calls `shown`, so the error comes out of `new Notification`.
  shown.mockImplementationOnce(() => {
    throw new TypeError('Illegal constructor');
  });
  connect();
  await line.say.notification({ data: { ...NOTICE, organization_id: 8, url: '/app/money' } });
  const data = { kind: 'bill_changed', url: '/app/money', organization_id: 8 };
  expect(showNotification).toHaveBeenCalledExactlyOnceWith('Paid', { body: 'MP-26', tag: 'bill_changed', data });
});

/**
 * isPress holds only while the click is being dispatched, so the permission must be requested
 * synchronously in a listener. Advancing by 0 ms then lets the promises behind it settle.
 */
async function click() {
  isPress = true;
  document.body.click();
  isPress = false;
  await vi.advanceTimersByTimeAsync(0);
}

// Two notices come in each row. 'granted' or 'denied' settles the matter, so the second notice
// asks nothing. A question closed without an answer leaves 'default', and the second notice asks
// again, which makes 2.
it.each([
  { permission: 'granted', answer: 'granted', asks: 0, shows: true },
  { permission: 'default', answer: 'granted', asks: 1, shows: true },
  { permission: 'default', answer: 'denied', asks: 1, shows: false },
  { permission: 'default', answer: 'default', asks: 2, shows: false },
  { permission: 'denied', answer: 'granted', asks: 0, shows: false },
])('with permission $permission and the answer $answer the person is asked $asks times', async (row) => {
  const { permission, answer, asks, shows } = row;
  Object.assign(FakeNotification, { permission, answer });
  vi.stubGlobal('navigator', { serviceWorker: new EventTarget() });
  connect();
  for (let notice = 0; notice < 2; notice++) {
    // Not awaited: the handler may be waiting for the press that only the next line brings, and
    // awaiting it here would hang the test.
    void line.say.notification({ data: NOTICE });
    await click();
  }
  expect(FakeNotification.requestPermission).toHaveBeenCalledTimes(asks);
  expect(shown).toHaveBeenCalledTimes(shows ? 2 : 0);
  expect(line.subscribeDevice).toHaveBeenCalledTimes(shows ? 1 : 0);
});

it('asks once for all notices that wait, and nobody after the workspace has closed', async () => {
  Object.assign(FakeNotification, { permission: 'default' });
  const close = openConnection(open());
  for (const id of [1, 2, 3]) void line.say.notification({ data: { ...NOTICE, id } });
  await click();
  expect(FakeNotification.requestPermission).toHaveBeenCalledOnce();
  expect(shown).toHaveBeenCalledTimes(3);

  // The click has turned the permission to 'granted'. Back at 'default', a new notice has to wait
  // for a press again, and closing before that press must drop it: the count stays at the one
  // question from above.
  Object.assign(FakeNotification, { permission: 'default' });
  void line.say.notification({ data: NOTICE });
  close();
  await click();
  expect(FakeNotification.requestPermission).toHaveBeenCalledOnce();
  expect(line.close).toHaveBeenCalledOnce();
});

// Paths are compared in the order of their requests. A bill makes `bills` and `directory`
// outdated, which comes to five paths here. A chat thread makes no list outdated, so nothing is
// read.
it.each([
  ['bill', ['/companies', '/contacts', '/bills/requests', '/bills', '/approvals']],
  ['invoice', ['/companies', '/contacts', '/invoices', '/approvals']],
  ['expense_report', ['/approvals']],
  ['chat_thread', []],
])('loads again what a notice about a %s is news of, once for a burst', async (subject_type, lists) => {
  const w = open('/app/money');
  stops.push(createLoader(w, TABLE)(), openConnection(w));
  // Lets the first reading finish, along with modules loaded by `import()`. Otherwise their
  // requests would mix with those of the burst.
  await vi.advanceTimersByTimeAsync(0);
  await vi.dynamicImportSettled();
  await vi.advanceTimersByTimeAsync(0);
  // Id 21 lies outside the burst's 1 to 20, as an id that the feed already knows is no news.
  await line.say.notification({ data: { ...NOTICE, id: 21, subject_type: 'company', subject_id: 3 } });
  await vi.advanceTimersByTimeAsync(300);
  asked = [];
  for (let id = 1; id <= 20; id++) {
    await line.say.notification({ data: { ...NOTICE, id, subject_type, subject_id: 3 } });
  }
  await vi.advanceTimersByTimeAsync(300);
  expect(asked).toEqual(lists);
});

it('has documents and their signatures read again once for a burst of notices about them', async () => {
  const w = connect();
  // Returns the revision once the burst has been gathered. It adds up across the calls: 1 for the
  // signatures, 2 after the file, and still 2 after the bill, which is no news about a document.
  const burst = async (...notices: object[]) => {
    for (const notice of notices) await line.say.notification({ data: { ...NOTICE, ...notice } });
    await vi.advanceTimersByTimeAsync(300);
    return w.getState().signatureRevision;
  };
  expect(await burst({ id: 1, kind: 'document_signed' }, { id: 2, kind: 'document_signed' }, { id: 3 })).toBe(1);
  expect(await burst({ id: 4, subject_type: 'file' })).toBe(2);
  expect(await burst({ id: 5, subject_type: 'bill' })).toBe(2);
});

it('reads what was missed before the line was there: at first what new notices name, and later all', async () => {
  const heard = vi.fn();
  stops.push(subscribeChatEvents(heard));
  const w = open('/app/money');
  // Returns the number of requests since `asked` was last emptied, and empties it, so each call
  // counts one step.
  const settle = async () => {
    await vi.advanceTimersByTimeAsync(300);
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(0);
    return asked.splice(0).length;
  };
  stops.push(createLoader(w, TABLE)());
  const all = await settle();
  stops.push(openConnection(w));
  const paid = { ...NOTICE, subject_type: 'expense_report', subject_id: 3 };
  // The feed holds one notice that the workspace has not seen. It names an expense report, and
  // that alone leads on to '/approvals'.
  answers['/notifications?limit=100'] = () => Response.json({ items: [paid], unread: 1 });
  line.attached({ resumed: false });
  await vi.advanceTimersByTimeAsync(300);
  expect(asked.splice(0)).toEqual(['/notifications?limit=100', '/approvals']);
  expect(heard.mock.calls).toEqual([[{ type: 'resync', organization_id: 7 }]]);
  // A resumed channel has lost nothing, so there is nothing to read.
  line.attached({ resumed: true });
  expect(await settle()).toBe(0);
  // The second gap: now there are as many requests as at the first loading, and the chat gets its
  // second resync.
  line.attached({ resumed: false });
  expect(await settle()).toBe(all);
  expect(w.getState().signatureRevision).toBe(1);
  expect(heard).toHaveBeenCalledTimes(2);
});

it('reads a changed list until that succeeds, at growing intervals', async () => {
  const w = open('/app/money');
  const stop = createLoader(w, TABLE)();
  await vi.advanceTimersByTimeAsync(0);
  answers['/approvals'] = () => Response.json({}, { status: 500 });
  asked = [];
  reload(w, 'approvals');
  // Room for the first reading and three repeats, each answered with a 500.
  await vi.advanceTimersByTimeAsync(15_000);
  expect(asked).toEqual(['/approvals', '/approvals', '/approvals', '/approvals']);
  answers = {};
  // Two further minutes add one request: the reading that succeeds ends the repeats.
  await vi.advanceTimersByTimeAsync(120_000);
  expect(asked).toHaveLength(5);
  stop();
});

// Without a current organization there is nothing to compare with, so the event passes. With 7,
// both the number 8 and the text '7' fail, as ids are not converted.
it.each([
  [7, { type: 'typing', organization_id: 7 }, 1],
  [7, { type: 'typing', organization_id: 8 }, 0],
  [undefined, { type: 'typing', organization_id: 8 }, 1],
  [7, { type: 'typing', organization_id: '7' }, 0],
  [7, null, 0],
])('in organization %s the chat hears of %j %i times', (organization, data, times) => {
  if (!organization) clearCurrentOrganizationId();
  const heard = vi.fn();
  stops.push(subscribeChatEvents(heard));
  connect();
  void line.say.chat({ data });
  expect(heard).toHaveBeenCalledTimes(times);
});

it('hands the token on, and tells why there is none', async () => {
  connect();
  const ask = () => new Promise((resolve) => line.authorize({}, (...answer) => resolve(answer)));
  answers['/realtime/token'] = () => Response.json({ token: 'a', issued: 1, clientId: null });
  expect(await ask()).toEqual([null, { token: 'a', issued: 1, clientId: undefined }]);
  answers['/realtime/token'] = () => Response.json({ detail: 'Not now.' }, { status: 503 });
  expect(await ask()).toEqual(['Not now.', null]);
});

const conversation = (unread_count: number, mention_count = 0) => ({ muted: false, unread_count, mention_count });

it('counts what waits in chat, once for a burst of events, and keeps the count through a failure', async () => {
  const w = open();
  const path = '/chat/conversations';
  // Unread 2 + 1 = 3, mentions 0 + 1 = 1.
  answers[path] = () => Response.json([conversation(2), conversation(1, 1)]);
  stops.push(watchChatBadge(w));
  await vi.advanceTimersByTimeAsync(0);
  const badge = { unread: 3, mentions: 1, available: true, loaded: true };
  expect(w.getState().chat).toEqual(badge);

  // Twenty events, 5 ms apart, and then a pause long enough to end the burst: one request for all
  // of them.
  const burst = async () => {
    for (let event = 0; event < 20; event++) {
      dispatchChatEvent({ type: 'message.created', organization_id: 7 });
      await vi.advanceTimersByTimeAsync(5);
    }
    await vi.advanceTimersByTimeAsync(300);
  };
  answers[path] = () => Response.json({}, { status: 500 });
  await burst();
  expect([asked, w.getState().chat]).toEqual([[path, path], badge]);
  // With the code 'mfa_required' a 403 leaves the badge as it was. Without the code, below, it
  // means that the chat is not available, and the numbers go to zero.
  answers[path] = () => Response.json({ detail: 'Enter a code.', code: 'mfa_required' }, { status: 403 });
  await burst();
  expect(w.getState().chat).toEqual(badge);
  answers[path] = () => Response.json({}, { status: 403 });
  await burst();
  expect(w.getState().chat).toEqual({ unread: 0, mentions: 0, available: false, loaded: true });
});

it('leads a vendor to whom the chat is closed from its address to their bills', async () => {
  answers['/chat/conversations'] = () => Response.json({}, { status: 403 });
  const w = open('/app/chat', 'Vendor');
  stops.push(watchChatBadge(w));
  await vi.advanceTimersByTimeAsync(0);
  expect(w.getState().place).toMatchObject({ nav: 'money', moneyTab: 'bills' });
});

it('counts nothing anew while somebody types', async () => {
  stops.push(watchChatBadge(open()));
  await vi.advanceTimersByTimeAsync(0);
  asked = [];
  dispatchChatEvent({ type: 'typing', organization_id: 7 });
  await vi.advanceTimersByTimeAsync(300);
  expect(asked).toEqual([]);
});

it('counts on while news comes faster than the answers', async () => {
  const w = open();
  stops.push(watchChatBadge(w));
  await vi.advanceTimersByTimeAsync(0);
  // Holds the answers back, so both requests are under way before the first is answered.
  const late: ((answer: Response) => void)[] = [];
  vi.stubGlobal('fetch', () => new Promise((resolve) => late.push(resolve)));
  for (let event = 0; event < 2; event++) {
    dispatchChatEvent({ type: 'message.created', organization_id: 7 });
    await vi.advanceTimersByTimeAsync(300);
  }
  const answer = async (unread: number) => {
    late.shift()?.(Response.json([conversation(unread)]));
    await vi.advanceTimersByTimeAsync(0);
    return w.getState().chat.unread;
  };
  // Oldest first: the first answer shows although a newer request is open, and the second then
  // replaces it. If overtaken answers were dropped, a steady stream of events could keep the badge
  // from ever changing.
  expect([await answer(1), await answer(2)]).toEqual([1, 2]);
});

/**
 * Sets the state before the event, since listeners read it when they are told.
 */
function look(state: DocumentVisibilityState) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state);
  document.dispatchEvent(new Event('visibilitychange'));
}

it.each([
  ['blocked', 'suspended', 'all lists', ['/organization', '/invoices']],
  ['open', 'connected', 'what the screen shows, but no settings', ['/invoices']],
])('with the line %s (%s), a page that wakes the next morning reads, once, %s', async (_, state, _what, lists) => {
  line.connection.state = state;
  const w = open('/app/money');
  stops.push(createLoader(w, TABLE)(), openConnection(w));
  await vi.advanceTimersByTimeAsync(300);
  // Two paths stand for the rest: '/organization' for the settings, '/invoices' for what the money
  // screen shows.
  const read = () => asked.splice(0).filter((path) => path === '/organization' || path === '/invoices');
  expect(read()).toEqual(['/organization', '/invoices']);
  async function comeBack() {
    look('visible');
    await vi.advanceTimersByTimeAsync(300);
    return read();
  }
  look('hidden');
  expect(await comeBack()).toEqual([]);
  look('hidden');
  // Ten hours. The short absences before and after cause no reading: the long one is made up for
  // once.
  await vi.advanceTimersByTimeAsync(36_000_000);
  expect(await comeBack()).toEqual(lists);
  look('hidden');
  expect(await comeBack()).toEqual([]);
});

it('tells the chat that the person is there only while they can see the page', async () => {
  const beats = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time);
    return asked.splice(0).length;
  };
  const w = open();
  const stop = watchPresence(w);
  // One beat at the start and one when the minute is full.
  expect(await beats(60_000)).toBe(2);
  look('hidden');
  expect(await beats(180_000)).toBe(0);
  look('visible');
  expect(await beats(0)).toBe(1);
  stop();
  expect(await beats(180_000)).toBe(0);
});
