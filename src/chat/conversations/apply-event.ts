/*
 * Works out what a live event does to the chat state. applyEvent gives back the next state and
 * names the parts to load again; it makes no request, so the caller has to store the one and start
 * the other. Typing marks carry the time at which they end, and go either when sweepTyping is run
 * or when the typist's message arrives.
 */
import { messageOf } from '../chat-answers';
import type { ChatEvent } from '../chat-events';
import type { ChatMessage } from '../chat-types';
import { mentionsYou } from '../mentions';
import { type ChatState, type TypingMap, withChangedMessage, withNewMessage, withoutEntry } from './chat-state';

/**
 * Counted from the latest typing event, as each one sets the mark anew. An event at 10000 gives an
 * end of 16000, and a sweep at exactly 16000 removes it.
 */
const TYPING_MS = 6000;

/**
 * The conversation itself takes 0 as its parent: conversation 12 gives "12:0", and thread 40 in it
 * gives "12:40". Writers and readers of the map must both build the key here, or they miss each
 * other.
 */
export const typingKey = (conversationId?: number | null, parentId?: number | null) =>
  `${conversationId}:${parentId ?? 0}`;

/** Removes the typing marks that have run out. Gives the same map if there are none. */
export function sweepTyping(typing: TypingMap, now: number): TypingMap {
  if (Object.values(typing).every((marks) => Object.values(marks).every(({ until }) => until > now))) return typing;
  const running = (marks: TypingMap[string]) =>
    Object.fromEntries(Object.entries(marks).filter(([, { until }]) => until > now));
  // A key whose marks have all run out stays, with an empty object, which reads as nobody typing.
  return Object.fromEntries(Object.entries(typing).map(([key, marks]) => [key, running(marks)]));
}

function withoutTypist(typing: TypingMap, { conversation_id, parent_id, author_user_id }: ChatMessage): TypingMap {
  const key = typingKey(conversation_id, parent_id);
  const { [author_user_id ?? 0]: mark, ...others } = typing[key] ?? {};
  return mark ? { ...typing, [key]: others } : typing;
}

/** The state after an event, and what has to be loaded again because of it. */
type Outcome = { state: ChatState; reload?: ('list' | 'conversation' | 'thread')[] };

function applyNewMessage(before: ChatState, message: ChatMessage, selfId: number): Outcome {
  const state = { ...withNewMessage(before, message), typing: withoutTypist(before.typing, message) };
  // A reply leaves the rail alone: neither the entry's time nor its unread count moves.
  if (message.parent_id) return { state };
  const { conversations = [], view, markedUnreadId } = state;
  // An unknown conversation has no entry to change, so the list is loaded. An entry without a time
  // gives NaN, for which the comparison is false, so its message is counted below.
  const entry = conversations.find(({ id }) => id === message.conversation_id);
  // A list that was loaded after the message was stored has counted it already.
  if (!entry || Date.parse(entry.last_message_at ?? '') >= Date.parse(message.created_at))
    return { state, reload: ['list'] };
  // Being open is not enough. A jumped view that lacks newer messages does not show this one, and
  // "Mark unread" must not be undone by the next message.
  const isBeingRead = view.conversationId === entry.id && !view.hasNewer && markedUnreadId !== entry.id;
  const isUnread = message.author_user_id !== selfId && !isBeingRead;
  // Three unread become four, or stay three for one's own message or one that is being read.
  const moved = { ...entry, last_message_at: message.created_at, unread_count: entry.unread_count + Number(isUnread) };
  return {
    state: { ...state, conversations: [moved, ...conversations.filter((one) => one !== entry)] },
    // Only the server counts mentions.
    reload: isUnread && mentionsYou(message, selfId) ? ['list'] : [],
  };
}

export function applyEvent(state: ChatState, event: ChatEvent, selfId: number, now: number): Outcome {
  const { conversation_id } = event;
  const message = event.message && messageOf(event.message);
  switch (event.type) {
    case 'typing': {
      // Without a sender there is no key to put the mark under.
      if (event.from_user_id === undefined) return { state };
      const key = typingKey(conversation_id, event.parent_id);
      const marks = {
        ...state.typing[key],
        [event.from_user_id]: { name: event.name ?? 'Someone', until: now + TYPING_MS },
      };
      return { state: { ...state, typing: { ...state.typing, [key]: marks } } };
    }
    case 'message.created':
      return message ? applyNewMessage(state, message, selfId) : { state };
    case 'message.updated':
      if (!message) return { state };
      // A deleted message may have counted as unread.
      return { state: withChangedMessage(state, message), reload: message.deleted_at ? ['list'] : [] };
    // Its pending sends go too, as there is no longer a conversation to store them in.
    case 'conversation.deleted': {
      const pending = state.pending.filter((send) => send.conversationId !== conversation_id);
      return { state: withoutEntry({ ...state, pending }, conversation_id) };
    }
    case 'counted':
      return { state };
    case 'resync':
      return { state, reload: ['list', 'conversation', 'thread'] };
    // The view is loaded again only if this conversation is the open one; the list in either case.
    case 'conversation.archived':
    case 'conversation.updated':
      return { state, reload: conversation_id === state.view.conversationId ? ['list', 'conversation'] : ['list'] };
    default:
      return { state, reload: ['list'] };
  }
}
