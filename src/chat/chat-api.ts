import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';

export type ChatMember = {
  user_id: number;
  display_name: string;
  email: string;
  /** Present now. */
  active: boolean;
  /** From outside the organization. */
  external: boolean;
  company?: string | null;
};

export type ChatConversation = {
  id: number;
  /** "dm" is a direct or group message, "record" the chat of a record. */
  kind: 'channel' | 'dm' | 'record';
  name?: string | null;
  topic?: string | null;
  is_private: boolean;
  subject_type?: string | null;
  subject_id?: number | null;
  members: ChatMember[];
  member_count: number;
  has_external: boolean;
  archived_at?: string | null;
  muted: boolean;
  pinned: boolean;
  pinned_at?: string | null;
  last_message_at?: string | null;
  unread_count: number;
  mention_count?: number | null;
  last_read_message_id?: number | null;
  slack_linked: boolean;
  /** Where the record of a record's chat opens. */
  record_path?: string | null;
};

export const listConversations = (getToken: TokenGetter) => apiGet<ChatConversation[]>('/chat/conversations', getToken);

export const totalUnread = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { muted, unread_count }) => (muted ? total : total + unread_count), 0);
/** Muted conversations count too: being named there is still news. */
export const totalMentions = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { mention_count }) => total + (mention_count ?? 0), 0);

/** A thread's first message and what was answered to it. */
export const listReplies = (messageId: number, getToken: TokenGetter) =>
  apiGet<{ parent: { id: number; conversation_id: number } }>(`/chat/messages/${messageId}/replies`, getToken);

/** The person is there. */
export const heartbeat = (getToken: TokenGetter) => apiPost('/chat/presence', {}, getToken);
