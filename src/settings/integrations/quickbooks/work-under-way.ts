import { useEffectEvent, useLayoutEffect, useSyncExternalStore } from 'react';
import type { QuickBooksAccountToClassify, QuickBooksPreferences } from '../../../connections/quickbooks-api';
import type { TokenGetter } from '../../../lib/requests/api';
import type { Outcome } from '../outcome';
import type { Noun } from './transfer-results';

export type Transfer = { way: 'sync' | 'import'; noun: Noun };
/** A `change` of the settings shows at once, and is gone again if its save fails. */
export type Work = Partial<Transfer> & { change?: QuickBooksPreferences };
export type Ending = { notice?: Outcome; accounts?: QuickBooksAccountToClassify[] };
type Ended = { work: Work; ending: Ending };

// An import can take minutes. It goes on when its panel is left, and the panel that is opened next shows it: otherwise
// the person would start it again. Whoever signs in on this page meanwhile has a token getter, and so work, of their own.
const underWay = new WeakMap<TokenGetter, Work>();
/** `tell` is called when something begins, and with what has ended when something ends. */
type Watcher = { getToken: TokenGetter; tell: (ended?: Ended) => void };
const watchers = new Set<Watcher>();
const watchersOf = (person: TokenGetter) => [...watchers].filter(({ getToken }) => getToken === person);

function watch(getToken: TokenGetter, tell: Watcher['tell']) {
  const watcher = { getToken, tell };
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

/**
 * Runs one thing of a person at a time. `action` never rejects. Without a panel that shows how it ended, `onUnseen` is
 * called.
 */
export async function runWork(
  getToken: TokenGetter,
  work: Work,
  action: () => Promise<Ending>,
  onUnseen: (notice: Outcome) => void,
) {
  if (underWay.has(getToken)) return;
  underWay.set(getToken, work);
  for (const { tell } of watchersOf(getToken)) tell();
  const ending = await action();
  underWay.delete(getToken);
  const watching = watchersOf(getToken);
  if (watching.length === 0 && ending.notice) onUnseen(ending.notice);
  for (const { tell } of watching) tell({ work, ending });
}

/** Gives what this person has under way, whichever panel has started it, and calls `onEnd` when it has ended. */
export function useWorkUnderWay(getToken: TokenGetter, onEnd: (ended: Ended) => void) {
  const take = useEffectEvent(onEnd);
  // An ordinary effect begins after the panel shows, and could miss the end.
  useLayoutEffect(() => watch(getToken, (ended) => ended && take(ended)), [getToken]);
  return useSyncExternalStore(
    (tell) => watch(getToken, () => tell()),
    () => underWay.get(getToken),
  );
}
