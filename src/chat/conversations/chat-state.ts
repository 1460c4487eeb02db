// The chat screen's state, and what each answer does to it. Live events are in apply-event.ts, requests in chat-store.ts.
import { MESSAGE_PAGE } from '../chat-rules';
import type { ChatConversation, ChatMessage, ChatThread, PendingSend } from '../chat-types';

export type ConversationView = {
  conversationId: number | null;
  conversation: ChatConversation | null;
  messages: ChatMessage[];
  loading: boolean;
  error: { status: number; message: string } | null;
  hasOlder: boolean;
  loadingOlder: boolean;
  /** The read mark at the first load, which places the "New" line. */
  readAtOpen: number | null;
  loadedOnce: boolean;
  /** Whether the view was loaded around a chosen message. */
  jumped: boolean;
  /** Whether newer messages exist than a jumped view holds. A live message would then stand after a hole. */
  hasNewer: boolean;
  /** The newest id that a page has brought. Later messages came as events, and some may have been missed. */
  pagedUpTo: number;
};

export type ThreadView = {
  parentId: number | null;
  parent: ChatMessage | null;
  replies: ChatMessage[];
  loading: boolean;
  error: string;
};

export type JumpTarget = { conversationId: number; messageId: number };
/** Who is typing, by `typingKey` and user id. */
export type TypingMap = Record<string, Record<number, { name: string; until: number }>>;

export type ChatState = {
  /** The rail's list, undefined until its first answer. */
  conversations?: ChatConversation[];
  listError: string;
  view: ConversationView;
  thread: ThreadView;
  pending: PendingSend[];
  /** The changed copies of messages, newest last. A load that began before a change may bring an older copy. */
  changes: ChatMessage[];
  typing: TypingMap;
  savedIds: ReadonlySet<number>;
  /** Set by "Mark unread": nothing is marked read in this conversation while it stays open. */
  markedUnreadId: number | null;
  jump: JumpTarget | null;
};

export const emptyConversationView = (conversationId: number | null): ConversationView => ({
  conversationId,
  conversation: null,
  messages: [],
  loading: conversationId !== null,
  error: null,
  hasOlder: false,
  loadingOlder: false,
  readAtOpen: null,
  loadedOnce: false,
  jumped: false,
  hasNewer: false,
  pagedUpTo: 0,
});

export const emptyThreadView = (parentId: number | null): ThreadView => ({
  parentId,
  parent: null,
  replies: [],
  loading: parentId !== null,
  error: '',
});

export const firstChatState = (
  conversationId: number | null,
  threadId: number | null,
  jump: JumpTarget | null,
): ChatState => ({
  listError: '',
  view: emptyConversationView(conversationId),
  thread: emptyThreadView(threadId),
  pending: [],
  changes: [],
  typing: {},
  savedIds: new Set(),
  markedUnreadId: null,
  jump,
});

/** All messages of both lists once, oldest first. A message of `second` replaces the one with its id in `first`. */
const mergeMessages = (first: ChatMessage[], second: ChatMessage[]) =>
  [...new Map([...first, ...second].map((message) => [message.id, message])).values()].sort((a, b) => a.id - b.id);

/**
 * Puts a changed message in the place of its old copy. A deleted or later edited one stays: the answer to an edit can
 * come after the event of the next one.
 */
export function replaceMessage(list: ChatMessage[], message: ChatMessage) {
  const isOlder = (one: ChatMessage) =>
    one.id === message.id &&
    (!one.deleted_at || message.deleted_at) &&
    (one.edited_at ?? '') <= (message.edited_at ?? '');
  return list.some(isOlder) ? list.map((one) => (isOlder(one) ? message : one)) : list;
}

export const withView = (state: ChatState, changes: Partial<ConversationView>): ChatState => ({
  ...state,
  view: { ...state.view, ...changes },
});

/** Takes a conversation off the screen that the person may not see. */
export const withoutView = (state: ChatState, error: ConversationView['error']): ChatState => ({
  ...state,
  view: { ...emptyConversationView(state.view.conversationId), loading: false, error },
});

export const withEntry = (state: ChatState, id: number, changes: Partial<ChatConversation>): ChatState => ({
  ...state,
  conversations: state.conversations?.map((one) => (one.id === id ? { ...one, ...changes } : one)),
});

export const withoutEntry = (state: ChatState, id?: number): ChatState => ({
  ...state,
  conversations: state.conversations?.filter((one) => one.id !== id),
});

export const withConversation = (state: ChatState, conversation: ChatConversation) =>
  state.view.conversationId === conversation.id ? withView(state, { conversation }) : state;

/** Ends the pending sends that these messages show to be stored, whichever way the messages came. */
export function withoutSent(state: ChatState, messages: Pick<ChatMessage, 'client_id'>[]): ChatState {
  const pending = state.pending.filter(({ clientId }) => !messages.some(({ client_id }) => client_id === clientId));
  return pending.length === state.pending.length ? state : { ...state, pending };
}

