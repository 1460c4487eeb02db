import { expect, it } from 'vitest';
import { type ConversationAnswer, conversationOf, type MessageAnswer, messageOf } from './chat-answers';

it('completes a conversation and a message of which the server tells little', () => {
  const conversation = { id: 1, kind: 'channel', member_count: null, members: [{ user_id: 7, display_name: null }] };
  expect(conversationOf(conversation as ConversationAnswer)).toMatchObject({
    member_count: 1,
    members: [{ display_name: 'Someone', email: '' }],
  });
  const message = { id: 2, author_user_id: null, author_name: null, body: null, reactions: [{ emoji: '👍' }] };
  expect(messageOf(message as MessageAnswer)).toMatchObject({
    author_name: 'Plovrin',
    body: '',
    reactions: [{ user_ids: [] }],
  });
});
