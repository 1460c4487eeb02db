import { type SubmitEvent, useEffect, useRef, useState } from 'react';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { useAuth } from '../AuthProvider';

type Request<T> = (userId: string, getToken: TokenGetter) => Promise<T>;

/**
 * Starts a request once per mount. Effects run again after a screen was hidden, and a second secret or e-mailed code
 * would invalidate the first.
 */
export function useOnceSignedIn(start: Request<void>) {
  const { user, getToken } = useAuth();
  const started = useRef(false);
  useEffect(() => {
    if (started.current || !user || !getToken) return;
    started.current = true;
    void start(user.uid, getToken);
  });
}

/** The state of a form that checks one code. After a failure the code stays, selected so that typing replaces it. */
export function useCheck() {
  const { user, getToken } = useAuth();
  const field = useRef<HTMLInputElement>(null);
  const [code, setCode] = useState('');
  const { busy, error, setError, save } = useSaving({ staysBusy: true });

  // On a small screen the error may be below the fold or under the keyboard.
  useEffect(() => {
    if (error) field.current?.form?.querySelector('[role=alert]')?.scrollIntoView({ block: 'nearest' });
  }, [error]);

  async function submit<T>(event: SubmitEvent, request: Request<T>, onPassed: (answer: T) => void) {
    event.preventDefault();
    if (!user || !getToken) return;
    if (await save(async () => onPassed(await request(user.uid, getToken)))) return;
    field.current?.focus();
    field.current?.select();
  }

  return { field, code, setCode, busy, error, setError, submit };
}
