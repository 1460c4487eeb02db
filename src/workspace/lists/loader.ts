import { isEqual } from '../../lib/is-equal';
import { retryLater } from '../../lib/one-at-a-time';
import { describeApiError, isForbidden } from '../../lib/requests/api-error';
import { announceMfaGate } from '../../lib/requests/two-step';
import type { PlatformData } from '../../state/data';
import type { ListName, Server, State, Workspace } from '../state';
import { changeList, keepFound, updateList } from './change-list';
import { listsJustOpened } from './just-opened';
import { type ListValues, NOTHING_YET } from './values';

/** A load result computed from the state at the time the response arrives: a list value, or new workspace state. */
export type Late<T> = (state: State) => { value: T } | ({ data: PlatformData } & Partial<State>);

type List<T> = {
  /**
   * The list is loaded from the first time this returns true, and read again whenever a screen that wants it is entered
   * or comes back into sight. A list without it is loaded at the start: it holds settings, whose forms no answer should
   * fill in anew.
   */
  wanted?: (state: State) => boolean;
  /** The request's subject: the list reloads when it changes. Null means that there is nothing to load now. */
  about?: (state: State) => unknown;
  load: (server: Server, state: State) => Promise<T | Late<T>>;
  /** This list reloads whenever one of these lists does. */
  follows?: ListName[];
  /** If the first request fails, the list is empty instead of failed. */
  emptyWhenFailed?: boolean;
  /** This list always has content, so a 403 counts as a failure and not as an empty list. */
  neverEmpty?: boolean;
};

export type Table = { [Name in ListName]: List<ListValues[Name]> };

/** The lists whose records show stored documents, or what is missing of them. */
export const LISTS_WITH_DOCUMENTS = ['works', 'vendorChecklists'] as const;
/** The lists whose records show the name of a client or vendor. */
export const LISTS_WITH_COMPANY_NAMES = ['works', 'invoices', 'bills', 'billReminders', 'activeBilling'] as const;

/** Reloads the lists. Their old rows stay until the response arrives. */
export function reload(w: Workspace, ...names: ListName[]) {
  w.setState(({ lists }) => {
    const asked = Object.fromEntries(names.map((name) => [name, { ...lists[name], asked: lists[name].asked + 1 }]));
    return { lists: { ...lists, ...asked } };
  });
}

export function reloadAll(w: Workspace) {
  w.setState(({ signatureRevision }) => ({ signatureRevision: signatureRevision + 1 }));
  reload(w, ...(Object.keys(w.getState().lists) as ListName[]));
}

/**
 * Shows at once what the server has agreed to, and reloads the list behind it. The answer to an older request is dropped,
 * because it would undo the change.
 */
export function showAndReload<Name extends ListName>(
  w: Workspace,
  name: Name,
  change: (value: ListValues[Name]) => ListValues[Name],
) {
  changeList(w, name, change);
  reload(w, name);
}

/** Puts records that the server has returned in the place of their older copies, and new ones first. */
export const withSaved = <Row extends { id: string }>(rows: Row[], saved: Row[]) => [
  ...saved.filter(({ id }) => rows.every((row) => row.id !== id)),
  ...rows.map((row) => saved.find(({ id }) => id === row.id) ?? row),
];

/** Reads one record again and shows it. Its list is reloaded behind it, which takes long where there are many. */
export async function refreshRow<Name extends 'works' | 'bills'>(
  w: Workspace,
  name: Name,
  id: string,
  read: () => Promise<ListValues[Name][number] | null>,
): Promise<void> {
  const shown = () => w.getState().lists[name].value.find((row) => row.id === id);
  const before = shown();
  const row = await read().catch(() => null);
  if (!row) return reload(w, name);
  // The record has changed during the request, so the answer may be out of date.
  if (shown() !== before) return refreshRow(w, name, id, read);
  showAndReload(w, name, (rows) => withSaved<{ id: string }>(rows, [row]) as ListValues[Name]);
}

/** How old a list may be when a screen is entered that shows it. */
export const FRESH_MS = 60_000;

