// The few chat requests that every page of the workspace needs. All others load with the chat: see chat-api.ts.
import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { type ConversationAnswer, conversationOf, type MessageAnswer, messageOf, messagesOf } from './chat-answers';
import type { ChatConversation, ChatThread } from './chat-types';

export const listConversations = async (getToken: TokenGetter) =>
  (await apiGet<ConversationAnswer[]>('/chat/conversations', getToken)).map(conversationOf);

export const totalUnread = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { muted, unread_count }) => (muted ? total : total + unread_count), 0);
/** Counts mentions in all conversations, including muted ones. */
export const totalMentions = (conversations: ChatConversation[]) =>
  conversations.reduce((total, { mention_count }) => total + (mention_count ?? 0), 0);

/** Loads a thread: its first message and the replies. */
export async function listReplies(messageId: number, getToken: TokenGetter): Promise<ChatThread> {
  type Answer = { parent: MessageAnswer; replies?: MessageAnswer[] | null };
  const { parent, replies } = await apiGet<Answer>(`/chat/messages/${messageId}/replies`, getToken);
  return { parent: messageOf(parent), replies: messagesOf(replies ?? []) };
}

/** Tells the server that the person is online. */
export const heartbeat = (getToken: TokenGetter) => apiPost('/chat/presence', {}, getToken);
