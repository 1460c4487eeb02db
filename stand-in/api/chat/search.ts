import { Hono } from 'hono';
import { conversationTitle } from '../../../src/chat/chat-rules.ts';
import type { ChatSearchResults } from '../../../src/chat/chat-types.ts';
import { ownConversations, showConversation } from '../../chat/access.ts';
import type { Message } from '../../chat/store.ts';
import type { Env } from '../../routing/answers.ts';
import type { Call } from '../../routing/records.ts';

const MOST_RESULTS = 50;

/** The caller's messages that pass a test, newest first, each with the place where it stands. */
const findMessages = (c: Call, passes: (message: Message) => boolean) =>
  ownConversations(c)
    .flatMap((conversation) => {
      const conversation_name = conversationTitle(showConversation(c, conversation), c.var.person.id);
      return conversation.messages
        .filter((message) => !message.deleted_at && passes(message))
        .map((message) => {
          const { id, conversation_id, parent_id, author_name } = message;
          return {
            message,
            row: {
              id,
              conversation_id,
              parent_id,
              author_name,
              conversation_name,
              conversation_kind: conversation.kind,
            },
          };
        });
    })
    .sort((a, b) => b.row.id - a.row.id);

function snippetOf(body: string, wanted: string) {
  const text = body.replace(/[*`~]/g, '').replace(/\s+/g, ' ');
  const start = text.toLowerCase().indexOf(wanted);
  if (!wanted || start < 0) return text.slice(0, 160);
  const end = start + wanted.length;
  const before = `${start > 60 ? '…' : ''}${text.slice(Math.max(0, start - 60), start)}`;
  return `${before}\uE000${text.slice(start, end)}\uE001${text.slice(end, end + 100)}`;
}

export const search = new Hono<Env>()
  .get('/chat/saved', (c) =>
    c.json(
      findMessages(c, ({ savedBy }) => savedBy.has(c.var.person)).map(({ row, message }) => ({
        ...row,
        body: message.body,
      })),
    ),
  )
  .get('/chat/search', (c) => {
    const { q = '', from_user, conversation, after, before, has_file } = c.req.query();
    const wanted = q.toLowerCase();
    const found = findMessages(
      c,
      ({ author_user_id, conversation_id, created_at, attachments }) =>
        (!from_user || author_user_id === Number(from_user)) &&
        (!conversation || conversation_id === Number(conversation)) &&
        (!after || created_at.slice(0, 10) >= after) &&
        (!before || created_at.slice(0, 10) <= before) &&
        (!has_file || Boolean(attachments?.length)),
    );
    const results: ChatSearchResults = {
      messages: found
        .filter(({ message }) => message.body.toLowerCase().includes(wanted))
        .slice(0, MOST_RESULTS)
        .map(({ row, message }) => ({
          ...row,
          created_at: message.created_at,
          snippet: snippetOf(message.body, wanted),
        })),
      files: found.flatMap(({ row, message }) =>
        (message.attachments ?? [])
          .filter(({ filename }) => filename.toLowerCase().includes(wanted))
          .map((file) => ({ ...row, ...file, message_id: row.id })),
      ),
    };
    return c.json(results);
  });
