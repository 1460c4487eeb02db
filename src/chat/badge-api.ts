// The few chat requests that every page of the workspace needs. All others load with the chat: see chat-api.ts.
import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import type { ChatConversation, ChatThread } from './chat-types';

export const listConversations = (getToken: TokenGetter) => apiGet<ChatConversation[]>('/chat/conversations', getToken);

export const totalUnread = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { muted, unread_count }) => (muted ? total : total + unread_count), 0);
/** Counts mentions in all conversations, including muted ones. */
export const totalMentions = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { mention_count }) => total + (mention_count ?? 0), 0);

/** Loads a thread: its first message and the replies. */
export const listReplies = (messageId: number, getToken: TokenGetter) =>
  apiGet<ChatThread>(`/chat/messages/${messageId}/replies`, getToken);

/** Tells the server that the person is online. */
export const heartbeat = (getToken: TokenGetter) => apiPost('/chat/presence', {}, getToken);
