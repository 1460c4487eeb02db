import { expect, it } from 'vitest';
import { totalMentions, totalUnread } from './badge-api';
import { conversationTitle, dayLabel, forwardBody, MAX_MESSAGE, recordPathOf, snippetParts } from './chat-rules';
import type { ChatConversation, ChatMessage } from './chat-types';
import { rowBadge } from './conversations/rail';

it('leaves muted conversations out of the unread messages, but not out of the mentions', () => {
  const conversations = [
    { muted: false, unread_count: 2, mention_count: 1 },
    { muted: false, unread_count: 3 },
    { muted: true, unread_count: 40, mention_count: 5 },
  ] as ChatConversation[];
  expect([totalUnread(conversations), totalMentions(conversations)]).toEqual([5, 6]);
  expect(conversations.map((one) => rowBadge(one)?.text)).toEqual(['@1', '3', '@5']);
});

const ana = { user_id: 1, display_name: 'Ana' };
const finn = { user_id: 2, display_name: 'Finn' };
it.each([
  [{ kind: 'dm', members: [ana] }, 'Just you'],
  [{ kind: 'channel', members: [] }, 'Channel'],
  [{ kind: 'record', members: [ana, finn] }, 'Finn'],
  [{ kind: 'record', name: 'Acme', members: [ana, finn] }, 'Acme'],
])('titles %j "%s"', (conversation, title) => {
  expect(conversationTitle(conversation as ChatConversation, 1)).toBe(title);
});

it.each([
  ['2025-03-04T23:59', 'Yesterday'],
  ['2025-03-05T00:00', 'Today'],
  ['2025-03-03T12:00', 'Monday, March 3'],
  ['2024-03-05T12:00', 'Tuesday, March 5, 2024'],
])('labels %s "%s" just after midnight', (time, label) => {
  expect(dayLabel(time, new Date('2025-03-05T00:01'))).toBe(label);
});

it('names the organization in the path of a record only when there is one', () => {
  expect(recordPathOf('work', 7, 0)).toBe('/app/work?work=live-7');
  expect(recordPathOf('bill', 7, 3)).toBe('/app/money?section=bills&bill=live-7&org=3');
});

it.each([
  ['plain', 'plain'],
  ['a\uE000b', 'a[b]'],
  ['\uE000a\uE001\uE000\uE001b\uE001c', '[a]bc'],
])('finds the matches in %j', (snippet, shown) => {
  expect(
    snippetParts(snippet)
      .map(({ text, match }) => (match ? `[${text}]` : text))
      .join(''),
  ).toBe(shown);
});

it('quotes a forwarded message without fences and empty lines, within the length of one message', () => {
  const forward = (body: string, note = '', attachments: object[] = []) =>
    forwardBody({ author_name: 'A', body, attachments } as ChatMessage, 'T', 'L', note);
  expect(forward('', '', [{}, {}])).toBe('Forwarded from A in T (2 files in the original) · L');
  expect(forward('a \n\n```js\nb\n```', ' see ')).toBe('see\n> a\n> b\nForwarded from A in T · L');
  const long = forward('x'.repeat(MAX_MESSAGE));
  expect(long.length).toBeLessThanOrEqual(MAX_MESSAGE);
  expect(long).toContain('x…\nForwarded');
});
