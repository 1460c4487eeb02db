import { contentTypeOf, putBytes, type UploadAddress } from '../files/file-api';
import { apiDelete, apiGet, apiPatch, apiPost, type TokenGetter } from '../lib/requests/api';
import { ApiError } from '../lib/requests/api-error';
import { writeOnce } from '../lib/requests/write-once';
import { apiChange, apiRemove } from '../lib/requests/writes';
import { type Sparse, withDefaults } from '../lib/sparse';
import { listReplies } from './badge-api';
import { type AttachmentAnswer, attachmentOf, type MessageAnswer, messageOf, messagesOf } from './chat-answers';
import { conversationPath } from './chat-api';
import { MESSAGE_PAGE } from './chat-rules';
import type { ChatAttachment, ChatMessage, ChatSearchQuery, ChatSearchResults, SavedChatMessage } from './chat-types';

const MAX_FILE_BYTES = 25 * 1024 * 1024;

/** Reads a page of messages, oldest first. The server may send them in any order. */
async function readPage(id: number, query: string, getToken: TokenGetter) {
  const answers = await apiGet<MessageAnswer[]>(`${conversationPath(id)}/messages${query}`, getToken);
  return messagesOf(answers).sort((a, b) => a.id - b.id);
}

/** The newest page of a conversation, or the page just older than `beforeId`. */
export const listMessages = (id: number, getToken: TokenGetter, beforeId?: number) =>
  readPage(id, beforeId ? `?before=${beforeId}` : '', getToken);
export const listMessagesAround = (id: number, messageId: number, getToken: TokenGetter) =>
  readPage(id, `?around=${messageId}`, getToken);
export const listPins = (id: number, getToken: TokenGetter) =>
  apiGet<MessageAnswer[]>(`${conversationPath(id)}/pins`, getToken).then(messagesOf);

const NO_TEXTS = { author_name: '', body: '' };
export async function listSaved(getToken: TokenGetter): Promise<SavedChatMessage[]> {
  const saved = await apiGet<Sparse<SavedChatMessage, keyof typeof NO_TEXTS>[]>('/chat/saved', getToken);
  return saved.map((message) => withDefaults(message, NO_TEXTS));
}

/** How far the device's clock may be ahead of the server's. */
const CLOCK_SLACK_MS = 10 * 60_000;

/** Loads pages back to a time: during a long break, more than a page of messages may have been written. */
async function listSince(id: number, time: number, getToken: TokenGetter, beforeId?: number): Promise<ChatMessage[]> {
  const page = await listMessages(id, getToken, beforeId);
  const [oldest] = page;
  if (!oldest || page.length < MESSAGE_PAGE || Date.parse(oldest.created_at) < time) return page;
  return [...(await listSince(id, time, getToken, oldest.id)), ...page];
}

type NewMessage = {
  conversationId: number;
  clientId: string;
  body: string;
  parentId?: number | null;
  mentionIds?: number[];
  attachments?: ChatAttachment[];
};

/** Sends a message. After a lost answer it is looked for by its client id, so that a retry never posts it twice. */
export function sendMessage(
  { conversationId, clientId, body, parentId = null, mentionIds = [], attachments = [] }: NewMessage,
  getToken: TokenGetter,
): Promise<ChatMessage> {
  const path = `${conversationPath(conversationId)}/messages`;
  const sent = {
    body,
    client_id: clientId,
    parent_id: parentId,
    mention_ids: mentionIds,
    attachment_ids: attachments.map(({ id }) => id),
  };
  const sentAt = Date.now();
  async function check() {
    const messages = parentId
      ? (await listReplies(parentId, getToken)).replies
      : await listSince(conversationId, sentAt - CLOCK_SLACK_MS, getToken);
    const answer = messages.find(({ client_id }) => client_id === clientId);
    return answer ? { answer } : ('missing' as const);
  }
  const send = () => apiPost<MessageAnswer>(path, sent, getToken).then(messageOf);
  return writeOnce({ place: `${path} ${clientId}`, body: sent, adds: true, prepare: () => check, send }, getToken);
}

// The API has no read for a single message. These writes do no harm when repeated, and an event shows their result.
const pathOf = (id: number) => `/chat/messages/${id}`;
export const editMessage = (id: number, body: string, getToken: TokenGetter) =>
  apiPatch<MessageAnswer>(pathOf(id), { body }, getToken).then(messageOf);
export const deleteMessage = (id: number, getToken: TokenGetter) => apiDelete(pathOf(id), getToken);
export const addReaction = (id: number, emoji: string, getToken: TokenGetter) =>
  apiPost<MessageAnswer>(`${pathOf(id)}/reactions`, { emoji }, getToken).then(messageOf);
export const removeReaction = (id: number, emoji: string, getToken: TokenGetter) =>
  apiDelete<MessageAnswer>(`${pathOf(id)}/reactions?emoji=${encodeURIComponent(emoji)}`, getToken).then(messageOf);
export const pinMessage = (id: number, getToken: TokenGetter) =>
  apiPost<MessageAnswer>(`${pathOf(id)}/pin`, {}, getToken).then(messageOf);
export const unpinMessage = (id: number, getToken: TokenGetter) =>
  apiDelete<MessageAnswer>(`${pathOf(id)}/pin`, getToken).then(messageOf);

const isSaved = async (id: number, getToken: TokenGetter) => (await listSaved(getToken)).some((row) => row.id === id);
export async function saveMessage(id: number, getToken: TokenGetter) {
  await apiChange('POST', `${pathOf(id)}/save`, {}, getToken, { read: () => isSaved(id, getToken), isDone: Boolean });
}
export const unsaveMessage = (id: number, getToken: TokenGetter) =>
  apiRemove(`${pathOf(id)}/save`, getToken, () => isSaved(id, getToken));

type SearchAnswer = {
  messages?: Sparse<ChatSearchResults['messages'][number], 'author_name' | 'snippet'>[] | null;
  files?: Sparse<ChatSearchResults['files'][number], 'author_name'>[] | null;
};

export async function searchChat(
  { q, fromUser, conversation, after, before, hasFile }: ChatSearchQuery,
  getToken: TokenGetter,
): Promise<ChatSearchResults> {
  const asked = Object.entries({ q: q.trim(), from_user: fromUser, conversation, after, before, has_file: hasFile });
  const query = new URLSearchParams(asked.filter(([, value]) => value).map(([name, value]) => [name, String(value)]));
  const { messages, files } = await apiGet<SearchAnswer>(`/chat/search?${query}`, getToken);
  return {
    messages: (messages ?? []).map((message) => withDefaults(message, { author_name: '', snippet: '' })),
    files: (files ?? []).map((file) => withDefaults(file, { author_name: '' })),
  };
}

/** A short-lived address of an attachment: with `inline` for showing it in the page, otherwise for saving it. */
export const attachmentUrl = (id: number, getToken: TokenGetter, inline = false) =>
  apiGet<{ url: string }>(`/chat/attachments/${id}/url${inline ? '?inline=true' : ''}`, getToken);

export async function uploadAttachment(conversationId: number, file: File, getToken: TokenGetter) {
  if (file.size > MAX_FILE_BYTES) throw new ApiError(422, 'A file in chat is at most 25 MB');
  const about = { filename: file.name, content_type: contentTypeOf(file), size: file.size };
  const address = await apiPost<UploadAddress>(`${conversationPath(conversationId)}/attachments`, about, getToken);
  await putBytes(file, address);
  return attachmentOf(await apiPost<AttachmentAnswer>(`/chat/attachments/${address.file_id}/complete`, {}, getToken));
}
