/*
 * Chooses what an empty notification list shows: a loading state while the feed is arriving, the
 * failure if it could not be loaded, and otherwise the caller's own content.
 */
import type { ReactNode } from 'react';
import { LoadingState } from '../../kit/states';
import { FailedLists, failureOf } from '../lists/FailedLists';
import { isArriving } from '../lists/shown';
import type { ListName } from '../state';
import { useWorkspace } from '../workspace';

const FEED: ListName[] = ['notifications'];

/** Stands in for an empty feed. `children` show only once the feed has loaded successfully. */
export function NoNotices({ children, failureClassName }: { children: ReactNode; failureClassName?: string }) {
  const isWaiting = useWorkspace((state) => isArriving(state, ...FEED));
  const hasFailed = useWorkspace((state) => failureOf(state, FEED) !== undefined);
  // Waiting is tested before failure, so the failure shows only when the feed is not arriving.
  if (isWaiting) return <LoadingState label="Loading notifications…" />;
  return hasFailed ? (
    <FailedLists lists={FEED} title="Notifications could not be loaded" isAlone className={failureClassName} />
  ) : (
    children
  );
}
