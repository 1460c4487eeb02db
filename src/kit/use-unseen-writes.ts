import { useEffect, useEffectEvent } from 'react';
import { watchUnseenWrites } from '../lib/requests/write-once';

/** Calls `reload` when a write was reported as one that may have been saved, so that the person can look for it. */
export function useUnseenWrites(reload: () => void) {
  const tell = useEffectEvent(reload);
  useEffect(
    () =>
      watchUnseenWrites((isReachable) => {
        if (isReachable) tell();
      }),
    [],
  );
}
