import type { ChatAttachment, ChatConversation, ChatMessage } from '../../src/chat/chat-types.ts';
import type { Person } from '../data/people.ts';

/** What one member has chosen for a conversation. */
type Seat = { lastRead: number | null; muted: boolean; pinned_at: string | null; hidden: boolean };
export type Message = Omit<ChatMessage, 'reply_count' | 'last_reply_at'> & { savedBy: Set<Person> };

export type Conversation = Pick<
  ChatConversation,
  'id' | 'kind' | 'name' | 'topic' | 'is_private' | 'subject_type' | 'subject_id' | 'archived_at' | 'slack_linked'
> & {
  seats: Map<Person, Seat>;
  /** All messages and replies, oldest first. */
  messages: Message[];
};

/** `content` is the upload, which holds bytes once the storage has them. */
export type Attachment = ChatAttachment & { conversation: Conversation; content: { bytes?: Uint8Array } };

export type Chat = { conversations: Conversation[]; attachments: Attachment[]; nextId: () => number };

export function newChat(organizationId: number): Chat {
  // Each organization has its own id range, so that an id from another organization finds nothing.
  let lastId = organizationId * 100_000;
  return { conversations: [], attachments: [], nextId: () => ++lastId };
}

export const mainMessages = ({ messages }: Conversation) => messages.filter(({ parent_id }) => !parent_id);
export const repliesTo = ({ messages }: Conversation, id: number) =>
  messages.filter(({ parent_id }) => parent_id === id);

/** Adds people to a conversation. What was said before they came does not count as unread. */
export function seat(conversation: Conversation, people: Person[]) {
  const lastRead = mainMessages(conversation).at(-1)?.id ?? null;
  for (const person of people) {
    if (!conversation.seats.has(person))
      conversation.seats.set(person, { lastRead, muted: false, pinned_at: null, hidden: false });
  }
}

export function addConversation(
  chat: Chat,
  given: Pick<Conversation, 'kind'> & Partial<Conversation>,
  people: Person[],
) {
  const conversation: Conversation = {
    id: chat.nextId(),
    is_private: given.kind !== 'channel',
    slack_linked: false,
    seats: new Map(),
    messages: [],
    ...given,
  };
  seat(conversation, people);
  chat.conversations.push(conversation);
  return conversation;
}

/** Stores a message. Without an author it is the product's own. */
export function addMessage(
  chat: Chat,
  conversation: Conversation,
  author: Person | null,
  given: Pick<Message, 'body'> & Partial<Message>,
) {
  const message: Message = {
    id: chat.nextId(),
    conversation_id: conversation.id,
    created_at: new Date().toISOString(),
    author_user_id: author?.id ?? null,
    author_name: author?.name ?? 'Plovrin',
    pinned: false,
    mention_all: false,
    savedBy: new Set(),
    ...given,
  };
  conversation.messages.push(message);
  for (const one of conversation.seats.values()) one.hidden = false;
  return message;
}
