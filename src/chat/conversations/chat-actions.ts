// What a person can do with a message or a conversation. Every failure is shown as a notice.
import { copyText } from '../../lib/device/copy-text';
import { publicOrigin } from '../../lib/untrusted/token-link';
import { hideConversation, joinChannel, markUnread, setMuted, setPinned } from '../chat-api';
import { hasReacted, messagePath } from '../chat-rules';
import type { ChatConversation, ChatMessage, MessageActions } from '../chat-types';
import {
  addReaction,
  deleteMessage,
  editMessage,
  pinMessage,
  removeReaction,
  saveMessage,
  unpinMessage,
  unsaveMessage,
} from '../message-api';
import { withChangedMessage, withConversation, withEntry, withoutEntry, withView } from './chat-state';
import type { Chat } from './chat-store';

/** Hands the answer of a request to `take`, or shows its failure. Resolves to whether the request succeeded. */
async function attempt<Answer>(chat: Chat, request: Promise<Answer>, take: (answer: Answer) => void) {
  // `take` runs inside the try as well, so an error thrown there is also shown and gives false.
  try {
    take(await request);
    return true;
  } catch (failure) {
    chat.showFailure(failure);
    return false;
  }
}

/**
 * Besides replacing the loaded copies, withChangedMessage appends the answer to `changes`. From
 * there a load under way and the list of pins pick it up.
 */
const changeMessage = (chat: Chat, request: Promise<ChatMessage>) =>
  attempt(chat, request, (message) => chat.store.setState((state) => withChangedMessage(state, message)));

/**
 * The copy that is passed in decides between pinning and unpinning, so it has to be the current
 * one. Nothing changes in the store until the answer comes.
 */
export function togglePin(chat: Chat, { id, pinned }: ChatMessage) {
  const { getToken } = chat.host();
  return changeMessage(chat, pinned ? unpinMessage(id, getToken) : pinMessage(id, getToken));
}

/**
 * The deleted copy is built here from the message at hand, not from the server's answer. Once
 * `deleted_at` is in place, replaceMessage lets no undeleted copy take its place again.
 */
export function removeMessage(chat: Chat, message: ChatMessage) {
  const deleted = () => ({ ...message, body: '', deleted_at: new Date().toISOString(), reactions: [] });
  return changeMessage(chat, deleteMessage(message.id, chat.host().getToken).then(deleted));
}

/**
 * Shows the new mark before the server answers, and takes it back if the request fails.
 */
async function toggleSave(chat: Chat, { id }: ChatMessage) {
  const { getToken, onToast } = chat.host();
  const setSaved = (isSaved: boolean) => {
    // A new Set is needed because the store's readers compare by identity. It is copied from the
    // current state at each call, so taking one id back keeps other messages saved in the
    // meantime.
    const savedIds = new Set(chat.store.getState().savedIds);
    if (isSaved) savedIds.add(id);
    else savedIds.delete(id);
    chat.store.setState({ savedIds });
  };
  // Read before setSaved changes it: the request, the notice and the way back all depend on the
  // earlier value.
  const wasSaved = chat.store.getState().savedIds.has(id);
  setSaved(!wasSaved);
  const request = wasSaved ? unsaveMessage(id, getToken) : saveMessage(id, getToken);
  const notice = wasSaved ? 'Removed from saved.' : 'Saved. Find it under Saved.';
  const isStored = await attempt(chat, request, () => onToast(notice));
  if (!isStored) setSaved(wasSaved);
}

export const markUnreadFrom = (chat: Chat, { id, conversation_id }: ChatMessage) =>
  attempt(chat, markUnread(conversation_id, id, chat.host().getToken), ({ last_read_message_id }) => {
    // The person may have moved on before the answer, and then the view stays as it is. Otherwise
    // `markedUnreadId` has to be set along with the read mark, because it makes readUpTo give
    // null; without it the conversation would count as to be read again at once.
    chat.store.setState((state) =>
      state.view.conversationId === conversation_id
        ? { ...withView(state, { readAtOpen: last_read_message_id ?? 0 }), markedUnreadId: conversation_id }
        : state,
    );
    chat.reloadList();
    chat.host().onToast('Marked unread from here.');
  });

/**
 * The outcome of copying comes back as a value and does not pass through attempt, so both notices
 * are given here.
 */
async function copy(chat: Chat, text: string, done: string, failed: string) {
  if (await copyText(text)) chat.host().onToast(done);
  else chat.host().onToast(failed, 'error');
}

