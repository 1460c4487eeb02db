import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import type { QuickBooksAccountToClassify, QuickBooksPreferences } from '../../../connections/quickbooks-api';
import type { Outcome } from '../outcome';
import type { Noun } from './transfer-results';

export type Transfer = { way: 'sync' | 'import'; noun: Noun };
/** A `change` of the settings shows at once, and is gone again if its save fails. */
export type Work = Partial<Transfer> & { change?: QuickBooksPreferences };
export type Ending = { notice?: Outcome; accounts?: QuickBooksAccountToClassify[] };

// An import can take minutes. It goes on when its panel is left, and the panel that is opened next shows it: otherwise
// the person would start it again.
let underWay: Work | undefined;
type Watcher = (ending?: Ending, ended?: Work) => void;
const watchers = new Set<Watcher>();

function watch(watcher: Watcher) {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

function turnTo(next: Work | undefined, ending?: Ending) {
  const ended = underWay;
  underWay = next;
  for (const tell of watchers) tell(ending, ended);
}

/** Runs one thing at a time. `action` never rejects. Without a panel that shows how it ended, `onUnseen` is called. */
export async function runWork(work: Work, action: () => Promise<Ending>, onUnseen: (notice: Outcome) => void) {
  if (underWay) return;
  turnTo(work);
  const ending = await action();
  if (watchers.size === 0 && ending.notice) onUnseen(ending.notice);
  turnTo(undefined, ending);
}

/** Gives what is under way, whichever panel has started it, and calls `onEnd` when it has ended. */
export function useWorkUnderWay(onEnd: (ending: Ending, ended: Work) => void) {
  const take = useEffectEvent(onEnd);
  useEffect(() => watch((ending, ended) => ending && ended && take(ending, ended)), []);
  return useSyncExternalStore(watch, () => underWay);
}
