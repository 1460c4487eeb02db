import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../../tests/session';
import type { TokenGetter } from '../../lib/requests/api';
import { setCurrentOrganizationId } from '../../lib/requests/current-organization';
import type { ChatEvent } from '../chat-events';
import { MESSAGE_PAGE } from '../chat-rules';
import type { ChatConversation, ChatMessage, ChatThread } from '../chat-types';

const STORIES = 25;
const STEPS = 150;

/** What one window of a browser loads for itself. */
type Scripts = {
  createChat: typeof import('./chat-store').createChat;
  firstChatState: typeof import('./chat-state').firstChatState;
  dispatchChatEvent: typeof import('../chat-events').dispatchChatEvent;
  commonMessageActions: typeof import('./chat-actions').commonMessageActions;
  removeMessage: typeof import('./chat-actions').removeMessage;
};
const windows: Scripts[] = [];
beforeAll(async () => {
  for (let count = 0; count < 3; count++) {
    // Without the reset, the later imports would return the cached modules, and the three windows
    // would share any state kept at module level.
    vi.resetModules();
    windows.push({
      ...(await import('./chat-store')),
      ...(await import('./chat-state')),
      ...(await import('./chat-actions')),
      ...(await import('../chat-events')),
    });
  }
});

const stops: (() => void)[] = [];
// `setImmediate` is left real, because `settle` waits on it while the clock stands still.
beforeEach(
  () => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] }),
);
afterEach(() => {
  // `splice(0)` also empties the list, so the next story does not stop these chats a second time.
  for (const stop of stops.splice(0)) stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  localStorage.clear();
});

/** A row of numbers that is the same in each run. */
function dice(seed: number) {
  // The product stays below 2^53 and is therefore exact, and seeds from 1 to 25 never lead to 0,
  // where the row would stick. Seed 1 starts at 7919, the first roll makes it 382258049, and
  // `below(3)` gives 2: story 1 opens with a move in Finn's window.
  let value = seed * 7919;
  return (sides: number) => {
    value = (value * 48271) % 2147483647;
    return value % sides;
  };
}

/** Ana in two windows and Finn in one, whose requests, answers and events wait until the test lets them through. */
async function openStudio() {
  const standIn = createStandIn();
  const waiting: ((isLost: boolean) => void)[] = [];
  let underWay = 0;
  async function signIn(email: string) {
    const { getToken, getMe } = await testSession(standIn, email);
    const { id, organization_id } = (await getMe()).user;
    setCurrentOrganizationId(organization_id ?? 0);
    return { selfId: id, getToken };
  }
  const ana = await signIn('ana@x.co');
  const finn = await signIn('finance+ana@x.co');
  const ask = async (path: string, getToken: TokenGetter) => {
    const headers = { authorization: `Bearer ${await getToken(false)}` };
    return (await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, { headers }))).json();
  };

  vi.stubGlobal(
    'fetch',
    (path: string, options?: RequestInit) =>
      new Promise((resolve, reject) => {
        const lose = () => reject(new TypeError('Failed to fetch'));
        // A request passes this queue twice, once on its way out and once as an answer. It can
        // thus be lost before the server sees it, or after the server has acted on it, when the
        // window sees the same failure although its message is stored.
        waiting.push(async (isLost) => {
          if (isLost) return lose();
          underWay++;
          const answer = await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, options));
          underWay--;
          waiting.push((isLost) => (isLost ? lose() : resolve(answer)));
        });
      }),
  );
  const tabs = [ana, ana, finn].map((person, at) => {
    const scripts = windows[at] as Scripts;
    const host = { ...person, onOpenConversation() {}, onOpenThread() {}, onToast() {} };
    const chat = scripts.createChat(host, scripts.firstChatState(null, null, null));
    stops.push(chat.start());
    const actions = {
      ...scripts.commonMessageActions(chat),
      onDelete: (message: ChatMessage) => scripts.removeMessage(chat, message),
    };
    const events: ChatEvent[] = [];
    return { ...person, chat, actions, events, hear: scripts.dispatchChatEvent };
  });
  vi.spyOn(standIn.realtime, 'publish').mockImplementation((userId, _, event) => {
    // Both of Ana's windows get the event, each as its own copy, so that a change made by one
    // cannot reach the other.
    for (const tab of tabs) if (tab.selfId === userId) tab.events.push(structuredClone(event) as ChatEvent);
  });

  /** Lets everything run on that waits for nothing but itself. */
  async function settle() {
    do {
      // A few real turns let chains of promises run on. The 5 ms of fake time afterwards set off
      // short timers.
      for (let turn = 0; turn < 4; turn++) await new Promise((resolve) => setImmediate(resolve));
    } while (underWay > 0);
    await vi.advanceTimersByTimeAsync(5);
  }
  async function drain() {
    // Requests and answers go first, one at a time and in order; events are told only when none of
    // those wait. Hearing an event may start new requests, hence the loop until both queues are
    // empty.
    for (await settle(); waiting.length > 0 || tabs.some(({ events }) => events.length > 0); await settle()) {
      if (waiting.length > 0) waiting.shift()?.(false);
      else for (const { events, hear } of tabs) for (const event of events.splice(0)) hear(event);
    }
  }
  return { tabs, waiting, ask, settle, drain };
}

