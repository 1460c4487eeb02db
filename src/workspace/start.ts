import { createLoader } from './lists/loader';
import { TABLE } from './lists/table';
import { reloadAfterUnseenWrites } from './lists/unseen-writes';
import { watchChatBadge } from './live/chat-badge';
import { watchLive } from './live/live';
import { watchPresence } from './live/presence';
import { watchAddress } from './place/go';
import { watchSearchShortcut } from './search/shortcut';
import type { Workspace } from './state';
import { watchDay, watchTaskSources } from './tasks';

/**
 * Returns `start`, which returns a stop function. The workspace is stopped during a two-step check and restarted after.
 */
export function createStarter(w: Workspace) {
  const load = createLoader(w, TABLE);
  return function start() {
    const stops = [
      watchAddress(w),
      load(),
      reloadAfterUnseenWrites(w),
      watchChatBadge(w),
      watchPresence(w),
      watchLive(w),
      watchSearchShortcut(w),
      watchDay(w),
      watchTaskSources(w),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  };
}
