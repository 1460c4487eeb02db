import { Hono } from 'hono';
import type { ChatConversation } from '../../src/chat/chat-types.ts';
import { kept } from '../data/kept.ts';
import type { Organization, Person } from '../data/people.ts';
import { demand } from '../data/rights.ts';
import { type Env, invalid } from '../routing/answers.ts';
import { readChanges } from '../routing/changes.ts';

type Message = { id: number; author: Person; mention_ids: number[]; created_at: string };

/** The messages of an organization's only channel. Other people's messages always count as unread. */
const channelOf = kept((_: Organization): Message[] => []);

export const chat = new Hono<Env>()
  .get('/chat/conversations', (c) => {
    demand(c, 'use_chat', 'chat');
    const { organization, person } = c.var;
    const messages = channelOf(organization);
    const unread = messages.filter(({ author }) => author !== person);
    const members = [...organization.members.keys()].map(({ id, name, email }) => ({
      ...{ user_id: id, display_name: name, email, active: false, external: false },
    }));
    const general: ChatConversation = {
      id: organization.id,
      kind: 'channel',
      name: 'general',
      is_private: false,
      members,
      member_count: members.length,
      has_external: false,
      muted: false,
      pinned: false,
      last_message_at: messages.at(-1)?.created_at,
      unread_count: unread.length,
      mention_count: unread.filter(({ mention_ids }) => mention_ids.includes(person.id)).length,
      slack_linked: false,
    };
    return c.json([general]);
  })
  .post('/chat/conversations/:id{\\d+}/messages', async (c) => {
    demand(c, 'use_chat', 'chat');
    const { organization, person, realtime } = c.var;
    const { body, mention_ids = [] } = await readChanges<{ body: string; mention_ids: number[] }>(c, {
      body: 'string',
      mention_ids: 'list',
    });
    if (!body?.trim()) return invalid('body', 'Value error, a message needs a text');
    const messages = channelOf(organization);
    const id = organization.id * 1000 + messages.length;
    const created_at = new Date().toISOString();
    messages.push({ id, author: person, mention_ids, created_at });
    const message = { id, conversation_id: organization.id, author_user_id: person.id, author_name: person.name };
    const news = { type: 'message.created', organization_id: organization.id, conversation_id: organization.id };
    const sent = { ...message, body, mention_ids, created_at, pinned: false, mention_all: false };
    for (const { id } of organization.members.keys()) realtime.publish(id, 'chat', { ...news, message: sent });
    return c.json(sent, 201);
  })
  .post('/chat/presence', (c) => {
    demand(c, 'use_chat', 'chat');
    return c.body(null, 204);
  });
