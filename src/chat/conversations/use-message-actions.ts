/*
 * Builds the set of actions and lookups that message rows receive, by joining the viewer's rights,
 * the shared actions of the chat and a few that need the open conversation. Deleting and
 * forwarding only ask for a dialog through `onDialog`, while marking unread acts on the chat at
 * once.
 */
import { useStore } from 'zustand';
import type { ChatMember, MessageActions } from '../chat-types';
import { commonMessageActions, markUnreadFrom } from './chat-actions';
import type { Chat } from './chat-store';
import type { DialogRequest } from './OpenDialog';

type Viewer = Pick<MessageActions, 'selfId' | 'getToken' | 'canModerate' | 'organizationId'>;

function externalLabel(member?: ChatMember) {
  if (!member?.external) return null;
  return member.company ? `External · ${member.company}` : 'External';
}

/** The actions of the open conversation's rows. They depend on no message, so an arriving one draws no other row again. */
export function useMessageActions(
  chat: Chat,
  viewer: Viewer,
  onDialog: (dialog: DialogRequest) => void,
): MessageActions {
  const { selfId, getToken, canModerate, organizationId } = viewer;
  // Two narrow selections instead of the whole state, so a change elsewhere in the store does not
  // run this hook again.
  const conversation = useStore(chat.store, ({ view }) => view.conversation);
  const savedIds = useStore(chat.store, (state) => state.savedIds);
  const memberOf = (id: number) => conversation?.members.find(({ user_id }) => user_id === id);
  return {
    selfId,
    getToken,
    canModerate,
    organizationId,
    ...commonMessageActions(chat),
    readOnly: Boolean(conversation?.archived_at),
    recordPath: conversation?.kind === 'record' ? (conversation.record_path ?? null) : null,
    // Names come from the current members, so an author who is not among them, or any author
    // before the conversation is there, reads "Someone".
    nameOf: (id) => memberOf(id)?.display_name ?? 'Someone',
    externalOf: (id) => externalLabel(memberOf(id)),
    isSaved: (id) => savedIds.has(id),
    onDelete: (message) => onDialog({ name: 'delete', message }),
    onForward: (message) => onDialog({ name: 'forward', message }),
    onOpenThread: ({ id }) => chat.host().onOpenThread(id),
    onMarkUnread: (message) => markUnreadFrom(chat, message),
  };
}
