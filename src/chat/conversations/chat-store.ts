import { createStore, type StoreApi } from 'zustand';
import type { ShowNotice } from '../../kit/pop-ups/Notice';
import { forgetTyped } from '../../kit/use-typed';
import { setAtStake } from '../../lib/leaving';
import { oneAtATime, retryLater } from '../../lib/one-at-a-time';
import type { TokenGetter } from '../../lib/requests/api';
import { ApiError, describeApiError, isForbidden } from '../../lib/requests/api-error';
import { withinTime } from '../../lib/wait';
import { listConversations, listReplies } from '../badge-api';
import { getConversation, markRead } from '../chat-api';
import { type ChatEvent, subscribeChatEvents, tellChat } from '../chat-events';
import { MESSAGE_PAGE, newClientId } from '../chat-rules';
import type { ChatAttachment, ChatMessage, PendingSend } from '../chat-types';
import { listMessages, listMessagesAround, listSaved, sendMessage } from '../message-api';
import { applyEvent, sweepTyping } from './apply-event';
import {
  type ChatState,
  type ConversationView,
  emptyConversationView,
  emptyThreadView,
  type JumpTarget,
  readUpTo,
  withAround,
  withEntry,
  withFailed,
  withLatest,
  withLoaded,
  withNewMessage,
  withOlder,
  withoutSent,
  withoutView,
  withThread,
  withView,
} from './chat-state';

/** What the chat needs of the screen around it. */
export type ChatHost = {
  selfId: number;
  getToken: TokenGetter;
  onOpenConversation: (id: number | null) => void;
  onOpenThread: (id: number | null) => void;
  onToast: ShowNotice;
};

/** The state of the chat screen, with its loads, sends and live events. */
export type Chat = {
  store: StoreApi<ChatState>;
  host: () => ChatHost;
  setHost: (host: ChatHost) => void;
  /** Begins afresh. What could not be sent is still there. */
  enter: (state: ChatState) => void;
  /** Loads everything and follows the live events, until the returned function is called. */
  start: () => () => void;
  /** Follows the route. */
  show: (conversationId: number | null, threadId: number | null) => void;
  /** Empties the view and loads a conversation into it: around the jump target, if that lies in it. */
  openAfresh: (conversationId: number | null, jump?: JumpTarget | null) => void;
  loadOlder: () => Promise<void>;
  reloadList: () => void;
  reloadConversation: () => Promise<void>;
  reloadThread: () => Promise<void>;
  sendPending: (body: string, parentId: number | null, mentionIds: number[], attachments: ChatAttachment[]) => void;
  retryPending: (send: PendingSend) => void;
  showFailure: (failure: unknown) => void;
};

const SWEEP_MS = 2000;
/** How long a message waits for the one before it in its conversation. */
const SEND_PATIENCE_MS = 3000;
/** With more loaded or missed pages than this, the oldest of them are not read again. */
const MOST_PAGES = 6;

/** Loads the newest page, and again all that the view has loaded: a change may have been missed. */
async function loadLatest(id: number, view: ConversationView, getToken: TokenGetter) {
  const [oldestInView] = view.messages;
  let messages = await listMessages(id, getToken);
  let isFull = messages.length === MESSAGE_PAGE;
  for (let pages = 1; pages < MOST_PAGES; pages++) {
    const [oldest] = messages;
    if (!isFull || !oldest || !oldestInView || oldest.id <= oldestInView.id) break;
    const older = await listMessages(id, getToken, oldest.id);
    messages = [...older, ...messages];
    isFull = older.length === MESSAGE_PAGE;
  }
  return { messages, isFull };
}

/** 403 and 404 mean that the person is not, or no longer, in the conversation; 0 means that trying again may help. */
function statusOf(failure: unknown) {
  if (isForbidden(failure)) return 403;
  if (failure instanceof ApiError && failure.status === 404) return 404;
  return 0;
}