type Studio = Awaited<ReturnType<typeof openStudio>>;
type Tab = Studio['tabs'][number];
type Place = [conversationId: number, threadId: number | null];

/** All messages that the server has stored in a conversation. */
async function readStored(ask: Studio['ask'], id: number, getToken: TokenGetter, before = ''): Promise<ChatMessage[]> {
  const newestFirst: ChatMessage[] = await ask(`/chat/conversations/${id}/messages${before}`, getToken);
  const page = newestFirst.reverse();
  // A full page may have older ones before it, so the next is asked for from its oldest id. If the
  // last page happens to be exactly full, one more request returns an empty page and ends the
  // recursion.
  return page.length < MESSAGE_PAGE
    ? page
    : [...(await readStored(ask, id, getToken, `?before=${page[0]?.id}`)), ...page];
}
const textsOf = (messages: ChatMessage[]) => messages.map(({ id, body }) => `${id} ${body}`);
const unreadIn = (rooms: ChatConversation[] = []) => new Map(rooms.map(({ id, unread_count }) => [id, unread_count]));

// The story's number is its seed, so a failing story can be played again by its number.
it.each(Array.from({ length: STORIES }, (_, at) => at + 1))(
  'three windows show what the server has stored, after generated story %i',
  async (seed) => {
    const below = dice(seed);
    const { tabs, waiting, ask, settle, drain } = await openStudio();
    await drain();
    const [ana] = tabs as [Tab];
    const channels = ana.chat.store.getState().conversations?.filter(({ kind }) => kind === 'channel') ?? [];
    const places: Place[] = [];
    for (const { id } of channels.slice(0, 2)) {
      const [oldest] = await readStored(ask, id, ana.getToken);
      // Each channel is a place twice: alone, and with the thread of its oldest message open. In
      // an empty channel both are the same.
      places.push([id, null], [id, oldest?.id ?? null]);
    }
    let sends = 0;
    // Picks any waiting entry, not the oldest, so answers overtake each other, and loses one in
    // eight. With an empty queue nothing is taken out and nothing is called.
    const pass = () => waiting.splice(below(waiting.length || 1), 1)[0]?.(below(8) === 0);

    for (let step = 0; step < STEPS; step++) {
      const { chat, actions, events, hear, selfId } = tabs[below(tabs.length)] as Tab;
      const { view, thread, pending } = chat.store.getState();
      // Replies come after the messages in this list, so an own reply in the open thread is
      // preferred.
      const own = [...view.messages, ...thread.replies].findLast(
        ({ author_user_id, deleted_at }) => author_user_id === selfId && !deleted_at,
      );
      // One event in five is heard twice, which the stores must bear without counting or showing
      // it double.
      const tell = () => {
        const event = events.shift();
        for (let times = below(5) === 0 ? 2 : 1; event && times > 0; times--) hear(event);
      };
      // Of the 20 entries 8 let a request through and 4 tell an event; each other move has a
      // chance of 1 in 20.
      const moves = [
        ...Array(8).fill(pass),
        ...Array(4).fill(tell),
        () => chat.show(...(places[below(places.length)] as Place)),
        () => chat.sendPending(`Line ${++sends}`, null, [], []),
        () => chat.sendPending(`Line ${++sends}`, thread.parentId, [], []),
        () => own && actions.onEdit(own, `Line ${++sends}`),
        () => own && actions.onDelete(own),
        () => pending.forEach(chat.retryPending),
        chat.loadOlder,
        // The line breaks, and what it has not told by then is lost.
        () => events.splice(0).length > 0 && hear({ type: 'resync', organization_id: 1 }),
      ];
      // Not awaited: a move may finish only when later moves let its requests through, so waiting
      // here could hang the story.
      void moves[below(moves.length)]();
      await settle();
    }

    // Everything gets through at last, also what is only tried again after a while.
    for (const isLast of [false, true]) {
      await drain();
      await vi.advanceTimersByTimeAsync(60_000);
      await drain();
      if (!isLast) for (const { chat } of tabs) chat.store.getState().pending.forEach(chat.retryPending);
    }
    for (const { chat, getToken } of tabs) {
      const { view, thread, pending, conversations } = chat.store.getState();
      expect(pending).toEqual([]);
      expect(unreadIn(conversations)).toEqual(unreadIn(await ask('/chat/conversations', getToken)));
      if (view.conversationId === null) continue;
      const stored = await readStored(ask, view.conversationId, getToken);
      // A window may hold just the newest part, so it is compared with as many messages from the
      // end. For an empty window `slice(-0)` returns the whole list, so it passes only if nothing
      // is stored.
      expect(textsOf(view.messages)).toEqual(textsOf(stored.slice(-view.messages.length)));
      expect(view.hasOlder || view.messages.length === stored.length).toBe(true);
      // A send whose answer was lost is sent again; two stored messages with one `client_id` would
      // mean that it was stored twice.
      const sent = stored.flatMap(({ client_id }) => client_id ?? []);
      expect(new Set(sent).size).toBe(sent.length);
      if (thread.parentId === null) continue;
      const { parent, replies }: ChatThread = await ask(`/chat/messages/${thread.parentId}/replies`, getToken);
      expect(textsOf([thread.parent as ChatMessage, ...thread.replies])).toEqual(textsOf([parent, ...replies]));
    }
  },
);
