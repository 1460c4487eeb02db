/*
 * Runs the real chat store against an in-memory server that sits behind a stubbed fetch. The rig
 * keeps each request and each answer in one queue and the live events in another, so a test
 * decides what arrives, in which order, and what is lost. Tests start from a history, act on the
 * store or the server, drain both queues, then compare the store's state with the stored messages.
 * Fake timers drive the waits, so time passes only when a test advances it. Each rig replaces the
 * shared stop function, which is called after the test to end its subscriptions.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { browserAsks } from '../../../tests/question';
import { typedBy } from '../../kit/use-typed';
import { setCurrentOrganizationId } from '../../lib/requests/current-organization';
import { dispatchChatEvent, subscribeChatEvents } from '../chat-events';
import { MESSAGE_PAGE } from '../chat-rules';
import type { ChatConversation, ChatMessage } from '../chat-types';
import { markUnreadFrom } from './chat-actions';
import { firstChatState, type JumpTarget } from './chat-state';
import { createChat } from './chat-store';

const SELF = 1;
const OTHER = 2;
const CHANNEL = 9;
/**
 * Advancing by zero milliseconds still lets promise callbacks run, so requests that first await a
 * token have reached the queue afterwards.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
let stop = () => {};
beforeEach(() => {
  vi.useFakeTimers();
  // The events sent by the rig carry this same organization number.
  setCurrentOrganizationId(7);
});
afterEach(() => {
  stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A chat on one channel whose server holds back every request, answer and event until the test lets it through. */
function rig(history: number, jump: JumpTarget | null = null, lastRead = history) {
  const stored: ChatMessage[] = [];
  const events: ChatMessage[] = [];
  const waiting: ((isLost: boolean) => void)[] = [];
  const sent: string[] = [];
  const server = { lastRead };
  // Ids count up from 1, so message n is at index n - 1 of the stored list; the tests rely on that
  // when they pick messages or slice. The message also goes into the event queue, from which it is
  // echoed later.
  function post(author_user_id: number, client_id?: string) {
    const id = stored.length + 1;
    const message = {
      id,
      conversation_id: CHANNEL,
      author_user_id,
      client_id,
      created_at: new Date(Date.now() + id).toISOString(),
    } as ChatMessage;
    stored.push(message);
    events.push(message);
    return message;
  }
  function answer({ pathname, searchParams: query }: URL, body?: { client_id: string; message_id: number }) {
    // Counted anew for each answer from the current read mark; the person's own messages do not
    // count.
    const unread_count = stored.filter(
      ({ id, author_user_id }) => id > server.lastRead && author_user_id !== SELF,
    ).length;
    const channel = {
      id: CHANNEL,
      unread_count,
      last_read_message_id: server.lastRead,
      // The server notes the time of a message a little after the message itself.
      last_message_at: stored.length > 0 ? new Date(Date.now() + stored.length + 5).toISOString() : null,
    } as ChatConversation;
    if (pathname.endsWith('/saved')) return [];
    if (pathname.endsWith('/conversations')) return [channel];
    if (body?.message_id) {
      // Marking unread from message 4 puts the mark at 3, while reading up to 4 puts it at 4. The
      // mark may move backwards, as nothing here compares it with the old one.
      server.lastRead = body.message_id - Number(pathname.endsWith('/unread'));
      return { last_read_message_id: server.lastRead };
    }
    if (body) return post(SELF, body.client_id);
    if (!pathname.endsWith('/messages')) return channel;
    const around = query.get('around');
    // The page around a message ends just before the id half a page further on. For a jump to 40
    // the last id is 64, which the tests below expect. With neither parameter the limit is
    // infinite, which gives the newest page.
    const before = around ? Number(around) + MESSAGE_PAGE / 2 : Number(query.get('before') ?? Number.POSITIVE_INFINITY);
    return stored
      .filter(({ id }) => id < before)
      .slice(-MESSAGE_PAGE)
      .reverse();
  }
  vi.stubGlobal(
    'fetch',
    (url: string, { body }: RequestInit) =>
      new Promise((resolve, reject) => {
        // Noted when the request leaves, before the server handles it, so a test can see the order
        // of sending while everything is still held back.
        if (body && url.endsWith('/messages')) sent.push(JSON.parse(String(body)).body);
        const lose = () => reject(new TypeError('Failed to fetch'));
        // A request takes two turns in the queue. The first handles it on the server, the second
        // brings the answer back, and either can be lost. Losing the second leaves a change stored
        // that the client never hears of.
        waiting.push((isLost) => {
          if (isLost) return lose();
          // The answer is serialized at this moment, so later changes to the stored messages do
          // not reach it. That is how a test gets an outdated copy on its way.
          const response = Response.json(
            answer(new URL(url, 'http://site.test'), body ? JSON.parse(String(body)) : undefined),
          );
          waiting.push((isLost) => (isLost ? lose() : resolve(response)));
        });
      }),
  );
  const postMany = (count: number) => Array.from({ length: count }, () => post(OTHER));
  postMany(history);
  // The history was there before the screen opened, so it must not be echoed as live events.
  events.length = 0;
  const host = {
    selfId: SELF,
    getToken: async () => 'token',
    onOpenConversation: vi.fn(),
    onOpenThread: vi.fn(),
    onToast: vi.fn(),
  };
  const chat = createChat(host, firstChatState(CHANNEL, null, jump));
  stop = chat.start();
  const tell = (type: string, more = {}) =>
    dispatchChatEvent({ type, organization_id: 7, conversation_id: CHANNEL, ...more });
  const echo = () => tell('message.created', { message: events.shift() });
  async function drain() {
    // Settles before each check, because one answer can lead to further requests. Events go ahead
    // of requests, one per round. Time does not advance, so a retry that waits on a timer does not
    // fire here.
    for (await settle(); waiting.length + events.length > 0; await settle()) {
      if (events.length > 0) echo();
      else waiting.shift()?.(false);
    }
  }
  function loseLine(missed: number) {
    postMany(missed);
    // Echoes that were still queued from earlier are lost as well, not only those of the missed
    // messages.
    events.length = 0;
    tell('resync');
  }
  return {
    chat,
    host,
    stored,
    sent,
    waiting,
    server,
    state: chat.store.getState,
    postMany,
    tell,
    echo,
    drain,
    loseLine,
  };
}

