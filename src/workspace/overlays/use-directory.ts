import { useEffect, useState } from 'react';
import { retryLater } from '../../lib/one-at-a-time';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { useHandle, useWorkspace } from '../workspace';

/** The clients and vendors that a dialog offers. Without a word, one who could not be read would be added again. */
export function useDirectory() {
  const w = useHandle();
  const { state, value } = useWorkspace(({ lists }) => lists.directory);
  const [retry] = useState(() => retryLater(() => reload(w, 'directory')));
  useEffect(() => retry.end, [retry]);
  useEffect(() => {
    if (state !== 'failed') return;
    showNotice(w, 'The clients and vendors could not be loaded, so none can be chosen yet. Trying again…', 'error');
    retry.afterFailure();
  }, [w, state, retry]);
  return value;
}
