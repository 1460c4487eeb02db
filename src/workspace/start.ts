/*
 * Starts everything that runs beside the screens and hands back one function that ends it all.
 * Each watcher returns its own stop function, and `start` collects these afresh on every call, so
 * the workspace can be started again after a stop.
 */
import { OPEN_CHAT_EVENT, type OpenChatDetail } from '../chat/chat-events';
import { createLoader } from './lists/loader';
import { watchOpenRecords } from './lists/open-records';
import { TABLE } from './lists/table';
import { reloadAfterUnseenWrites } from './lists/unseen-writes';
import { watchChatBadge } from './live/chat-badge';
import { watchLive } from './live/live';
import { watchPresence } from './live/presence';
import { showLateRefusals } from './notice';
import { go, watchAddress } from './place/go';
import { openConversation } from './place/steps';
import { watchSearchShortcut } from './search/shortcut';
import type { Workspace } from './state';
import { watchDay, watchTaskSources } from './tasks';

/** Shows the conversation that a screen asks for with `openChat`. */
function watchOpenChat(w: Workspace) {
  function open(event: Event) {
    const { conversationId, threadId } = (event as CustomEvent<OpenChatDetail>).detail;
    go(w, openConversation(conversationId, threadId));
  }
  window.addEventListener(OPEN_CHAT_EVENT, open);
  // Needs the same `open` function that was added; a new arrow function here would leave the
  // listener in place.
  return () => window.removeEventListener(OPEN_CHAT_EVENT, open);
}

/**
 * Returns `start`, which returns a stop function. The workspace is stopped during a two-step check and restarted after.
 */
export function createStarter(w: Workspace) {
  // Created once, outside `start`, so a restart calls the same loader again.
  const load = createLoader(w, TABLE);
  return function start() {
    // Every entry must be a function, since the stop below calls each of them, in the order in
    // which they were started.
    const stops = [
      watchAddress(w),
      showLateRefusals(w),
      load(),
      reloadAfterUnseenWrites(w),
      watchChatBadge(w),
      watchOpenChat(w),
      watchPresence(w),
      watchLive(w),
      watchSearchShortcut(w),
      watchOpenRecords(w),
      watchDay(w),
      watchTaskSources(w),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  };
}
