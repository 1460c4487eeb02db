import { clockFormat } from '../lib/formats/dates.ts';
import { DAY_MS } from '../lib/formats/due.ts';
import { pluralize } from '../lib/formats/plural.ts';
import type { ChatConversation, ChatMessage } from './chat-types';

export const MAX_FILES = 10;
/** The most characters of markup in one message. */
export const MAX_MESSAGE = 8000;
/** The length of a page of history. A shorter page is the oldest. */
export const MESSAGE_PAGE = 50;
export const QUICK_REACTIONS = ['👍', '❤️', '😂', '🎉', '👀', '✅', '🙏', '😮'];
/** The records whose chats follow the record's sharing. */
export const RECORD_TYPES = ['work', 'bill', 'company', 'expense_report'];

export const otherMembers = ({ members }: ChatConversation, selfId: number) =>
  members.filter(({ user_id }) => user_id !== selfId);

export function conversationTitle(conversation: ChatConversation, selfId: number): string {
  const { kind, name } = conversation;
  if (kind === 'channel') return name ?? 'Channel';
  if (kind === 'record' && name) return name;
  const names = otherMembers(conversation, selfId).map(({ display_name }) => display_name);
  return names.join(', ') || 'Just you';
}

/** The title as it stands in a sentence: a channel's has "#" in front. */
export const markedTitle = (conversation: ChatConversation, selfId: number) =>
  `${conversation.kind === 'channel' ? '#' : ''}${conversationTitle(conversation, selfId)}`;

export const isCompanyChannel = ({ kind, subject_type }: ChatConversation) =>
  kind === 'record' && subject_type === 'company';

export const othersActive = (conversation: ChatConversation, selfId: number) =>
  otherMembers(conversation, selfId).some(({ active }) => active);

export const hasReacted = ({ reactions }: ChatMessage, emoji: string, userId: number) =>
  (reactions ?? []).some((reaction) => reaction.emoji === emoji && reaction.user_ids.includes(userId));

export const isImage = (contentType?: string | null) =>
  ['image/png', 'image/jpeg', 'image/gif', 'image/webp'].includes(contentType?.toLowerCase() ?? '');

const DAY_PARTS = { weekday: 'long', month: 'long', day: 'numeric' } as const;
const dayOfThisYear = clockFormat('en-US', DAY_PARTS);
const dayOfOtherYear = clockFormat('en-US', { ...DAY_PARTS, year: 'numeric' });
const midnightOf = (date: Date) => new Date(date).setHours(0, 0, 0, 0);

/** "Today", "Yesterday" or the date. A text that is no time gives an empty label. */
export function dayLabel(time: string, now: Date): string {
  const date = new Date(time);
  const days = Math.round((midnightOf(now) - midnightOf(date)) / DAY_MS);
  if (Number.isNaN(days)) return '';
  if (days === 0) return 'Today';
  if (days === 1) return 'Yesterday';
  return (date.getFullYear() === now.getFullYear() ? dayOfThisYear : dayOfOtherYear)(date);
}

export const repliesLabel = (count: number) => pluralize(count, 'reply', 'replies');

export function typingLabel(names: string[]): string {
  if (names.length === 0) return '';
  if (names.length > 2) return 'Several people are typing…';
  return `${names.join(' and ')} ${names.length === 1 ? 'is' : 'are'} typing…`;
}

/** The position of the first unread message of somebody else, or -1. */
export const newLineIndex = (messages: ChatMessage[], lastReadId: number | null | undefined, selfId: number) =>
  messages.findIndex(({ id, author_user_id }) => id > (lastReadId ?? 0) && author_user_id !== selfId);

export const messagePath = ({
  id,
  conversation_id,
  parent_id,
}: Pick<ChatMessage, 'id' | 'conversation_id' | 'parent_id'>) =>
  `/app/chat/c/${conversation_id}/${parent_id ? `t/${parent_id}` : `m/${id}`}`;

const RECORD_PATHS = new Map([
  ['bill', '/app/money?section=bills&bill=live-'],
  ['invoice', '/app/money?invoice=live-'],
  ['expense_report', '/app/money?section=payables&expense='],
  ['company', '/app/companies?company=live-'],
  ['file', '/app/documents?doc='],
]);

export function recordPathOf(type: string, id: number, organizationId?: number | null): string {
  const path = `${RECORD_PATHS.get(type) ?? '/app/work?work=live-'}${id}`;
  return organizationId && organizationId > 0 ? `${path}&org=${organizationId}` : path;
}

/** Splits a search snippet into matched and unmatched runs. */
export const snippetParts = (snippet: string) =>
  snippet
    .split(/\uE000([^\uE001]*)/)
    .map((text, at) => ({ text: text.replace(/[\uE000\uE001]/g, ''), match: at % 2 === 1 }))
    .filter(({ text }) => text);

/** The markup of a forwarded message: the note, the quote (cut to fit one message) and a line about its source. */
export function forwardBody(message: ChatMessage, sourceTitle: string, link: string, note: string): string {
  const files = message.attachments?.length ?? 0;
  const filesNote = files > 0 ? ` (${pluralize(files, 'file')} in the original)` : '';
  const footer = `Forwarded from ${message.author_name} in ${sourceTitle}${filesNote} · ${link}`;
  const noteLine = note.trim() && `${note.trim()}\n`;
  const room = MAX_MESSAGE - noteLine.length - footer.length - 4;
  const whole = message.body
    .split('\n')
    .filter((line) => line.trim() && !line.startsWith('```'))
    .map((line) => `> ${line.trimEnd()}`)
    .join('\n');
  // A cut through an emoji would leave half of it, which is no valid text.
  const cut = () => whole.slice(0, Math.max(0, room - 1)).replace(/[\uD800-\uDBFF]$/, '');
  const quote = whole && whole.length > room ? `${cut()}…` : whole;
  return `${noteLine}${quote && `${quote}\n`}${footer}`;
}

let clientIds = 0;
export const newClientId = () => `${Date.now().toString(36)}-${++clientIds}-${Math.random().toString(36).slice(2, 8)}`;
