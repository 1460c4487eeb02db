import { afterFirstLists } from '../lists/after-first-lists';
import type { Workspace } from '../state';

/** Opens the realtime connection after the first lists have loaded. Returns a function that closes it. */
export function watchLive(w: Workspace): () => void {
  if (!w.getState().server) return () => {};
  let isStopped = false;
  let close = () => {};
  async function open() {
    const { openConnection } = await import('./connection');
    if (!isStopped) close = openConnection(w);
  }
  const cancel = afterFirstLists(w, () => {
    open().catch((failure) => console.error('realtime could not be loaded:', failure));
  });
  return () => {
    isStopped = true;
    cancel();
    close();
  };
}
