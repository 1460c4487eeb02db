/*
 * Sends a heartbeat at once, every minute and when the page becomes visible again, as long as chat
 * is on, which each workspace change checks anew.
 */
import { heartbeat } from '../../chat/badge-api';
import { chatOn } from '../person';
import type { Workspace } from '../state';

const EVERY = 60_000;

/** While chat is available and the page is visible, tells the server that the person is online. */
export function watchPresence(w: Workspace): () => void {
  function beat() {
    const { server } = w.getState();
    if (server && document.visibilityState === 'visible') heartbeat(server.getToken).catch(() => {});
  }
  function start() {
    beat();
    const timer = setInterval(beat, EVERY);
    document.addEventListener('visibilitychange', beat);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', beat);
    };
  }
  let stop: (() => void) | undefined;
  function check() {
    const isOn = chatOn(w.getState());
    // Workspace changes that leave chat as it was must not restart the timer, or each would send a
    // beat.
    if (isOn === Boolean(stop)) return;
    stop?.();
    stop = isOn ? start() : undefined;
  }
  check();
  const unsubscribe = w.subscribe(check);
  return () => {
    unsubscribe();
    stop?.();
  };
}
