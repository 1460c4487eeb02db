import { listConversations, totalMentions, totalUnread } from '../../chat/chat-api';
import { type ChatBadge, EMPTY_CHAT_BADGE } from '../../chat/chat-badge';
import { subscribeChatEvents } from '../../chat/chat-events';
import { ApiError } from '../../lib/requests/api-error';
import { correct } from '../place/go';
import type { Server, Workspace } from '../state';
import { afterBurst } from './after-burst';

/** Undefined when the server could not tell: what was known stays. */
async function loadBadge({ getToken }: Server): Promise<ChatBadge | undefined> {
  try {
    const conversations = await listConversations(getToken);
    return {
      unread: totalUnread(conversations),
      mentions: totalMentions(conversations),
      available: true,
      loaded: true,
    };
  } catch (failure) {
    const refused = failure instanceof ApiError && failure.status === 403;
    return refused ? { ...EMPTY_CHAT_BADGE, loaded: true } : undefined;
  }
}

/** Keeps count of what waits for the person in chat. */
export function watchChatBadge(w: Workspace): () => void {
  let asked = 0;
  let answered = 0; // an answer counts unless a later question has been answered
  async function load() {
    const { server } = w.getState();
    if (!server) return;
    const mine = ++asked;
    const chat = await loadBadge(server);
    if (mine < answered || !chat) return;
    answered = mine;
    const before = w.getState().chat;
    w.setState({ chat });
    // Only now is it known whether a link into the chat leads anywhere.
    if (!before.loaded || before.available !== chat.available) correct(w);
  }
  const { soon, cancel } = afterBurst(load);
  const unsubscribe = subscribeChatEvents(soon);
  void load();
  return () => {
    answered = Number.POSITIVE_INFINITY;
    cancel();
    unsubscribe();
  };
}
