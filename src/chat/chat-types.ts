import type { TokenGetter } from '../lib/requests/api';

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

export type ChatReaction = { emoji: string; user_ids: number[] };
export type ChatAttachment = { id: number; filename: string; content_type: string; size: number };

export type ChatMessage = {
  /** Ids grow with time. */
  id: number;
  conversation_id: number;
  /** For a reply, the id of the thread's first message. */
  parent_id?: number | null;
  /** The id under which the sender's window knew the message before it was stored. */
  client_id?: string | null;
  author_user_id?: number | null;
  author_name: string;
  /** Chat markup; empty for a deleted message. */
  body: string;
  created_at: string;
  edited_at?: string | null;
  deleted_at?: string | null;
  pinned: boolean;
  pinned_by?: string | null;
  reactions?: ChatReaction[] | null;
  reply_count?: number | null;
  last_reply_at?: string | null;
  mention_ids?: number[] | null;
  mention_all: boolean;
  attachments?: ChatAttachment[] | null;
  system_kind?: 'record_card' | 'activity' | null;
  /** In a company's channel, each bill, invoice and document has a thread of its own. */
  thread_record_type?: string | null;
  thread_record_id?: number | null;
};

export type ChatThread = { parent: ChatMessage; replies: ChatMessage[] };

type InConversation = {
  conversation_id: number;
  conversation_kind?: ChatConversation['kind'] | null;
  conversation_name?: string | null;
  parent_id?: number | null;
  author_name: string;
};

export type SavedChatMessage = InConversation & {
  id: number;
  body: string;
  conversation_kind: ChatConversation['kind'];
};

export type ChatSearchQuery = {
  q: string;
  fromUser?: number | null;
  conversation?: number | null;
  /** `after` and `before` are dates as YYYY-MM-DD. */
  after?: string | null;
  before?: string | null;
  hasFile?: boolean;
};

export type ChatSearchResults = {
  /** In a `snippet`, each match stands between U+E000 and U+E001. */
  messages: (InConversation & { id: number; created_at: string; snippet: string })[];
  files: (InConversation & { id: number; filename: string; size: number; message_id: number })[];
};

export type ChannelDraft = { name: string; topic: string; is_private: boolean; member_ids: number[] };

/** `conversation` is present only when the viewer is in the record's chat. */
export type RecordChatLookup = {
  conversation?: ChatConversation | null;
  exists: boolean;
  conversation_id?: number | null;
};

/** Who a record's chat would gain or lose if it followed the record's sharing. */
export type RecordChatSyncPreview = {
  conversation_id?: number | null;
  to_add: { id: number; name: string }[];
  to_remove: { id: number; name: string }[];
};
export type RecordChatSyncAnswer = { add: number[]; remove: number[]; keep: number[] };

/** Somebody who may be added to a conversation. */
export type ChatPerson = { id: number; name: string; email: string; external?: boolean };

/** A message that the server has not confirmed yet. */
export type PendingSend = {
  clientId: string;
  conversationId: number;
  parentId: number | null;
  body: string;
  mentionIds: number[];
  attachments: ChatAttachment[];
  failed: boolean;
};

/** What the rows of a message list know and can ask for. It stays the same object while messages arrive. */
export type MessageActions = {
  selfId: number;
  getToken: TokenGetter;
  canModerate: boolean;
  organizationId: number | null;
  /** Whether the conversation is archived. */
  readOnly: boolean;
  /** The path of the record that the thread, or else the conversation, is about. */
  recordPath: string | null;
  nameOf: (userId: number) => string;
  /** The label of a person from outside the organization. */
  externalOf: (userId: number) => string | null;
  isSaved: (messageId: number) => boolean;
  onError: (text: string) => void;
  onReact: (message: ChatMessage, emoji: string) => void;
  /** Resolves to whether the new text was saved. */
  onEdit: (message: ChatMessage, body: string) => Promise<boolean>;
  onDelete: (message: ChatMessage) => void;
  onForward: (message: ChatMessage) => void;
  onCopyLink: (message: ChatMessage) => void;
  onCopyText: (message: ChatMessage) => void;
  onTogglePin: (message: ChatMessage) => void;
  onToggleSave: (message: ChatMessage) => void;
  /** `onOpenThread` and `onMarkUnread` are absent inside a thread. */
  onOpenThread?: (message: ChatMessage) => void;
  onMarkUnread?: (message: ChatMessage) => void;
};
