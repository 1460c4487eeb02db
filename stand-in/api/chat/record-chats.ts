import { Hono } from 'hono';
import type { RecordChatSyncAnswer } from '../../../src/chat/chat-types.ts';
import { announce, answerChanged, chatOf, isOutsider, peopleOf, showConversation } from '../../chat/access.ts';
import { addConversation, seat } from '../../chat/store.ts';
import type { Owned } from '../../data/business.ts';
import type { Person } from '../../data/people.ts';
import { demand } from '../../data/rights.ts';
import { businessOf } from '../../demo-data/make-business.ts';
import { type Env, refuse } from '../../routing/answers.ts';
import { readChanges } from '../../routing/changes.ts';
import { type Call, isOpenTo } from '../../routing/records.ts';

const PATH = '/chat/records/:type/:id{\\d+}';

export function recordOf(c: Call, type?: string | null, id?: number | null) {
  const { companies, works, bills } = businessOf(c.var.organization);
  const lists: Record<string, (Owned & { name?: string; number?: string | null })[]> = {
    company: companies,
    work: works,
    bill: bills,
  };
  return lists[type ?? '']?.find((one) => one.id === id);
}

/** The record in the path, and its chat if it has one. */
function findSubject(c: Call) {
  demand(c, 'use_chat', 'chat');
  const type = c.req.param('type');
  const record = recordOf(c, type, Number(c.req.param('id')));
  if (!record || !isOpenTo(record, c.var.person))
    return refuse(404, 'This record does not exist any more, or is not shared with you.');
  const conversation = chatOf(c.var.organization).conversations.find(
    ({ subject_type, subject_id }) => subject_type === type && subject_id === record.id,
  );
  return { type, record, conversation };
}

/** The record in the path with its chat, which it must have. */
function findChat(c: Call) {
  const { record, conversation = refuse(404, 'This record has no chat.') } = findSubject(c);
  return { record, conversation };
}

/** The members with whom a record is shared. Its only owner may have left the organization. */
const sharersOf = (c: Call, { owners, guests }: Owned) =>
  [...owners, ...guests].filter((person) => c.var.organization.members.has(person));

const named = (people: Person[]) => people.map(({ id, name }) => ({ id, name }));

export const recordChats = new Hono<Env>()
  .get(PATH, (c) => {
    const { conversation } = findChat(c);
    const shown = conversation.seats.has(c.var.person) ? showConversation(c, conversation) : null;
    return c.json({ conversation: shown, exists: true, conversation_id: conversation.id });
  })
  .post(PATH, async (c) => {
    const { member_ids } = await readChanges<{ member_ids: number[] }>(c, { member_ids: 'list' });
    const { type, record, conversation: existing } = findSubject(c);
    const people = [c.var.person, ...sharersOf(c, record), ...peopleOf(c, member_ids)];
    const conversation =
      existing ??
      addConversation(
        chatOf(c.var.organization),
        { kind: 'record', name: record.name ?? record.number, subject_type: type, subject_id: record.id },
        [],
      );
    seat(
      conversation,
      people.filter((person) => isOpenTo(record, person)),
    );
    return answerChanged(c, conversation);
  })
  .get(`${PATH}/sync`, (c) => {
    const { record, conversation } = findChat(c);
    const newcomers = sharersOf(c, record).filter((one) => !conversation.seats.has(one) && !isOutsider(c, one));
    const shutOut = [...conversation.seats.keys()].filter((person) => !isOpenTo(record, person));
    return c.json({ conversation_id: conversation.id, to_add: named(newcomers), to_remove: named(shutOut) });
  })
  .post(`${PATH}/sync`, async (c) => {
    const { conversation } = findChat(c);
    const {
      add,
      remove,
      keep = [],
    } = await readChanges<RecordChatSyncAnswer>(c, { add: 'list', remove: 'list', keep: 'list' });
    const removed = peopleOf(c, remove);
    seat(conversation, peopleOf(c, add));
    for (const person of removed) conversation.seats.delete(person);
    const split = keep.length > 0;
    if (split) Object.assign(conversation, { kind: 'channel', is_private: true, subject_type: null, subject_id: null });
    announce(c, conversation, 'conversation.updated', {}, [...conversation.seats.keys(), ...removed]);
    return c.json({ split });
  });
