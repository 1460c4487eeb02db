/*
 * Decides which conversations a caller may reach, and turns stored conversations and messages into
 * the answers that the client gets. A request finds its conversation through the organization's
 * chat, then the caller's seat in it, which is both the proof of membership and the place of
 * personal settings such as `lastRead`. Changes are announced to the seats that exist at that
 * moment, so seats have to be removed after the announcement and not before.
 */
import type { MessageAnswer } from '../../src/chat/chat-answers.ts';
import { recordPathOf } from '../../src/chat/chat-rules.ts';
import type { ChatConversation } from '../../src/chat/chat-types.ts';
import { kept } from '../data/kept.ts';
import type { Organization, Person } from '../data/people.ts';
import { businessOf } from '../demo-data/make-business.ts';
import { addChannels } from '../demo-data/steps/add-channels.ts';
import { teamOf } from '../demo-data/team.ts';
import { invalid, refuse } from '../routing/answers.ts';
import type { Call } from '../routing/records.ts';
import { type Conversation, type Message, mainMessages, newChat, repliesTo } from './store.ts';

const ACTIVE_MS = 2 * 60_000;

/**
 * The chat is changed in place by its users, who count on finding those changes at the next call
 * for the same organization. Only an established organization starts with channels.
 */
export const chatOf = kept((organization: Organization) => {
  const chat = newChat(organization.id);
  if (organization.established) addChannels(chat, businessOf(organization), teamOf(organization));
  return chat;
});

export const isOutsider = (c: Call, person = c.var.person) => c.var.organization.members.get(person) === 'Vendor';
export const isModerator = ({ var: { organization, person } }: Call) =>
  organization.members.get(person) === 'Administrator';

export const ownConversations = (c: Call) =>
  chatOf(c.var.organization).conversations.filter(({ seats }) => seats.has(c.var.person));

/**
 * Does not look at seats, so a caller who needs membership goes through `findConversation`. A path
 * without a numeric id gives NaN, which equals no id and ends in the 404.
 */
export const findAnyConversation = (c: Call, id = Number(c.req.param('id'))) =>
  chatOf(c.var.organization).conversations.find((one) => one.id === id) ??
  refuse(404, 'This conversation does not exist any more.');

export const seatOf = (c: Call, { seats }: Conversation) =>
  seats.get(c.var.person) ?? refuse(403, 'You are not a member of this conversation.');

/** Finds a conversation of the caller, by default the one in the path. */
export function findConversation(c: Call, id?: number) {
  const conversation = findAnyConversation(c, id);
  seatOf(c, conversation);
  return conversation;
}

export function demandOpen({ archived_at }: Conversation) {
  if (archived_at) refuse(409, 'This channel is archived.');
}

export const peopleOf = (c: Call, ids: unknown[] = []) =>
  ids.map(
    (id) =>
      [...c.var.organization.members.keys()].find((one) => one.id === id) ??
      invalid('user_ids', 'This person is not a member'),
  );

/**
 * `savedBy` is taken out because it holds the people who saved the message, which is not part of
 * the answer.
 */
export function showMessage(conversation: Conversation, { savedBy: _, ...message }: Message): MessageAnswer {
  // Deleted replies count neither for the number nor for the time of the last one. The messages
  // are stored oldest first, so the last that remains is the newest.
  const replies = repliesTo(conversation, message.id).filter(({ deleted_at }) => !deleted_at);
  const author_name = message.author_user_id ? message.author_name : null;
  return structuredClone({
    ...message,
    author_name,
    reply_count: replies.length,
    last_reply_at: replies.at(-1)?.created_at,
  });
}

/**
 * Someone who was never seen counts as inactive: parsing '' gives NaN, and a comparison with NaN
 * is false.
 */
const showMember = (c: Call, person: Person) => ({
  user_id: person.id,
  display_name: person.name,
  email: person.email,
  external: isOutsider(c, person),
  active: Date.now() - Date.parse(person.seenAt ?? '') < ACTIVE_MS,
  company: isOutsider(c, person) ? 'Moreau Photography' : null,
});

export function showConversation(c: Call, conversation: Conversation): ChatConversation {
  // The seats and messages stay behind, since they hold every member's settings and the whole
  // history.
  const { seats, messages: _, ...told } = conversation;
  // Refuses a caller without a seat, so this answer can only be made for a member.
  const { lastRead, muted, pinned_at } = seatOf(c, conversation);
  const { person, organization } = c.var;
  const main = mainMessages(conversation);
  // Ids rise with time, so a higher id than `lastRead` means a later message. With `lastRead` at
  // 100005, a main message 100007 by someone else is unread, while the caller's own 100008 is not.
  // Null counts as 0, which makes all main messages of others unread. Replies are not counted.
  const unread = main.filter(
    ({ id, author_user_id, deleted_at }) => id > (lastRead ?? 0) && author_user_id !== person.id && !deleted_at,
  );
  const members = [...seats.keys()].map((one) => showMember(c, one));
  return {
    ...told,
    members,
    member_count: members.length,
    has_external: members.some(({ external }) => external),
    muted,
    pinned: pinned_at !== null,
    pinned_at,
    last_read_message_id: lastRead,
    last_message_at: main.at(-1)?.created_at,
    unread_count: unread.length,
    mention_count: unread.filter(({ mention_all, mention_ids }) => mention_all || mention_ids?.includes(person.id))
      .length,
    record_path:
      told.subject_type && told.subject_id ? recordPathOf(told.subject_type, told.subject_id, organization.id) : null,
  };
}

/** Sends an event over the realtime connection, by default to all members of the conversation. */
export function announce(
  c: Call,
  conversation: Conversation,
  type: string,
  more: object = {},
  to = [...conversation.seats.keys()],
) {
  const { organization, realtime } = c.var;
  const event = { type, organization_id: organization.id, conversation_id: conversation.id, ...more };
  for (const person of to) {
    // A direct message keeps the seat of a person who has left the organization, and such a person
    // gets no events.
    if (organization.members.has(person)) realtime.publish(person.id, 'chat', event);
  }
}

/** Takes a member who is being removed out of all conversations but direct messages. Their open page learns of it. */
export function endSeats(c: Call, member: Person) {
  for (const conversation of chatOf(c.var.organization).conversations) {
    if (conversation.kind === 'dm' || !conversation.seats.has(member)) continue;
    // This goes out while the member still has a seat, or their own page would not hear of it.
    // They must also still be in `organization.members`, which `announce` checks.
    announce(c, conversation, 'conversation.updated');
    conversation.seats.delete(member);
  }
}

/** Tells the members that a conversation has changed, and answers the caller with it. */
export function answerChanged(c: Call, conversation: Conversation, type = 'conversation.updated') {
  announce(c, conversation, type);
  return c.json(showConversation(c, conversation));
}
