import { LinkButton } from '../../kit/Button';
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

type FailedListsProps = { lists: ListName[]; title: string };

/** Shows a load error, so that a failed list is not mistaken for an empty one. */
export function FailedLists({ lists, title }: FailedListsProps) {
  const w = useHandle();
  const why = useWorkspace((state) => failureOf(state, lists));
  const retry = () => reload(w, ...lists.filter((name) => w.getState().lists[name].state === 'failed'));
  return (
    why && (
      <div
        role="alert"
        className="m-2 flex items-baseline gap-4 rounded-md bg-danger-soft px-3 py-2 text-danger text-sm [overflow-wrap:anywhere]"
      >
        <p className="min-w-0 flex-1">
          {title}. {why}
        </p>
        <LinkButton onClick={retry} className="tap shrink-0">
          Try again
        </LinkButton>
      </div>
    )
  );
}
