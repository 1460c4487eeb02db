import { listConversations, totalMentions, totalUnread } from '../../chat/badge-api';
import { type ChatBadge, EMPTY_CHAT_BADGE } from '../../chat/chat-badge';
import { subscribeChatEvents } from '../../chat/chat-events';
import { oneAtATime } from '../../lib/one-at-a-time';
import { isForbidden } from '../../lib/requests/api-error';
import { correct } from '../place/go';
import { settle } from '../place/settle';
import type { Server, Workspace } from '../state';
import { afterBurst } from './after-burst';

async function loadBadge({ getToken }: Server): Promise<ChatBadge> {
  try {
    const conversations = await listConversations(getToken);
    return {
      unread: totalUnread(conversations),
      mentions: totalMentions(conversations),
      available: true,
      loaded: true,
    };
  } catch (failure) {
    if (isForbidden(failure)) return { ...EMPTY_CHAT_BADGE, loaded: true };
    throw failure;
  }
}

/** Keeps the chat's unread and mention counts up to date. */
export function watchChatBadge(w: Workspace): () => void {
  let isStopped = false;
  const badge = oneAtATime(async () => {
    const { server } = w.getState();
    if (!server) return;
    try {
      const chat = await loadBadge(server);
      if (isStopped) return;
      w.setState({ chat });
    } catch (failure) {
      // After a failure the previous badge stays.
      if (!isStopped && !w.getState().chat.loaded) w.setState({ chat: { ...EMPTY_CHAT_BADGE, hasFailed: true } });
      throw failure;
    }
    // A chat that turns out to be unavailable may be the current place. Any other place keeps its address untouched.
    const state = w.getState();
    if (settle(state) !== state.place) correct(w);
  });
  const { soon, cancel } = afterBurst(badge.run);
  const unsubscribe = subscribeChatEvents(({ type }) => type !== 'typing' && soon());
  badge.run();
  return () => {
    isStopped = true;
    badge.stop();
    cancel();
    unsubscribe();
  };
}