/** The actions that are the same in the conversation and in a thread. */
export const commonMessageActions = (chat: Chat) =>
  ({
    onError: (text) => chat.host().onToast(text, 'error'),
    onReact(message, emoji) {
      const { selfId, getToken } = chat.host();
      // Whether this person has already reacted with the emoji decides it, so a second press takes
      // the reaction back.
      const react = hasReacted(message, emoji, selfId) ? removeReaction : addReaction;
      // Nobody has to wait for this: attempt catches a failed request and shows it.
      void changeMessage(chat, react(message.id, emoji, getToken));
    },
    // Passes on attempt's promise, so the caller can tell a stored edit (true) from a failed one
    // (false).
    onEdit: ({ id }, body) => changeMessage(chat, editMessage(id, body, chat.host().getToken)),
    onCopyLink: (message) =>
      copy(chat, publicOrigin() + messagePath(message), 'Link copied.', 'Could not copy the link.'),
    onCopyText: ({ body }) => copy(chat, body, 'Message copied.', 'Could not copy the message.'),
    onTogglePin: (message) => togglePin(chat, message),
    onToggleSave: (message) => toggleSave(chat, message),
  }) satisfies Partial<MessageActions>;

/**
 * Two copies have to change. The answer replaces the conversation in the view if it is the open
 * one, while the entry in the rail gets only the pin fields and keeps the rest, such as its unread
 * count. The notice follows the answer, not what was asked for.
 */
export const toggleConversationPin = (chat: Chat, { id, pinned }: ChatConversation) =>
  attempt(chat, setPinned(id, !pinned, chat.host().getToken), (answer) => {
    const changes = { pinned: answer.pinned, pinned_at: answer.pinned_at ?? null };
    chat.store.setState((state) => withEntry(withConversation(state, answer), id, changes));
    chat.host().onToast(answer.pinned ? 'Pinned to the top of your list.' : 'Unpinned.');
  });

/**
 * Works like the pin: the open view takes the whole answer, the entry in the rail only `muted`.
 */
export const toggleConversationMute = (chat: Chat, { id, muted }: ChatConversation) =>
  attempt(chat, setMuted(id, !muted, chat.host().getToken), (answer) => {
    chat.store.setState((state) => withEntry(withConversation(state, answer), id, { muted: answer.muted }));
    chat.host().onToast(answer.muted ? 'Muted. You will still hear when someone names you.' : 'Unmuted.');
  });

/** Takes a conversation off the list, closes it if it is open, and says why. */
export function dropConversation(chat: Chat, id: number, notice: string) {
  chat.store.setState((state) => withoutEntry(state, id));
  // withoutEntry does not touch `view`, so this still sees which conversation is open. Another one
  // that is open stays open.
  if (chat.store.getState().view.conversationId === id) chat.host().onOpenConversation(null);
  chat.host().onToast(notice);
}

/**
 * The entry leaves the list only after the server has agreed, so a failure leaves nothing to put
 * back.
 */
export const hide = (chat: Chat, id: number) =>
  attempt(chat, hideConversation(id, chat.host().getToken), () =>
    dropConversation(chat, id, 'Hidden from your list. Find it under Hidden, or it comes back when someone writes.'),
  );

export const join = (chat: Chat, id: number) =>
  attempt(chat, joinChannel(id, chat.host().getToken), () => {
    // The view is loaded anew only if the person is still there when the answer comes; the list is
    // reloaded either way.
    if (chat.store.getState().view.conversationId === id) chat.openAfresh(id);
    chat.reloadList();
  });

export function showUnhidden(chat: Chat, conversation: ChatConversation) {
  const { conversations } = chat.store.getState();
  // While no list has loaded, nothing is added, since a list of one entry would pass for the
  // whole. An entry that is there already is not added twice.
  if (conversations?.every(({ id }) => id !== conversation.id))
    chat.store.setState({ conversations: [conversation, ...conversations] });
  chat.host().onToast('Back on your list.');
}

/** Opens a conversation, and in it the thread if there is one. */
export function openAt(chat: Chat, conversationId: number, parentId?: number | null) {
  chat.host().onOpenConversation(conversationId);
  // Null, undefined and 0 all mean that there is no thread to open.
  if (parentId) chat.host().onOpenThread(parentId);
}

/**
 * A reply is not in the conversation's own list, so the jump goes to its parent and the thread is
 * opened beside it. Message 52 with parent 40 jumps to 40 and opens thread 40; without a parent it
 * jumps to 52 itself.
 */
export function jumpTo(chat: Chat, conversationId: number, messageId: number, parentId?: number | null) {
  chat.openAfresh(conversationId, { conversationId, messageId: parentId ?? messageId });
  openAt(chat, conversationId, parentId);
}
