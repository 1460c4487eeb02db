import { useInsertionEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { describeApiError } from '../lib/requests/api-error';
import { duringPress } from '../lib/requests/presses';
import { tellRefusal } from './pop-ups/tell';

type SavingOptions = {
  /** Called after a success, unless the screen is gone: a cancelled dialog must not close the one opened since. */
  onDone?: () => void;
  /** Gives the text of `error` for what was thrown. */
  describe?: (failure: unknown) => string;
  /** The screen stays busy after a success, because something else is about to take it away. */
  staysBusy?: boolean;
};

/** The heading of the open dialog, or else of the page. */
function nameOfScreen() {
  const dialog = [...document.querySelectorAll('[aria-modal=true]')].at(-1);
  return (dialog ?? document).querySelector('h1, h2')?.textContent ?? document.title;
}

/**
 * Runs a screen's writes, one at a time, and keeps whether one is under way and why the last one failed. A notice says
 * so when the screen is gone by then.
 *
 *     const { busy, error, save } = useSaving({ onDone: onClose });
 *     const send = () => save(async () => onSaved(await createContact(body, getToken)));
 */
export function useSaving<Button = string>({ onDone, describe = describeApiError, staysBusy }: SavingOptions = {}) {
  const [running, setRunning] = useState<{ button?: Button } | null>(null);
  const [error, setError] = useState<string | null>(null);
  // A second press can come before the screen has been drawn as busy.
  const isLocked = useRef(false);
  const form = useRef({});
  const isMounted = useIsMounted();

  /** Resolves to whether `send` ran and succeeded; never rejects. `button` comes back as `busyWith`. */
  async function save(send: () => unknown, button?: Button) {
    if (isLocked.current) return false;
    const unlock = () => {
      isLocked.current = false;
      setRunning(null);
    };
    isLocked.current = true;
    // Only below an error is a press another try with the same form: without one, its writes are new.
    if (error === null) form.current = {};
    setRunning({ button });
    setError(null);
    const screen = nameOfScreen();
    try {
      await duringPress(form.current, send);
    } catch (failure) {
      const why = describe(failure);
      // What made the server refuse may be shown by now, and have closed this very dialog.
      flushSync(() => {
        setError(why);
        unlock();
      });
      if (!isMounted.current) tellRefusal(screen, why);
      return false;
    }
    if (!staysBusy) unlock();
    if (isMounted.current) onDone?.();
    return true;
  }

  return { busy: running !== null, busyWith: running?.button, error, setError, save };
}
export type Saving<Button = string> = ReturnType<typeof useSaving<Button>>;

/** Whether the component is mounted. An ordinary effect can't tell: it also ends when a screen is only hidden. */
export function useIsMounted() {
  const isMounted = useRef(false);
  useInsertionEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
