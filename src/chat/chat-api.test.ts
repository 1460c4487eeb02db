import { expect, it } from 'vitest';
import { type ChatConversation, totalMentions, totalUnread } from './chat-api';

it('leaves muted conversations out of the unread messages, but not out of the mentions', () => {
  const conversations = [
    { muted: false, unread_count: 2, mention_count: 1 },
    { muted: false, unread_count: 3 },
    { muted: true, unread_count: 40, mention_count: 5 },
  ] as ChatConversation[];
  expect([totalUnread(conversations), totalMentions(conversations)]).toEqual([5, 6]);
});
