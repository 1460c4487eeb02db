import { readStored, writeStored } from '../lib/device/stored';

const ASSISTANT_TUCKED_KEY = 'plovrin.plovAi.tucked';
const ASSISTANT_INTRO_CLOSED_KEY = 'plovrin.plovAi.introClosed';

/** A boolean flag in device storage. When storage refuses a write, the value is kept in memory. */
function storedFlag(key: string) {
  const listeners = new Set<() => void>();
  let unstored: boolean | undefined;
  return {
    read: () => unstored ?? readStored(key) === '1',
    write(isSet: boolean) {
      unstored = writeStored(key, isSet ? '1' : null) ? undefined : isSet;
      for (const changed of listeners) changed();
    },
    /** Subscribers are also told of changes made in other tabs. */
    subscribe(changed: () => void) {
      listeners.add(changed);
      window.addEventListener('storage', changed);
      return () => {
        listeners.delete(changed);
        window.removeEventListener('storage', changed);
      };
    },
  };
}

/** Whether the assistant is tucked away at the window's edge. */
export const tucked = storedFlag(ASSISTANT_TUCKED_KEY);
/** Whether the user has closed the assistant once, after which it no longer opens by itself. */
export const introClosed = storedFlag(ASSISTANT_INTRO_CLOSED_KEY);
