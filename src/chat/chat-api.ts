import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';

export type ChatMember = {
  user_id: number;
  display_name: string;
  email: string;
  /** Whether the person is online. */
  active: boolean;
  /** Whether the person is from outside the organization. */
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
  /** For a record's chat, the path that opens the record. */
  record_path?: string | null;
};

export const listConversations = (getToken: TokenGetter) => apiGet<ChatConversation[]>('/chat/conversations', getToken);

export const totalUnread = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { muted, unread_count }) => (muted ? total : total + unread_count), 0);
/** Counts mentions in all conversations, including muted ones. */
export const totalMentions = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { mention_count }) => total + (mention_count ?? 0), 0);

/** Loads a thread: its first message and the replies. */
export const listReplies = (messageId: number, getToken: TokenGetter) =>
  apiGet<{ parent: { id: number; conversation_id: number } }>(`/chat/messages/${messageId}/replies`, getToken);

/** Tells the server that the person is online. */
export const heartbeat = (getToken: TokenGetter) => apiPost('/chat/presence', {}, getToken);
