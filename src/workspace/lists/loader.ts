import { isEqual } from '../../lib/is-equal';
import { describeApiError } from '../../lib/requests/api-error';
import type { PlatformData } from '../../state/data';
import type { ListName, Loaded, Server, State, Workspace } from '../state';
import { type ListValues, NOTHING_YET } from './values';

/** An answer that must be put together with what the workspace holds when it arrives, or that belongs into its data. */
export type Late<T> = (state: State) => { value: T } | { data: PlatformData };

export type List<T> = {
  /** From the first time that this holds, the list is kept up to date. Without it: from the start. */
  wanted?: (state: State) => boolean;
  /** What else the request depends on. Null: there is nothing to ask for now. */
  about?: (state: State) => unknown;
  load: (server: Server, state: State) => Promise<T | Late<T>>;
  /** Other lists whose reload means that this one is out of date too. */
  follows?: ListName[];
  /** Where a failure shows nothing rather than an old value. */
  emptyWhenFailed?: boolean;
};

export type Table = { [Name in ListName]: List<ListValues[Name]> };

/** Asks the server again; the old rows stay until it has answered. */
export function reload(w: Workspace, ...names: ListName[]) {
  w.setState(({ lists }) => {
    const asked = Object.fromEntries(names.map((name) => [name, { ...lists[name], asked: lists[name].asked + 1 }]));
    return { lists: { ...lists, ...asked } };
  });
}

/** The only code that loads, repeats and drops. `start` follows the workspace until the function that it gives is called. */
export function createLoader(w: Workspace, table: Table) {
  // Why each list was last asked for. It outlives a pause, so that coming back from one asks for nothing twice.
  const reasons = new Map<ListName, unknown[]>();

  const update = (name: ListName, changes: Partial<Loaded<unknown>>) =>
    w.setState(({ lists }) => ({ lists: { ...lists, [name]: { ...lists[name], ...changes } } }));

  async function run(name: ListName, server: Server, mine: unknown[], isOther: boolean) {
    const list = table[name] as List<unknown>;
    const isLate = () => reasons.get(name) !== mine;
    // The rows of another subject are no answer: were this one not to come, nobody would hear of it.
    if (isOther || w.getState().lists[name].state !== 'ready') update(name, { state: 'loading' });
    const { value } = w.getState().lists[name];
    try {
      const answer = await list.load(server, w.getState());
      if (isLate()) return;
      // Somebody has changed the rows here since: the answer may not know of it yet.
      if (w.getState().lists[name].value !== value) return reload(w, name);
      const result = typeof answer === 'function' ? (answer as Late<unknown>)(w.getState()) : { value: answer };
      if ('data' in result) w.setState({ data: result.data });
      // What says the same stays the same: otherwise all that is worked out from it would be worked out and drawn again.
      const isNews = 'value' in result && !isEqual(result.value, w.getState().lists[name].value);
      update(name, isNews ? { value: result.value, state: 'ready' } : { state: 'ready' });
    } catch (failure) {
      if (isLate()) return;
      if (list.emptyWhenFailed) update(name, { value: NOTHING_YET[name], state: 'ready' });
      else if (w.getState().lists[name].state !== 'ready') {
        update(name, { state: 'failed', why: describeApiError(failure) });
      }
    }
  }

  function check() {
    for (const name of Object.keys(table) as ListName[]) {
      const state = w.getState();
      const { server, lists } = state;
      const { wanted, about, follows = [] } = table[name];
      const before = reasons.get(name);
      if (!server || (!before && wanted && !wanted(state))) continue;
      const subject = about?.(state);
      if (subject === null) {
        // Who comes back to the same subject wants to see what has happened to it since.
        if (before) before[0] = null;
        continue;
      }
      const now = [server, subject, ...[name, ...follows].map((one) => lists[one].asked)];
      if (before?.every((reason, index) => reason === now[index])) continue;
      reasons.set(name, now);
      void run(name, server, now, before !== undefined && before[1] !== subject);
    }
  }

  return function start() {
    check();
    return w.subscribe(check);
  };
}
