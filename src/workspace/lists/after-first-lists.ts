import type { State, Workspace } from '../state';
import { isArriving } from './shown';

const LONGEST_WAIT = 10_000;

const isBusy = (state: State) =>
  isArriving(state, 'members') || Object.values(state.lists).some((list) => list.state === 'loading');

/** Acts once the first lists are there: until then the network is theirs. One that hangs can't hold up the rest. */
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
