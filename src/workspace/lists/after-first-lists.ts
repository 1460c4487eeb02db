import type { State, Workspace } from '../state';
import { isArriving } from './shown';

const LONGEST_WAIT = 10_000;

const isBusy = (state: State) =>
  isArriving(state, 'members') || Object.values(state.lists).some((list) => list.state === 'loading');

/** Runs `act` once the first lists have loaded, so as not to compete with their requests, or after a timeout. */
export function afterFirstLists(w: Workspace, act: () => void): () => void {
  const stop = () => {
    clearTimeout(tooLong);
    unsubscribe();
  };
  const finish = () => {
    stop();
    act();
  };
  const check = () => {
    if (!isBusy(w.getState())) finish();
  };
  const tooLong = setTimeout(finish, LONGEST_WAIT);
  const unsubscribe = w.subscribe(check);
  check();
  return stop;
}
