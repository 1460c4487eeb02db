import type { State, Workspace } from '../state';

const isLoading = ({ lists }: State) => Object.values(lists).some(({ state }) => state === 'loading');

/** Keeps the live line open, once the first lists are there: until then the network is theirs. */
export function watchLive(w: Workspace): () => void {
  if (!w.getState().server) return () => {};
  let isStopped = false;
  let close = () => {};
  const open = async () => {
    const { openLine } = await import('./line');
    if (!isStopped) close = openLine(w);
  };
  const check = () => {
    if (isLoading(w.getState())) return;
    unsubscribe();
    open().catch((failure) => console.error('realtime could not be loaded:', failure));
  };
  const unsubscribe = w.subscribe(check);
  check();
  return () => {
    isStopped = true;
    unsubscribe();
    close();
  };
}