const idsOf = (messages: ChatMessage[]) => messages.map(({ id }) => id);

it.each(Array.from({ length: 40 }, (_, at) => at + 1))(
  'shows every message once and in order, in generated order %i',
  async (seed) => {
    let value = seed * 7919;
    function below(limit: number) {
      // The product stays below 2^53, so the arithmetic is exact and a seed repeats the same run.
      value = (value * 48271) % 2147483647;
      return value % limit;
    }
    const { chat, state, stored, waiting, postMany, echo, drain, loseLine } = rig([0, 30, 50, 120][seed % 4] ?? 0);
    let sends = 0;
    // Takes a random entry, so answers overtake each other, and loses one in six. The fallback to
    // 1 avoids a remainder by zero when the queue is empty.
    const pass = () => waiting.splice(below(waiting.length || 1), 1)[0]?.(below(6) === 0);
    const retry = () => state().pending.forEach(chat.retryPending);
    const send = () => chat.sendPending(`Line ${++sends}`, null, [], []);
    // Eight of the fourteen moves let traffic through, so that loads and sends make progress
    // between the disturbances.
    const moves = [...Array(8).fill(pass), echo, echo, send, retry, chat.loadOlder, () => postMany(1)];
    for (let step = 0; step < 120; step++) {
      // A miss of 400 is more than the six pages that a reload reads at most, so the view has to
      // drop its oldest part instead of keeping a hole.
      if (below(30) === 0) loseLine([0, 3, 60, 400][below(4)] ?? 0);
      else void moves[below(moves.length)]();
      await settle();
      const { view, pending } = state();
      // Comparing with the sorted list of distinct ids catches both a duplicate and a wrong order.
      expect(idsOf(view.messages)).toEqual([...new Set(idsOf(view.messages))].sort((a, b) => a - b));
      expect(pending.filter(({ clientId }) => view.messages.some(({ client_id }) => client_id === clientId))).toEqual(
        [],
      );
    }
    await drain();
    // After a drain without losses nothing is in flight, so whatever is still pending has failed
    // and can be sent again. The reload below stands in for the timed retry that draining leaves
    // waiting.
    retry();
    if (state().view.error) void chat.reloadConversation();
    await drain();

    const { view, pending } = state();
    expect(pending).toEqual([]);
    expect(stored.filter(({ client_id }) => client_id)).toHaveLength(sends);
    expect(idsOf(view.messages)).toEqual(idsOf(stored.slice(-view.messages.length)));
    expect(view.hasOlder || view.messages.length === stored.length).toBe(true);
  },
);

