/*
 * Turns messages into the flat list of rows and dividing lines that is drawn, and formats clock
 * times. One pass pushes the lines due before a message and then looks at the last item to decide
 * whether the message needs its name. It does not sort, so the messages must come oldest first.
 */
import { clockFormat } from '../../lib/formats/dates';
import { dayLabel, newLineIndex, repliesLabel } from '../chat-rules';
import type { ChatMessage } from '../chat-types';

/**
 * The limit is exclusive and runs from the message just before: 299 seconds later is grouped, 300
 * is not.
 */
const GROUP_SPAN_MS = 300_000;

export type ListItem =
  | { kind: 'day' | 'new' | 'replies'; key: string; label: string }
  | { kind: 'message'; key: string; message: ChatMessage; showName: boolean };

type ListFacts = { now: Date; selfId: number; readAtOpen?: number | null; markNew: boolean; thread: boolean };

/** The messages with the lines between them. A message right after one of the same author goes under that name. */
export function listItems(messages: ChatMessage[], { now, selfId, readAtOpen, markNew, thread }: ListFacts) {
  const firstNew = markNew ? newLineIndex(messages, readAtOpen, selfId) : -1;
  const items: ListItem[] = [];
  // An invalid date matches no real day, so the first message gets a day line.
  let timeBefore = new Date(Number.NaN);
  for (const [at, message] of messages.entries()) {
    const before = messages[at - 1];
    const time = new Date(message.created_at);
    if (time.toDateString() !== timeBefore.toDateString()) {
      items.push({ kind: 'day', key: `day-${message.id}`, label: dayLabel(message.created_at, now) });
    }
    if (at === firstNew) items.push({ kind: 'new', key: 'new', label: 'New messages' });
    if (thread && at === 1) items.push({ kind: 'replies', key: 'replies', label: repliesLabel(messages.length - 1) });
    // Any line pushed just above ends the group, as does a deleted message before this one.
    const isGrouped =
      items.at(-1)?.kind === 'message' &&
      !before?.deleted_at &&
      (before?.author_user_id ?? null) === (message.author_user_id ?? null) &&
      time.getTime() - timeBefore.getTime() < GROUP_SPAN_MS;
    items.push({ kind: 'message', key: String(message.id), message, showName: !isGrouped });
    timeBefore = time;
  }
  return items;
}

const clock = clockFormat('en-US', { hour: 'numeric', minute: '2-digit' });

/** "3:07 PM". An unreadable time gives an empty text. */
export const formatMessageTime = (time: string) => (Number.isNaN(Date.parse(time)) ? '' : clock(new Date(time)));
