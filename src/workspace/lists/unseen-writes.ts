import { isForbidden } from '../../lib/requests/api-error';
import { watchUnseenWrites } from '../../lib/requests/write-once';
import { listNotifications } from '../notifications/notification-api';
import type { Workspace } from '../state';
import { reloadAll } from './loader';

const RETRY_AFTER = 5_000;

/**
 * Loads the lists again after a write whose fate is unknown, so that they show it if it has arrived. That waits until
 * the server answers a small request: a reload without a connection would only empty some lists.
 */
export function reloadAfterUnseenWrites(w: Workspace): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isStopped = false;
  function tryIn(delay: number) {
    clearTimeout(timer);
    if (!isStopped) timer = setTimeout(tryNow, delay);
  }
  function tryNow() {
    const { server } = w.getState();
    if (!server) return;
    // A refusal also shows that the server can be reached, and asking again would never end it.
    listNotifications(server.getToken, 1).then(
      () => reloadAll(w),
      (failure) => (isForbidden(failure) ? reloadAll(w) : tryIn(RETRY_AFTER)),
    );
  }
  const stopWatching = watchUnseenWrites(() => tryIn(0));
  return () => {
    isStopped = true;
    clearTimeout(timer);
    stopWatching();
  };
}
