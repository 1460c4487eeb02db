import { useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { useAuth } from '../AuthProvider';
import { SheetTitle } from '../Sheet';
import { CheckButton, CodeInput, UnusualSignIn } from './code-form';
import { sendSignInCode, verifySignInCode } from './mfa-api';
import { useCheck, useOnceSignedIn } from './use-check';

/** Confirms an unusual sign-in with a code sent by e-mail. */
export function SignInCheck({ onDone }: { onDone: () => void }) {
  const { user, getToken } = useAuth();
  const { field, code, setCode, busy, error, setError, submit } = useCheck();
  const [mail, setMail] = useState<'sending' | 'sent' | 'failed'>('sending');
  const [everSent, setEverSent] = useState(false);

  async function send(getToken: TokenGetter) {
    try {
      await sendSignInCode(getToken);
      setMail('sent');
      setEverSent(true);
    } catch (failure) {
      setMail('failed');
      setError(describeApiError(failure));
    }
  }
  useOnceSignedIn((_, getToken) => send(getToken));

  function sendAgain() {
    if (!getToken) return;
    setMail('sending');
    setError('');
    field.current?.focus();
    void send(getToken);
  }

  return (
    <form
      aria-label="Confirm it's you"
      onSubmit={(event) => submit(event, (_, getToken) => verifySignInCode(code, getToken), onDone)}
      className="space-y-4"
    >
      <SheetTitle title="Confirm it's you" />
      <UnusualSignIn />
      <p className="text-base text-ink-2">Enter the 6-digit code we emailed you. It works for 15 minutes.</p>
      <CodeInput label="Code from the email" ref={field} value={code} onChange={setCode} />
      <CheckButton busy={busy} code={code} />
      {mail === 'sent' && (
        <p role="status" className="text-ink-2 text-sm [overflow-wrap:anywhere]">
          We sent a code to {user?.email || 'your email'}.
        </p>
      )}
      <FormError>{error}</FormError>
      <LinkButton className="tap text-sm" disabled={mail === 'sending'} onClick={sendAgain}>
        {everSent ? 'Send a new code' : 'Send the code'}
      </LinkButton>
      <p className="text-ink-3 text-xs">Not you? Someone may know your password: sign out and change it.</p>
    </form>
  );
}