export function createChat(firstHost: ChatHost, first: ChatState): Chat {
  const store = createStore(() => first);
  const { getState: get, setState: set } = store;
  // A message that has failed can be sent again only while the page is there.
  store.subscribe(({ pending }) => setAtStake(store, pending.length > 0));
  let host = firstHost;
  // Each load takes the next number, and its answer is dropped once a later load has begun.
  const latest = { conversation: 0, thread: 0 };
  /** How often events may have been missed. */
  let breaks = 0;
  let isShown = false;
  const showFailure = (failure: unknown) => host.onToast(describeApiError(failure), 'error');

  const list = oneAtATime(() =>
    listConversations(host.getToken).then(
      (conversations) => {
        const { conversations: before, view } = get();
        const holdsOpen = (rows: typeof before) => rows?.some(({ id }) => id === view.conversationId);
        set({ conversations, listError: '' });
        // Whoever was taken out of the open conversation must not read on.
        if (holdsOpen(before) && !holdsOpen(conversations)) void reloadConversation();
      },
      (failure) => {
        set({ listError: describeApiError(failure) });
        throw failure;
      },
    ),
  );
  const conversationRetry = retryLater(() => isShown && reloadConversation());
  const threadRetry = retryLater(() => isShown && reloadThread());

  async function reloadConversation() {
    const thisLoad = ++latest.conversation;
    const { view, jump, changes } = get();
    const id = view.conversationId;
    if (id === null) return;
    const { getToken } = host;
    try {
      let take: (state: ChatState) => ChatState;
      if (jump?.conversationId === id && (!view.loadedOnce || view.hasNewer)) {
        const [conversation, around, newest] = await Promise.all([
          getConversation(id, getToken),
          listMessagesAround(id, jump.messageId, getToken),
          listMessages(id, getToken),
        ]);
        take = (state) => withAround(state, conversation, around, newest);
      } else {
        const [conversation, pages] = await Promise.all([
          getConversation(id, getToken),
          loadLatest(id, view, getToken),
        ]);
        take = (state) => withLatest(state, { conversation, ...pages });
      }
      if (thisLoad !== latest.conversation) return;
      conversationRetry.end();
      set((state) => withLoaded(state, changes, take));
    } catch (failure) {
      if (thisLoad !== latest.conversation) return;
      const error = { status: statusOf(failure), message: describeApiError(failure) };
      if (error.status) {
        set((state) => withoutView(state, error));
      } else {
        set((state) => withView(state, { loading: false, error }));
        conversationRetry.afterFailure();
      }
    }
  }

  async function reloadThread() {
    const thisLoad = ++latest.thread;
    const { thread, changes } = get();
    if (thread.parentId === null) return;
    try {
      const answer = await listReplies(thread.parentId, host.getToken);
      if (thisLoad !== latest.thread) return;
      threadRetry.end();
      set((state) => withLoaded(state, changes, (now) => withThread(now, answer)));
    } catch (failure) {
      if (thisLoad !== latest.thread) return;
      set({ thread: { ...get().thread, loading: false, error: describeApiError(failure) } });
      if (!statusOf(failure)) threadRetry.afterFailure();
    }
  }

  function openAfresh(id: number | null, jump: JumpTarget | null = get().jump) {
    set(({ markedUnreadId }) => ({
      view: emptyConversationView(id),
      jump,
      markedUnreadId: markedUnreadId === id ? id : null,
    }));
    void reloadConversation();
  }

  async function loadOlder() {
    const { view, changes } = get();
    const { conversationId: id, messages, loadingOlder } = view;
    const beforeId = messages[0]?.id;
    if (id === null || !beforeId || loadingOlder) return;
    set((state) => withView(state, { loadingOlder: true }));
    try {
      const page = await loadPageBefore(id, beforeId);
      set((state) => withLoaded(state, changes, (now) => withOlder(now, beforeId, page)));
    } catch (failure) {
      showFailure(failure);
    }
    set((state) => withView(state, { loadingOlder: false }));
  }

  /** A page from before a break of the live line may lack changes that nobody tells again, so it is loaded again. */
  async function loadPageBefore(id: number, beforeId: number): Promise<ChatMessage[]> {
    const breaksBefore = breaks;
    const page = await listMessages(id, host.getToken, beforeId);
    return breaks === breaksBefore ? page : loadPageBefore(id, beforeId);
  }

  async function deliverPendingMessage(send: PendingSend) {
    const { clientId } = send;
    try {
      const message = await sendMessage(send, host.getToken);
      set((state) => withNewMessage(withoutSent(state, [{ client_id: clientId }]), message));
    } catch (failure) {
      // A message whose echo has come is stored, whatever became of the answer.
      if (!get().pending.some((one) => one.clientId === clientId)) return;
      set((state) => withFailed(state, clientId, true));
      showFailure(failure);
    }
  }

  // The messages of a conversation leave one after the other, so that the server stores them in the order in which they
  // were written. A stalled one goes on, and holds the next one up only for a moment.
  const lastSends = new Map<number, Promise<void>>();
  function enqueue(send: PendingSend) {
    const before = withinTime(SEND_PATIENCE_MS, lastSends.get(send.conversationId) ?? Promise.resolve(), undefined);
    lastSends.set(
      send.conversationId,
      before.then(() => deliverPendingMessage(send)),
    );
  }

  function sendPending(body: string, parentId: number | null, mentionIds: number[], attachments: ChatAttachment[]) {
    const { conversationId, hasNewer } = get().view;
    if (conversationId === null) return;
    const send = { clientId: newClientId(), conversationId, parentId, body, mentionIds, attachments, failed: false };
    set(({ pending }) => ({ pending: [...pending, send] }));
    if (hasNewer && parentId === null) openAfresh(conversationId, null);
    enqueue(send);
  }

  // Marks that overtook each other on their way would move the server's mark back.
  const readMark = oneAtATime(async () => {
    const { conversationId: id, hasNewer } = get().view;
    const upTo = readUpTo(get());
    if (id === null || upTo === null || document.visibilityState !== 'visible') return;
    await markRead(id, upTo, host.getToken);
    if (hasNewer) list.run();
    else if (get().markedUnreadId !== id)
      set((state) => withEntry(state, id, { unread_count: 0, last_read_message_id: upTo }));
  });

  function handleChatEvent(event: ChatEvent) {
    if (event.type === 'resync') breaks++;
    const before = get();
    const { state, reload = [] } = applyEvent(before, event, host.selfId, Date.now());
    set(state);
    // A list that is on its way may be older than this event, and would undo it.
    if (reload.includes('list') || (list.isRunning() && state.conversations !== before.conversations)) list.run();
    if (reload.includes('conversation')) void reloadConversation();
    if (reload.includes('thread')) void reloadThread();
    if (event.type !== 'conversation.deleted') return;
    forgetTyped(`conversation ${event.conversation_id}`);
    if (event.conversation_id !== state.view.conversationId) return;
    host.onToast(`#${event.name ?? state.view.conversation?.name} was deleted.`);
    host.onOpenConversation(null);
  }

  function start() {
    isShown = true;
    // Nothing was heard while the screen was closed.
    breaks++;
    list.run();
    void reloadConversation();
    void reloadThread();
    listSaved(host.getToken).then(
      (saved) => set(({ savedIds }) => ({ savedIds: new Set([...savedIds, ...saved.map(({ id }) => id)]) })),
      () => {},
    );
    const sweep = setInterval(() => set(({ typing }) => ({ typing: sweepTyping(typing, Date.now()) })), SWEEP_MS);
    document.addEventListener('visibilitychange', readMark.run);
    const stops = [
      subscribeChatEvents(handleChatEvent),
      store.subscribe((state, before) => readUpTo(state) !== readUpTo(before) && readMark.run()),
      store.subscribe((state, before) => state.conversations !== before.conversations && tellChat('counted')),
      list.stop,
      readMark.stop,
    ];
    return () => {
      isShown = false;
      for (const stop of stops) stop();
      clearInterval(sweep);
      document.removeEventListener('visibilitychange', readMark.run);
    };
  }

  return {
    store,
    start,
    showFailure,
    reloadList: list.run,
    reloadConversation,
    reloadThread,
    openAfresh,
    loadOlder,
    sendPending,
    host: () => host,
    setHost(next: ChatHost) {
      host = next;
    },
    enter(state: ChatState) {
      // What is still on its way was asked for another showing, perhaps of another conversation.
      latest.conversation++;
      latest.thread++;
      set(({ pending }) => ({ ...state, pending }), true);
    },
    show(conversationId: number | null, threadId: number | null) {
      if (conversationId !== get().view.conversationId) openAfresh(conversationId);
      if (threadId === get().thread.parentId) return;
      set({ thread: emptyThreadView(threadId) });
      void reloadThread();
    },
    retryPending(send: PendingSend) {
      if (!get().pending.some(({ clientId, failed }) => clientId === send.clientId && failed)) return;
      set((state) => withFailed(state, send.clientId, false));
      enqueue(send);
    },
  };
}
