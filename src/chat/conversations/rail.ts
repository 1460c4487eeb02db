/*
 * Derives what a list of conversations shows from the conversation records alone: filtered
 * sections, a badge for each row, and the people who appear in them. The functions keep no state
 * and leave their input unchanged.
 */
import { matchesQuery } from '../../kit/matches-query';
import { pluralize } from '../../lib/formats/plural';
import { conversationTitle } from '../chat-rules';
import type { ChatConversation, ChatPerson } from '../chat-types';

/**
 * Compares the times as text; a missing one counts as the empty string and goes last. Equal values
 * give 0, which lets the next criterion decide.
 */
const newerFirst = (a?: string | null, b?: string | null) =>
  Number((b ?? '') > (a ?? '')) - Number((b ?? '') < (a ?? ''));

/** The order of pinned conversations. */
const compareConversations = (a: ChatConversation, b: ChatConversation) =>
  newerFirst(a.pinned_at, b.pinned_at) || newerFirst(a.last_message_at, b.last_message_at) || b.id - a.id;

/**
 * Only the pinned section is sorted; the other two keep the incoming order. Any kind except `dm`
 * lands in `channels`, record chats included.
 */
export function railSections(conversations: ChatConversation[], filterText: string, selfId: number) {
  const shown = conversations.filter((one) => matchesQuery(filterText, conversationTitle(one, selfId)));
  return {
    pinned: shown.filter(({ pinned }) => pinned).sort(compareConversations),
    channels: shown.filter(({ pinned, kind }) => !pinned && kind !== 'dm'),
    direct: shown.filter(({ pinned, kind }) => !pinned && kind === 'dm'),
  };
}

const upTo99 = (count: number) => (count > 99 ? '99+' : String(count));

export function rowBadge({ mention_count, unread_count, muted }: ChatConversation) {
  if (mention_count) {
    return {
      text: `@${upTo99(mention_count)}`,
      label: pluralize(mention_count, 'mention'),
    };
  }
  return unread_count > 0 && !muted ? { text: upTo99(unread_count), label: `${unread_count} unread` } : null;
}

/** The members of all these conversations, each once, by name: the people to whom an outsider may write. */
export function peopleIn(conversations: ChatConversation[]): ChatPerson[] {
  // The first entry found for a user wins; later ones are skipped.
  const people = new Map<number, ChatPerson>();
  for (const { user_id: id, display_name: name, email, external } of conversations.flatMap(({ members }) => members)) {
    if (!people.has(id)) people.set(id, { id, name, email, external });
  }
  return [...people.values()].sort((a, b) => a.name.localeCompare(b.name));
}
