import { Hono } from 'hono';
import type { ChannelDraft } from '../../../src/chat/chat-types.ts';
import {
  announce,
  answerChanged,
  chatOf,
  demandOpen,
  findAnyConversation,
  findConversation,
  isModerator,
  isOutsider,
  ownConversations,
  peopleOf,
  seatOf,
  showConversation,
} from '../../chat/access.ts';
import { addConversation, mainMessages, seat } from '../../chat/store.ts';
import { demand } from '../../data/rights.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import { type Call, isOpenTo } from '../../routing/records.ts';
import { recordOf } from './record-chats.ts';

const ONE = '/chat/conversations/:id{\\d+}';

function listed(c: Call, hidden: boolean) {
  const own = ownConversations(c);
  // Somebody from outside has a chat only once they are in a conversation.
  if (own.length === 0) demand(c, 'use_chat', 'chat');
  const rows = own.filter((one) => seatOf(c, one).hidden === hidden).map((one) => showConversation(c, one));
  return c.json(rows.sort((a, b) => (b.last_message_at ?? '').localeCompare(a.last_message_at ?? '') || b.id - a.id));
}

const readPeople = async (c: Call) =>
  peopleOf(c, (await readChanges<{ user_ids: number[] }>(c, { user_ids: 'list' })).user_ids);

function findModerated(c: Call) {
  if (!isModerator(c)) refuse(403, 'Your role does not allow you to moderate chat.');
  return findConversation(c);
}

export const conversations = new Hono<Env>()
  .get('/chat/conversations', (c) => listed(c, false))
  .get('/chat/conversations/hidden', (c) => listed(c, true))
  .get(ONE, (c) => c.json(showConversation(c, findConversation(c))))
  .post('/chat/channels', async (c) => {
    demand(c, 'use_chat', 'create channels');
    const draft = await readChanges<ChannelDraft>(c, {
      name: 'string',
      topic: 'string',
      is_private: 'boolean',
      member_ids: 'list',
    });
    const name = draft.name?.trim() ?? invalid('name', 'Field required');
    const chat = chatOf(c.var.organization);
    if (chat.conversations.some((one) => one.kind === 'channel' && one.name?.toLowerCase() === name.toLowerCase())) {
      refuse(409, 'A channel with this name exists already.');
    }
    const channel = addConversation(
      chat,
      { kind: 'channel', name, topic: draft.topic?.trim() || null, is_private: draft.is_private ?? false },
      [c.var.person, ...peopleOf(c, draft.member_ids)],
    );
    return answerChanged(c, channel);
  })
  .post('/chat/dms', async (c) => {
    const people = [...new Set([c.var.person, ...(await readPeople(c))])];
    const own = ownConversations(c);
    if (!people.every((person) => own.some(({ seats }) => seats.has(person))))
      demand(c, 'use_chat', 'write to this person');
    const conversation =
      own.find(
        ({ kind, seats }) => kind === 'dm' && seats.size === people.length && people.every((one) => seats.has(one)),
      ) ?? addConversation(chatOf(c.var.organization), { kind: 'dm' }, people);
    seatOf(c, conversation).hidden = false;
    return answerChanged(c, conversation);
  })
  .post(`${ONE}/join`, (c) => {
    const conversation = findAnyConversation(c);
    const record = recordOf(c, conversation.subject_type, conversation.subject_id);
    const isOpen = record ? isOpenTo(record, c.var.person) : !conversation.is_private;
    if (!isOpen || isOutsider(c)) refuse(403, 'This conversation is private. Ask a member to add you.');
    seat(conversation, [c.var.person]);
    return answerChanged(c, conversation);
  })
  .post(`${ONE}/leave`, (c) => {
    const conversation = findConversation(c);
    conversation.seats.delete(c.var.person);
    announce(c, conversation, 'conversation.updated');
    announce(c, conversation, 'conversation.left', {}, [c.var.person]);
    return c.body(null, 204);
  })
  .post(`${ONE}/members`, async (c) => {
    demand(c, 'use_chat', 'add people');
    const conversation = findConversation(c);
    demandOpen(conversation);
    seat(conversation, await readPeople(c));
    return answerChanged(c, conversation);
  })
  .post(`${ONE}/archive`, (c) => {
    const conversation = findModerated(c);
    conversation.archived_at ??= new Date().toISOString();
    return answerChanged(c, conversation, 'conversation.archived');
  })
  .delete(ONE, (c) => {
    const conversation = findModerated(c);
    const { conversations } = chatOf(c.var.organization);
    conversations.splice(conversations.indexOf(conversation), 1);
    announce(c, conversation, 'conversation.deleted', { name: conversation.name });
    return c.body(null, 204);
  })
  .patch(ONE, async (c) => {
    const conversation = findConversation(c);
    const own = seatOf(c, conversation);
    const { muted = own.muted, pinned } = await read(c, {}, { muted: 'boolean', pinned: 'boolean' });
    own.muted = muted;
    if (pinned !== undefined) own.pinned_at = pinned ? new Date().toISOString() : null;
    announce(c, conversation, 'conversation.settings', {}, [c.var.person]);
    return c.json(showConversation(c, conversation));
  })
  .post(`${ONE}/:step{hide|unhide}`, (c) => {
    const conversation = findConversation(c);
    seatOf(c, conversation).hidden = c.req.param('step') === 'hide';
    announce(c, conversation, 'conversation.settings', {}, [c.var.person]);
    return c.body(null, 204);
  })
  .post(`${ONE}/:step{read|unread}`, async (c) => {
    const conversation = findConversation(c);
    const { message_id } = await read(c, { message_id: 'number' });
    const before = mainMessages(conversation).findLast(({ id }) => id < message_id);
    const lastRead = c.req.param('step') === 'read' ? message_id : (before?.id ?? null);
    seatOf(c, conversation).lastRead = lastRead;
    announce(c, conversation, 'conversation.read', {}, [c.var.person]);
    return c.json({ last_read_message_id: lastRead });
  })
  .post(`${ONE}/typing`, async (c) => {
    const conversation = findConversation(c);
    const { person } = c.var;
    const { parent_id = null } = await read(c, {}, { parent_id: 'number' });
    const others = [...conversation.seats.keys()].filter((one) => one !== person);
    announce(c, conversation, 'typing', { parent_id, from_user_id: person.id, name: person.name }, others);
    return c.body(null, 204);
  })
  // Every request counts as presence, so nothing is left to do here.
  .post('/chat/presence', (c) => c.body(null, 204));
