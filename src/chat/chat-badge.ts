import { pluralize } from '../lib/formats/plural';

/** The person's unread counts in chat. */
export type ChatBadge = {
  unread: number;
  mentions: number;
  /** Whether chat is offered. Somebody without the chat permission may still be in conversations. */
  available: boolean;
  /** Whether the server has answered yet. */
  loaded: boolean;
  /** Set while every read so far has failed, so that it is not known whether chat is offered. */
  hasFailed?: true;
};

export const EMPTY_CHAT_BADGE: ChatBadge = { unread: 0, mentions: 0, available: false, loaded: false };

const upToNine = (count: number) => (count > 9 ? '9+' : String(count));

/** The badge text for a count; empty for zero. */
export const countBadge = (count: number) => (count > 0 ? upToNine(count) : '');

export const chatBadgeText = ({ unread, mentions }: ChatBadge) =>
  mentions > 0 ? `@${upToNine(mentions)}` : countBadge(unread);

export const chatBadgeLabel = ({ unread, mentions }: ChatBadge) =>
  [unread > 0 && `${unread} unread`, mentions > 0 && pluralize(mentions, 'mention')].filter(Boolean).join(', ');
