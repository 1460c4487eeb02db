import { readStored, writeStored } from '../lib/device/stored';

/** A yes that the device keeps. Where it refuses to, the page remembers. */
function keptYes(key: string) {
  const listeners = new Set<() => void>();
  let refused: boolean | undefined;
  return {
    read: () => refused ?? readStored(key) === '1',
    write(yes: boolean) {
      refused = writeStored(key, yes ? '1' : null) ? undefined : yes;
      for (const changed of listeners) changed();
    },
    /** Also tells what other tabs change. */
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

/** The assistant rests at the window's edge. */
export const tucked = keptYes('plovrin.plovAi.tucked');
/** The person has met the assistant: it does not open by itself any more. */
export const introClosed = keptYes('plovrin.plovAi.introClosed');
