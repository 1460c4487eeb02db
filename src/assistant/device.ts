import { readStored, writeStored } from '../lib/device/stored';

/** A boolean flag in device storage. When storage refuses a write, the value is kept in memory. */
function keptYes(key: string) {
  const listeners = new Set<() => void>();
  let refused: boolean | undefined;
  return {
    read: () => refused ?? readStored(key) === '1',
    write(yes: boolean) {
      refused = writeStored(key, yes ? '1' : null) ? undefined : yes;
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
export const tucked = keptYes('plovrin.plovAi.tucked');
/** Whether the user has closed the assistant once, after which it no longer opens by itself. */
export const introClosed = keptYes('plovrin.plovAi.introClosed');
