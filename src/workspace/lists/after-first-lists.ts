import type { State, Workspace } from '../state';
import { isArriving } from './shown';

const LONGEST_WAIT = 10_000;

const isBusy = (state: State) =>
  isArriving(state, 'members') || Object.values(state.lists).some((list) => list.state === 'loading');

/** Runs `act` once the first lists have loaded, so as not to compete with their requests, or after a timeout. */
export function afterFirstLists(w: Workspace, act: () => void): () => void {
  const stop = () => {
    clearTimeout(timer);
    unsubscribe();
  };
  const finish = () => {
    stop();
    // The store tells its subscribers before React draws: acting at once would fetch script ahead of the first rows.
    timer = setTimeout(act);
  };
  const check = () => {
    if (!isBusy(w.getState())) finish();
  };
  let timer = setTimeout(finish, LONGEST_WAIT);
  const unsubscribe = w.subscribe(check);
  check();
  return stop;
}
