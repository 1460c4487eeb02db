import { useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { useSaving } from '../../kit/use-saving';
import { useAuth } from '../AuthProvider';
import { CheckButton, CodeInput, UnusualSignIn } from './code-form';
import { sendSignInCode, verifySignInCode } from './mfa-api';
import { useCheck, useOnceSignedIn } from './use-check';

/** Confirms an unusual sign-in with a code sent by e-mail. */
export function SignInCheck({ onDone }: { onDone: () => void }) {
  const { user, getToken } = useAuth();
  const { field, code, setCode, busy, error, setError, submit } = useCheck();
  const [everSent, setEverSent] = useState(false);
  const mail = useSaving({ onDone: () => setEverSent(true) });
  useOnceSignedIn(async (_, getToken) => void mail.save(() => sendSignInCode(getToken)));

  function sendAgain() {
    if (!getToken) return;
    setError(null);
    field.current?.focus();
    void mail.save(() => sendSignInCode(getToken));
  }

  return (
    <form
      aria-label="Confirm it's you"
      onSubmit={(event) => submit(event, (_, getToken) => verifySignInCode(code, getToken), onDone)}
      className="space-y-4"
    >
      <UnusualSignIn />
      <p className="text-base text-ink-2">Enter the 6-digit code we emailed you. It works for 15 minutes.</p>
      <CodeInput label="Code from the email" ref={field} value={code} onChange={setCode} />
      <CheckButton busy={busy} code={code} />
      {/* It is there from the start, or its text would not be read out. Empty, it takes no room. */}
      <p role="status" className="text-ink-2 text-sm [overflow-wrap:anywhere] empty:mb-0">
        {everSent && !mail.busy && !mail.error && `We sent a code to ${user?.email || 'your email'}.`}
      </p>
      <FormError>{error ?? mail.error}</FormError>
      <LinkButton className="tap text-sm" disabled={mail.busy} onClick={sendAgain}>
        {everSent ? 'Send a new code' : 'Send the code'}
      </LinkButton>
      <p className="text-ink-3 text-xs">Not you? Someone may know your password: sign out and change it.</p>
    </form>
  );
}