/** One request for a list. An answer is late when the list has a newer request. */
type ListRequest = {
  server: Server;
  subject: unknown;
  /** How often the list, and each list that it follows, had been asked for. */
  asked: number[];
  sentAt: number;
  /** There was nothing to load since. Its answer still counts, but a return to its subject loads the list again. */
  isLeft?: boolean;
};

/** Loads and reloads all lists and drops stale responses. Returns `start`, which returns a function that stops it. */
export function createLoader(w: Workspace, table: Table) {
  // The last request for each list. They survive a stop, so that a restart repeats none.
  const requests = new Map<ListName, ListRequest>();
  const names = Object.keys(table) as ListName[];
  const retries = new Map(names.map((name) => [name, retryLater(() => reload(w, name))]));

  async function load(name: ListName, request: ListRequest, isOtherSubject: boolean) {
    const list = table[name] as List<unknown>;
    const isLate = () => requests.get(name) !== request;
    const isReload = w.getState().lists[name].state === 'ready';
    // A new subject goes back to "loading": the old rows don't apply to it and would hide a failure.
    if (isOtherSubject || !isReload) updateList(w, name, { state: 'loading' });
    const { value } = w.getState().lists[name];
    try {
      const answer = await list.load(request.server, w.getState());
      if (isLate()) return;
      retries.get(name)?.end();
      // The rows were changed locally during the request, so the response may be out of date.
      if (w.getState().lists[name].value !== value) return reload(w, name);
      const result = typeof answer === 'function' ? (answer as Late<unknown>)(w.getState()) : { value: answer };
      if ('data' in result) w.setState(result);
      // An equal result keeps the old object, so that nothing derived from it is recomputed or rendered again.
      const now = 'value' in result ? keepFound(result.value, value) : value;
      updateList(w, name, isEqual(now, value) ? { state: 'ready' } : { value: now, state: 'ready' });
    } catch (failure) {
      if (isLate()) return;
      const hasRows = isReload && !isOtherSubject;
      const isEmpty = isForbidden(failure) ? !list.neverEmpty : list.emptyWhenFailed && !hasRows;
      // A list that is shown already may have changed, and nothing else would tell the person.
      if (isReload && !isForbidden(failure)) retries.get(name)?.afterFailure();
      // Rows that are refused from now on: the person's role has changed, or this organization is no longer theirs.
      if (isForbidden(failure) && isEmpty && value !== NOTHING_YET[name]) announceMfaGate();
      if (isEmpty) updateList(w, name, { value: NOTHING_YET[name], state: 'ready' });
      else if (w.getState().lists[name].state !== 'ready') {
        updateList(w, name, { state: 'failed', why: describeApiError(failure) });
      }
    }
  }

  /** Loads each list that is wanted, unless its last request was for the same. */
  function check() {
    for (const name of names) {
      const state = w.getState();
      const { server, lists } = state;
      const { wanted, about, follows = [] } = table[name];
      const last = requests.get(name);
      const isWanted = last || !wanted || wanted(state);
      if (!server || !isWanted) continue;
      const subject = about?.(state);
      if (subject === null) {
        if (last) last.isLeft = true;
        continue;
      }
      const asked = [name, ...follows].map((one) => lists[one].asked);
      const isOtherSubject = last !== undefined && last.subject !== subject;
      const isSame = last?.server === server && !isOtherSubject && !last.isLeft && isEqual(last.asked, asked);
      if (isSame) continue;
      const request = { server, subject, asked, sentAt: Date.now() };
      requests.set(name, request);
      void load(name, request, isOtherSubject);
    }
  }

  function isOld(name: ListName) {
    const last = requests.get(name);
    return last !== undefined && Date.now() - last.sentAt > FRESH_MS;
  }

  /** Reads the old lists of a screen or a dialog again when it opens. Their rows stay meanwhile. */
  function follow(state: State, before: State) {
    const old = listsJustOpened(state, before).filter((name) => isOld(name) && table[name].wanted?.(state));
    if (old.length > 0) reload(w, ...old);
    else check();
  }

  return function start() {
    check();
    const unsubscribe = w.subscribe(follow);
    return () => {
      unsubscribe();
      for (const retry of retries.values()) retry.end();
    };
  };
}
