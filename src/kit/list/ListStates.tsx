import type { ReactNode } from 'react';
import { EmptyState, FailedState, LoadingState } from '../states';

export type ListLoad = 'loading' | 'ready' | { failed: string; onRetry: () => void };

type ListStatesProps = {
  load: ListLoad;
  /** The plural noun of the records, such as "projects". */
  noun: string;
  isEmpty: boolean;
  /** Says what will appear in the empty list. */
  emptyDetail: string;
  children: ReactNode;
};

/** Shows a list, or why it has no rows. Rows that have loaded stay visible after a failure. */
export function ListStates({ load, noun, isEmpty, emptyDetail, children }: ListStatesProps) {
  if (load === 'loading') return <LoadingState label={`Loading ${noun}…`} />;
  if (!isEmpty) return children;
  if (load === 'ready') return <EmptyState title={`No ${noun} yet`} detail={emptyDetail} />;
  return <FailedState title={`The ${noun} could not be loaded`} why={load.failed} onRetry={load.onRetry} />;
}
