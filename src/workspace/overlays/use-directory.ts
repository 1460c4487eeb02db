import { useEffect } from 'react';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import { useHandle, useWorkspace } from '../workspace';

const PAUSE = 3_000;

/** The clients and vendors that a dialog offers. Without a word, one who could not be read would be added again. */
export function useDirectory() {
  const w = useHandle();
  const { state, value } = useWorkspace(({ lists }) => lists.directory);
  useEffect(() => {
    if (state !== 'failed') return;
    showNotice(w, 'The clients and vendors could not be loaded, so none can be chosen yet. Trying again…', 'error');
    const timer = setTimeout(() => reload(w, 'directory'), PAUSE);
    return () => clearTimeout(timer);
  }, [w, state]);
  return value;
}
