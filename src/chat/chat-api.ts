// Requests about conversations. Those about messages are in message-api.ts.
import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { ApiError } from '../lib/requests/api-error';
import { apiChange, apiCreate, apiRemove, ifThere } from '../lib/requests/writes';
import { type Sparse, withDefaults } from '../lib/sparse';
import { listConversations } from './badge-api';
import { type ConversationAnswer, conversationOf } from './chat-answers';
import type {
  ChannelDraft,
  ChatConversation,
  RecordChatLookup,
  RecordChatSyncAnswer,
  RecordChatSyncPreview,
} from './chat-types';

export const conversationPath = (id: number) => `/chat/conversations/${id}`;

export const listHidden = async (getToken: TokenGetter) =>
  (await apiGet<ConversationAnswer[]>('/chat/conversations/hidden', getToken)).map(conversationOf);
/** Fails with 403 for a channel that the viewer may join. */
export const getConversation = async (id: number, getToken: TokenGetter) =>
  conversationOf(await apiGet<ConversationAnswer>(conversationPath(id), getToken));

/** The server may change a name's case and punctuation. */
const lettersOf = (name?: string | null) => name?.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

export const createChannel = (draft: ChannelDraft, getToken: TokenGetter) =>
  apiCreate('/chat/channels', draft, getToken, {
    read: () => listConversations(getToken),
    isLike: ({ kind, name }) => kind === 'channel' && lettersOf(name) === lettersOf(draft.name),
    shows: { topic: draft.topic, is_private: draft.is_private },
  }).then(conversationOf);

const hasMembers = ({ members }: ChatConversation, userIds: number[]) =>
  userIds.every((id) => members.some(({ user_id }) => user_id === id));

function existing(conversation?: ChatConversation | null) {
  if (!conversation) throw new ApiError(404, 'This conversation does not exist yet.');
  return conversation;
}

/** Gives the conversation of these people, which the server creates when there is none. */
export const openDm = (userIds: number[], getToken: TokenGetter) =>
  apiChange('POST', '/chat/dms', { user_ids: userIds }, getToken, {
    read: async () =>
      existing(
        (await listConversations(getToken)).find(
          (row) => row.kind === 'dm' && row.member_count <= userIds.length + 1 && hasMembers(row, userIds),
        ),
      ),
    isDone: () => true,
  }).then(conversationOf);

type Step = {
  name: string;
  body: object;
  isDone: (now: ChatConversation) => boolean;
};

/** Posts a step whose result the conversation itself shows. */
const takeStep = (id: number, { name, body, isDone }: Step, getToken: TokenGetter) =>
  apiChange('POST', `${conversationPath(id)}/${name}`, body, getToken, {
    read: () => getConversation(id, getToken),
    isDone,
  }).then(conversationOf);

export const joinChannel = (id: number, getToken: TokenGetter) =>
  takeStep(id, { name: 'join', body: {}, isDone: () => true }, getToken);

export function addChannelMembers(id: number, userIds: number[], getToken: TokenGetter) {
  const isDone = (now: ChatConversation) => hasMembers(now, userIds);
  return takeStep(id, { name: 'members', body: { user_ids: userIds }, isDone }, getToken);
}

export function archiveChannel(id: number, getToken: TokenGetter) {
  const isDone = ({ archived_at }: ChatConversation) => Boolean(archived_at);
  return takeStep(id, { name: 'archive', body: {}, isDone }, getToken);
}

const isListed = async (id: number, getToken: TokenGetter) =>
  (await listConversations(getToken)).some((row) => row.id === id);

/** Posts a step that puts the conversation on the viewer's list, or takes it off. */
async function changeList(id: number, step: string, isWanted: boolean, getToken: TokenGetter) {
  await apiChange('POST', `${conversationPath(id)}/${step}`, {}, getToken, {
    read: () => isListed(id, getToken),
    isDone: (isThere) => isThere === isWanted,
  });
}

export const leaveChannel = (id: number, getToken: TokenGetter) => changeList(id, 'leave', false, getToken);
export const hideConversation = (id: number, getToken: TokenGetter) => changeList(id, 'hide', false, getToken);
export const unhideConversation = (id: number, getToken: TokenGetter) => changeList(id, 'unhide', true, getToken);
export const deleteChannel = (id: number, getToken: TokenGetter) => apiRemove(conversationPath(id), getToken);

const setOwn = (id: number, body: object, getToken: TokenGetter) =>
  apiChange('PATCH', conversationPath(id), body, getToken, { read: () => getConversation(id, getToken) }).then(
    conversationOf,
  );
export const setMuted = (id: number, muted: boolean, getToken: TokenGetter) => setOwn(id, { muted }, getToken);
export const setPinned = (id: number, pinned: boolean, getToken: TokenGetter) => setOwn(id, { pinned }, getToken);

export const markRead = (id: number, messageId: number, getToken: TokenGetter) =>
  apiPost(`${conversationPath(id)}/read`, { message_id: messageId }, getToken);

export function markUnread(
  id: number,
  messageId: number,
  getToken: TokenGetter,
): Promise<Pick<ChatConversation, 'last_read_message_id'>> {
  const isDone = (now: ChatConversation) => (now.last_read_message_id ?? 0) < messageId;
  return takeStep(id, { name: 'unread', body: { message_id: messageId }, isDone }, getToken);
}

export const sendTyping = (id: number, parentId: number | null, getToken: TokenGetter) =>
  apiPost(`${conversationPath(id)}/typing`, { parent_id: parentId }, getToken);

const recordPath = (type: string, id: number) => `/chat/records/${type}/${id}`;

export async function getRecordChat(type: string, id: number, getToken: TokenGetter): Promise<RecordChatLookup> {
  type Answer = Omit<RecordChatLookup, 'conversation'> & { conversation?: ConversationAnswer | null };
  const answer = await ifThere(apiGet<Answer>(recordPath(type, id), getToken));
  if (!answer) return { exists: false };
  return { ...answer, conversation: answer.conversation && conversationOf(answer.conversation) };
}

/** A record has one chat, whoever has started it. */
export const startRecordChat = (type: string, id: number, memberIds: number[], getToken: TokenGetter) =>
  apiChange('POST', recordPath(type, id), { member_ids: memberIds }, getToken, {
    read: async () => existing((await getRecordChat(type, id, getToken)).conversation),
    isDone: () => true,
  }).then(conversationOf);

export async function previewRecordSync(type: string, id: number, getToken: TokenGetter) {
  type Answer = Sparse<RecordChatSyncPreview, 'to_add' | 'to_remove'>;
  const answer = await ifThere(apiGet<Answer>(`${recordPath(type, id)}/sync`, getToken));
  return withDefaults(answer ?? {}, { to_add: [], to_remove: [] });
}

/** `split` says that keeping somebody has turned the chat into a private conversation of its own. */
export const syncRecordChat = (type: string, id: number, answer: RecordChatSyncAnswer, getToken: TokenGetter) =>
  apiPost<{ split: boolean }>(`${recordPath(type, id)}/sync`, answer, getToken);