export const withFailed = (state: ChatState, clientId: string, failed: boolean): ChatState => ({
  ...state,
  pending: state.pending.map((send) => (send.clientId === clientId ? { ...send, failed } : send)),
});

/** Takes a new message, from a send's answer or from an event. A copy that is loaded already is as new or newer. */
export function withNewMessage(before: ChatState, message: ChatMessage): ChatState {
  const state = withoutSent(before, [message]);
  const { view, thread } = state;
  if (message.parent_id) {
    if (thread.parentId !== message.parent_id) return state;
    return { ...state, thread: { ...thread, replies: mergeMessages([message], thread.replies) } };
  }
  const isBeforeLoaded = view.hasOlder && message.id < (view.messages[0]?.id ?? 0);
  if (view.conversationId !== message.conversation_id || view.hasNewer || isBeforeLoaded) return state;
  return withView(state, { messages: mergeMessages([message], view.messages) });
}

function withCopy(state: ChatState, message: ChatMessage): ChatState {
  const { view, thread } = state;
  const [parent = null] = replaceMessage(thread.parent ? [thread.parent] : [], message);
  return {
    ...withView(state, { messages: replaceMessage(view.messages, message) }),
    thread: { ...thread, parent, replies: replaceMessage(thread.replies, message) },
  };
}

export const withChangedMessage = (state: ChatState, message: ChatMessage): ChatState => ({
  ...withCopy(state, message),
  changes: [...state.changes, message],
});

/** Takes what a load has brought, and again the changes since the load began with `known` changes. */
export const withLoaded = (state: ChatState, known: ChatMessage[], take: (state: ChatState) => ChatState) =>
  state.changes.slice(known.length).reduce(withCopy, take(state));

/** `messages` follow each other without a hole. `isFull` says that the oldest page among them was a whole page. */
type LoadedPages = { conversation: ChatConversation; messages: ChatMessage[]; isFull: boolean };

/** Takes the newest pages. If they don't reach back to what is loaded, they replace it. */
export function withLatest(state: ChatState, { conversation, messages, isFull }: LoadedPages): ChatState {
  const { view } = state;
  const oldestId = messages[0]?.id ?? 0;
  const startsAnew = !view.loadedOnce || (isFull && oldestId > view.pagedUpTo);
  const kept = startsAnew ? view.messages.filter(({ id }) => id >= oldestId) : view.messages;
  return withView(withoutSent(state, messages), {
    conversation,
    messages: mergeMessages(kept, messages),
    loading: false,
    error: null,
    loadedOnce: true,
    hasOlder: isFull && (startsAnew || view.hasOlder),
    readAtOpen: view.loadedOnce ? view.readAtOpen : (conversation.last_read_message_id ?? null),
    pagedUpTo: messages.at(-1)?.id ?? 0,
  });
}

/** Takes the page around the jump target, and the newest page too if no message can be missing between them. */
export function withAround(
  state: ChatState,
  conversation: ChatConversation,
  around: ChatMessage[],
  newest: ChatMessage[],
): ChatState {
  const { view } = state;
  const lastId = around.at(-1)?.id;
  const hasNewer = lastId !== undefined && newest.length === MESSAGE_PAGE && (newest[0]?.id ?? 0) > lastId;
  const page = hasNewer ? around : mergeMessages(around, newest);
  const kept = hasNewer ? view.messages.filter(({ id }) => id <= lastId) : view.messages;
  return withView(withoutSent(state, page), {
    conversation,
    messages: mergeMessages(kept, page),
    loading: false,
    error: null,
    loadedOnce: true,
    hasOlder: page.length > 0,
    jumped: true,
    hasNewer,
    pagedUpTo: page.at(-1)?.id ?? 0,
    readAtOpen: view.loadedOnce ? view.readAtOpen : (conversation.last_read_message_id ?? null),
  });
}

/** Takes the page before `beforeId`, unless the list has been replaced since it was asked for. */
export function withOlder(state: ChatState, beforeId: number, page: ChatMessage[]): ChatState {
  const { messages } = state.view;
  if (messages[0]?.id !== beforeId) return state;
  return withView(withoutSent(state, page), {
    messages: mergeMessages(page, messages),
    hasOlder: page.length === MESSAGE_PAGE,
  });
}

export const withThread = (state: ChatState, { parent, replies }: ChatThread): ChatState => ({
  ...withoutSent(state, replies),
  thread: { ...state.thread, parent, replies: mergeMessages(state.thread.replies, replies), loading: false, error: '' },
});

/** The message up to which the open conversation is to be marked read, if any. The mark never moves back. */
export function readUpTo({ view, markedUnreadId }: ChatState): number | null {
  const lastId = view.messages.at(-1)?.id;
  if (!lastId || !view.loadedOnce || markedUnreadId === view.conversationId) return null;
  return view.jumped && lastId <= (view.conversation?.last_read_message_id ?? 0) ? null : lastId;
}
