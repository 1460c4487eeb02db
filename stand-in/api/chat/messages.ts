import { Hono } from 'hono';
import { MAX_FILES, MAX_MESSAGE, MESSAGE_PAGE } from '../../../src/chat/chat-rules.ts';
import {
  announce,
  chatOf,
  demandOpen,
  findConversation,
  isModerator,
  isOutsider,
  ownConversations,
  showMessage,
} from '../../chat/access.ts';
import { addMessage, type Conversation, type Message, mainMessages, repliesTo } from '../../chat/store.ts';
import { notify } from '../../data/business.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, invalid, read, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import type { Call } from '../../routing/records.ts';
import { findAttachment, showAttachment } from './attachments.ts';

const IN = '/chat/conversations/:id{\\d+}';
const ONE = '/chat/messages/:id{\\d+}';

type Sent = {
  body: string;
  client_id: string;
  parent_id: number | null;
  mention_ids: number[];
  attachment_ids: number[];
};

function findMessage(c: Call) {
  for (const conversation of ownConversations(c)) {
    const message = conversation.messages.find(({ id }) => id === Number(c.req.param('id')));
    if (message) return { conversation, message };
  }
  return refuse(404, 'This message does not exist any more.');
}

function checkedBody(body: string, hasFiles: boolean) {
  if (!body.trim() && !hasFiles) invalid('body', 'Value error, a message needs a text');
  if (body.length > MAX_MESSAGE) invalid('body', `String should have at most ${MAX_MESSAGE} characters`);
  return body;
}

/** Tells the members about a new or changed message, and about the thread whose count it may change. */
function announceMessage(c: Call, conversation: Conversation, type: string, message: Message) {
  const shown = showMessage(conversation, message);
  announce(c, conversation, type, { message: shown });
  const parent = conversation.messages.find(({ id }) => id === message.parent_id);
  if (parent) announce(c, conversation, 'message.updated', { message: showMessage(conversation, parent) });
  return shown;
}

function update(c: Call, changes: (message: Message) => Partial<Message>) {
  const { conversation, message } = findMessage(c);
  demandOpen(conversation);
  Object.assign(message, changes(message));
  return c.json(announceMessage(c, conversation, 'message.updated', message));
}

const react = (c: Call, emoji: string, isOn: boolean) =>
  update(c, ({ reactions }) => {
    const users = new Map(reactions?.map((one) => [one.emoji, one.user_ids]));
    const others = users.get(emoji)?.filter((id) => id !== c.var.person.id) ?? [];
    users.set(emoji, isOn ? [...others, c.var.person.id] : others);
    return {
      reactions: [...users].filter(([, ids]) => ids.length > 0).map(([emoji, user_ids]) => ({ emoji, user_ids })),
    };
  });

function pageOf(all: Message[], { before, around }: Record<string, string | undefined>) {
  if (!around) return all.filter(({ id }) => !before || id < Number(before)).slice(-MESSAGE_PAGE);
  const start = Math.max(0, all.findLastIndex(({ id }) => id <= Number(around)) - MESSAGE_PAGE / 2);
  return all.slice(start, start + MESSAGE_PAGE);
}

function notifyMentioned(c: Call, conversation: Conversation, { body, parent_id, mention_ids }: Message) {
  const { person, organization } = c.var;
  const named = [...conversation.seats.keys()].filter(({ id }) => id !== person.id && mention_ids?.includes(id));
  notify(businessOf(organization), named, {
    subject_type: parent_id ? 'chat_thread' : 'chat_conversation',
    subject_id: parent_id ?? conversation.id,
    kind: 'mentioned',
    title: `${person.name} mentioned you`,
    body,
  });
}

export const messages = new Hono<Env>()
  .get(`${IN}/messages`, (c) => {
    const conversation = findConversation(c);
    const newestFirst = pageOf(mainMessages(conversation), c.req.query()).reverse();
    return c.json(newestFirst.map((one) => showMessage(conversation, one)));
  })
  .get(`${IN}/pins`, (c) => {
    const conversation = findConversation(c);
    return c.json(conversation.messages.filter(({ pinned }) => pinned).map((one) => showMessage(conversation, one)));
  })
  .post(`${IN}/messages`, async (c) => {
    const conversation = findConversation(c);
    demandOpen(conversation);
    const {
      body,
      attachment_ids = [],
      ...sent
    } = await readChanges<Sent>(c, {
      body: 'string',
      client_id: 'string',
      parent_id: 'id',
      mention_ids: 'list',
      attachment_ids: 'list',
    });
    if (attachment_ids.length > MAX_FILES) invalid('attachment_ids', `List should have at most ${MAX_FILES} items`);
    if (sent.parent_id && !mainMessages(conversation).some(({ id }) => id === sent.parent_id)) {
      refuse(404, 'This thread does not exist any more.');
    }
    const message = addMessage(chatOf(c.var.organization), conversation, c.var.person, {
      ...sent,
      body: checkedBody(body ?? '', attachment_ids.length > 0),
      attachments: attachment_ids.map((id) => showAttachment(findAttachment(c, id))),
      mention_all: conversation.kind === 'channel' && !isOutsider(c) && /(^|\s)@(channel|here)\b/.test(body ?? ''),
    });
    notifyMentioned(c, conversation, message);
    return c.json(announceMessage(c, conversation, 'message.created', message), 201);
  })
  .get(`${ONE}/replies`, (c) => {
    const { conversation, message } = findMessage(c);
    const replies = repliesTo(conversation, message.id).map((one) => showMessage(conversation, one));
    return c.json({ parent: showMessage(conversation, message), replies });
  })
  .patch(ONE, async (c) => {
    const { body } = await read(c, { body: 'string' });
    return update(c, ({ author_user_id, attachments }) => {
      if (author_user_id !== c.var.person.id) refuse(403, 'Only its author can change a message.');
      return { body: checkedBody(body, Boolean(attachments?.length)), edited_at: new Date().toISOString() };
    });
  })
  .delete(ONE, (c) =>
    update(c, ({ author_user_id }) => {
      if (author_user_id !== c.var.person.id && !isModerator(c)) refuse(403, 'Only its author can delete a message.');
      return {
        body: '',
        reactions: [],
        attachments: [],
        pinned: false,
        savedBy: new Set<never>(),
        deleted_at: new Date().toISOString(),
      };
    }),
  )
  .post(`${ONE}/reactions`, async (c) => react(c, (await read(c, { emoji: 'string' })).emoji, true))
  .delete(`${ONE}/reactions`, (c) => react(c, c.req.query('emoji') ?? '', false))
  .post(`${ONE}/pin`, (c) => update(c, () => ({ pinned: true, pinned_by: c.var.person.name })))
  .delete(`${ONE}/pin`, (c) => update(c, () => ({ pinned: false, pinned_by: null })))
  .post(`${ONE}/save`, (c) => {
    findMessage(c).message.savedBy.add(c.var.person);
    return c.body(null, 204);
  })
  .delete(`${ONE}/save`, (c) => {
    findMessage(c).message.savedBy.delete(c.var.person);
    return c.body(null, 204);
  });
