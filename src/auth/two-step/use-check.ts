import { type SubmitEvent, useEffect, useRef, useState } from 'react';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { useAuth } from '../AuthProvider';

type Request<T> = (userId: string, getToken: TokenGetter) => Promise<T>;

/** Starts a request once in the life of a screen. Effects run again after the screen was hidden: a second key or e-mail would make the first one worthless. */
export function useOnceSignedIn(start: Request<void>) {
  const { user, getToken } = useAuth();
  const started = useRef(false);
  useEffect(() => {
    if (started.current || !user || !getToken) return;
    started.current = true;
    void start(user.uid, getToken);
  });
}

/** The form around one code. What was typed outlives a failure, selected to be typed over. */
export function useCheck() {
  const { user, getToken } = useAuth();
  const field = useRef<HTMLInputElement>(null);
  const [code, setCode] = useState('');
  const [busy, setBusy] = useState(false);
  const [error, setError] = useState('');

  // On a small screen it may lie below the fold, or under the keyboard.
  useEffect(() => {
    if (error) field.current?.form?.querySelector('[role=alert]')?.scrollIntoView({ block: 'nearest' });
  }, [error]);

  async function submit<T>(event: SubmitEvent, request: Request<T>, onPassed: (answer: T) => void) {
    event.preventDefault();
    if (!user || !getToken) return;
    setBusy(true);
    setError('');
    try {
      // Stays busy afterwards: what comes next takes the form away.
      onPassed(await request(user.uid, getToken));
    } catch (failure) {
      setError(describeApiError(failure));
      setBusy(false);
      field.current?.focus();
      field.current?.select();
    }
  }

  return { field, code, setCode, busy, error, setError, submit };
}
