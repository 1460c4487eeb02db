import { getCurrentOrganizationId } from '../lib/requests/current-organization';
import type { MessageAnswer } from './chat-answers';

export type ChatEvent = {
  type: string;
  organization_id: number;
  conversation_id?: number;
  message?: MessageAnswer | null;
  /** `parent_id` and `from_user_id` belong to "typing". */
  parent_id?: number | null;
  from_user_id?: number;
  /** The name of who is typing, or of the deleted conversation. */
  name?: string;
};

export const isChatEvent = (data: unknown): data is ChatEvent =>
  typeof data === 'object' &&
  data !== null &&
  'type' in data &&
  typeof data.type === 'string' &&
  'organization_id' in data &&
  typeof data.organization_id === 'number';

type Listener = (event: ChatEvent) => void;
const chatEventListeners = new Set<Listener>();

/** Subscribes to all chat events. Returns a function that unsubscribes. */
export function subscribeChatEvents(listener: Listener): () => void {
  chatEventListeners.add(listener);
  return () => void chatEventListeners.delete(listener);
}

export function dispatchChatEvent(event: ChatEvent) {
  for (const listener of chatEventListeners) {
    try {
      listener(event);
    } catch (failure) {
      console.error(failure);
    }
  }
}

/**
 * Sends an event of this page's own: "resync" when events may have been missed, and "counted" when the rail's list has
 * changed, which the server may not tell.
 */
export function tellChat(type: 'resync' | 'counted') {
  const organization_id = getCurrentOrganizationId();
  if (organization_id) dispatchChatEvent({ type, organization_id });
}

export const OPEN_CHAT_EVENT = 'plovrin:open-chat';
export type OpenChatDetail = { conversationId: number; threadId: number | null };

/** Asks the workspace to show a conversation. */
export function openChat(conversationId: number, threadId: number | null = null) {
  window.dispatchEvent(new CustomEvent<OpenChatDetail>(OPEN_CHAT_EVENT, { detail: { conversationId, threadId } }));
}