it('keeps what is loaded, without a hole after sixty missed messages, also when a thread is opened', async () => {
  const { chat, state, stored, drain, loseLine, postMany, echo } = rig(30);
  await drain();
  loseLine(60);
  postMany(1);
  // Message 91 arrives live while the view ends at 30. The reload then reads 42 to 91 and, as
  // message 1 is in view, also 1 to 41, which closes the gap.
  echo();
  await drain();
  expect(idsOf(state().view.messages)).toEqual(idsOf(stored));
  expect(state().view).toMatchObject({ readAtOpen: 30, hasOlder: false });
  chat.show(CHANNEL, 1);
  expect(idsOf(state().view.messages)).toEqual(idsOf(stored));
});

it.each([
  { old: 'already read', readBefore: 190, readAfter: 190, unread: 11 },
  { old: 'unread', readBefore: 10, readAfter: 64, unread: 137 },
])(
  'leaves newer messages unread in a view around an old message that is $old',
  async ({ readBefore, readAfter, unread }) => {
    // The view ends at 64. A mark at 190 must not fall back to 64, which leaves 191 to 201 unread,
    // 11 in all; a mark at 10 advances to 64 and leaves 137.
    const { state, server, drain, postMany } = rig(200, { conversationId: CHANNEL, messageId: 40 }, readBefore);
    await drain();
    postMany(1);
    await drain();
    expect(server.lastRead).toBe(readAfter);
    expect(state().conversations?.[0]?.unread_count).toBe(unread);
    expect(state().view.messages.at(-1)?.id).toBe(64);
  },
);

it('shows a message among the newest that was written beside old ones', async () => {
  const { chat, state, drain } = rig(200, { conversationId: CHANNEL, messageId: 40 });
  await drain();
  // Writing while newer messages are not loaded drops the jump and opens the newest page, so 201
  // follows 200.
  chat.sendPending('We take it.', null, [], []);
  await drain();
  expect(idsOf(state().view.messages.slice(-2))).toEqual([200, 201]);
});

it('follows the conversation when it was opened at one of the newest messages', async () => {
  const { state, stored, drain, postMany } = rig(90, { conversationId: CHANNEL, messageId: 60 });
  await drain();
  postMany(1);
  await drain();
  // The page around 60 holds 35 to 84 and overlaps the newest page, 41 to 90, so both join and
  // live message 91 is appended.
  expect(idsOf(state().view.messages)).toEqual(idsOf(stored.slice(34)));
});

it('keeps a message deleted that was deleted during a load, whatever older copies arrive', async () => {
  const { state, stored, waiting, tell, drain } = rig(3);
  await settle();
  // Emptying the queue first keeps the answers that these calls add: they hold the undeleted copy
  // and arrive only after the event.
  for (const handle of waiting.splice(0)) handle(false);
  const [, message] = stored;
  tell('message.updated', { message: { ...message, deleted_at: 'now' } });
  await drain();
  expect(state().view.messages[1]?.deleted_at).toBe('now');
  tell('message.updated', { message });
  expect(state().view.messages[1]?.deleted_at).toBe('now');
});

it('shows no text from before a break of the line, neither in what was loaded nor in what was being loaded', async () => {
  const { chat, state, stored, waiting, drain, loseLine } = rig(120);
  await drain();
  // Not awaited, since the load cannot finish before the drain lets its request through.
  void chat.loadOlder();
  await drain();
  void chat.loadOlder();
  await settle();
  // The server answers the page before message 21 with the old text, but the answer is still on
  // its way when the line breaks, so the store must load that page again.
  waiting.shift()?.(false);
  for (const message of stored) message.body = 'corrected';
  loseLine(0);
  await drain();
  expect(state().view.messages.map(({ id, body }) => `${id} ${body}`)).toEqual(
    stored.map(({ id }) => `${id} corrected`),
  );
});

it('takes nothing into a conversation that was asked for another one before the screen was closed', async () => {
  const { chat, drain, state } = rig(3);
  stop();
  // Entering raises the load numbers, which is what makes the late answers for the first
  // conversation be dropped.
  chat.enter(firstChatState(CHANNEL + 1, null, null));
  await drain();
  expect(state().view).toMatchObject({ conversationId: CHANNEL + 1, conversation: null, messages: [] });
});

