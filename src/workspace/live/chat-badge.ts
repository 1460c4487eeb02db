import { listConversations, totalMentions, totalUnread } from '../../chat/badge-api';
import { type ChatBadge, EMPTY_CHAT_BADGE } from '../../chat/chat-badge';
import { subscribeChatEvents } from '../../chat/chat-events';
import { isForbidden } from '../../lib/requests/api-error';
import { correct } from '../place/go';
import { settle } from '../place/settle';
import type { Server, Workspace } from '../state';
import { afterBurst } from './after-burst';

/** Returns undefined when the request fails, so that the previous badge stays. */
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
    return isForbidden(failure) ? { ...EMPTY_CHAT_BADGE, loaded: true } : undefined;
  }
}

/** Keeps the chat's unread and mention counts up to date. */
export function watchChatBadge(w: Workspace): () => void {
  let asked = 0;
  let answered = 0; // A response is dropped if a later request has already been answered.
  async function load() {
    const { server } = w.getState();
    if (!server) return;
    const mine = ++asked;
    const chat = await loadBadge(server);
    if (mine < answered) return;
    if (!chat) {
      if (!w.getState().chat.loaded) w.setState({ chat: { ...EMPTY_CHAT_BADGE, hasFailed: true } });
      return;
    }
    answered = mine;
    w.setState({ chat });
    // A chat that turns out to be unavailable may be the current place. Any other place keeps its address untouched.
    const state = w.getState();
    if (settle(state) !== state.place) correct(w);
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
