import { LoadFailure } from '../../kit/LoadFailure';
import { FailedState } from '../../kit/states';
import type { ListName, State } from '../state';
import { useHandle, useWorkspace } from '../workspace';
import { reload } from './loader';

/** The error message of the first of these lists that failed to load, or undefined if none failed. */
export function failureOf({ lists }: State, names: ListName[]): string | undefined {
  for (const name of names) {
    const list = lists[name];
    if (list.state === 'failed') return list.why;
  }
}

type FailedListsProps = {
  lists: ListName[];
  title: string;
  /** The failure takes the place of the content. Otherwise it is one line beside what did load. */
  isAlone?: boolean;
  className?: string;
};

/** Shows a load error, so that a failed list is not mistaken for an empty one. */
export function FailedLists({ lists, title, isAlone, className }: FailedListsProps) {
  const w = useHandle();
  const why = useWorkspace((state) => failureOf(state, lists));
  const retry = () => reload(w, ...lists.filter((name) => w.getState().lists[name].state === 'failed'));
  if (!why) return null;
  return (
    <div className={className}>
      {isAlone ? (
        <FailedState title={title} why={why} onRetry={retry} />
      ) : (
        <LoadFailure onRetry={retry}>
          {title}. {why}
        </LoadFailure>
      )}
    </div>
  );
}