it('marks a message as read until that is stored, and then tells the badge', async () => {
  const { waiting, server, drain, postMany, echo } = rig(1);
  await drain();
  const heard = vi.fn();
  const stopListening = subscribeChatEvents(({ type }) => heard(type));
  postMany(1);
  echo();
  await settle();
  waiting.shift()?.(true);
  await settle();
  // The echo may already have announced a count; only what follows the stored mark is of interest.
  heard.mockClear();
  expect(server.lastRead).toBe(1);
  await vi.advanceTimersByTimeAsync(3000);
  await drain();
  expect(server.lastRead).toBe(2);
  expect(heard).toHaveBeenCalledWith('counted');
  stopListening();
});

it('marks nothing read in a hidden window, until somebody looks at it again', async () => {
  const { server, drain, postMany } = rig(1);
  await drain();
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  postMany(1);
  await drain();
  expect(server.lastRead).toBe(1);
  // Visibility is restored before the event, because the listener reads it when it runs.
  visibility.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  await drain();
  expect(server.lastRead).toBe(2);
});

it('a stalled message holds up only the next one of its conversation, and only for a moment', async () => {
  const { chat, state, sent, drain } = rig(1);
  await drain();
  const send = (body: string) => chat.sendPending(body, null, [], []);
  send('stalled');
  send('next');
  chat.show(CHANNEL + 1, null);
  send('elsewhere');
  await settle();
  expect(sent).toEqual(['stalled', 'elsewhere']);
  // Longer than the three seconds that a message waits for the one before it.
  await vi.advanceTimersByTimeAsync(4000);
  expect(sent).toEqual(['stalled', 'elsewhere', 'next']);
  expect(state().pending.map(({ failed }) => failed)).toEqual([false, false, false]);
  expect(browserAsks()).toBe(true);
  await drain();
  expect(state().pending).toEqual([]);
  expect(browserAsks()).toBe(false);
});

it('marks nothing read after "Mark unread", until the conversation is opened again', async () => {
  const { chat, state, stored, server, drain, postMany } = rig(5);
  await drain();
  void markUnreadFrom(chat, stored[3] as ChatMessage);
  await drain();
  postMany(1);
  await drain();
  expect([server.lastRead, state().view.readAtOpen, state().conversations?.[0]?.unread_count]).toEqual([3, 3, 3]);
  // Showing the same conversation again would change nothing; leaving it first is what clears the
  // unread hold.
  chat.show(null, null);
  chat.show(CHANNEL, null);
  await drain();
  expect([server.lastRead, state().conversations?.[0]?.unread_count]).toEqual([6, 0]);
});

it('shows who is typing for six seconds or until they have written, and closes a conversation that is deleted', async () => {
  const { chat, state, host, tell, drain, postMany } = rig(1);
  await drain();
  tell('typing', { from_user_id: OTHER, name: 'Finn' });
  postMany(1);
  await drain();
  expect(state().typing[`${CHANNEL}:0`]).toEqual({});
  tell('typing', { from_user_id: OTHER, name: 'Finn' });
  await vi.advanceTimersByTimeAsync(5000);
  expect(state().typing[`${CHANNEL}:0`]?.[OTHER]?.name).toBe('Finn');
  // Eight seconds in all: the entry lapses after six, but a sweep that runs every two seconds
  // removes it.
  await vi.advanceTimersByTimeAsync(3000);
  expect(state().typing[`${CHANNEL}:0`]).toEqual({});

  const typed = typedBy('ana');
  // The key contains the conversation's number, by which the draft is forgotten on deletion.
  typed.setState({ [`text of message to 5 in conversation ${CHANNEL}`]: { value: 'Hel', isWork: true } });
  chat.sendPending('Hello', null, [], []);
  expect(browserAsks()).toBe(true);
  // Deleting a conversation that is not open gives no notice and does not navigate, hence the
  // single calls expected below.
  tell('conversation.deleted', { conversation_id: CHANNEL + 1, name: 'billing' });
  tell('conversation.deleted', { name: 'general' });
  expect(browserAsks()).toBe(false);
  expect([state().conversations, host.onToast.mock.calls, host.onOpenConversation.mock.calls]).toEqual([
    [],
    [['#general was deleted.']],
    [[null]],
  ]);
});
