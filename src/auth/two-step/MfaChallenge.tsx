import { useState } from 'react';
import { LinkButton } from '../../kit/Button';
import { FormError, TextField } from '../../kit/fields/Field';
import { LoadingState } from '../../kit/states';
import { CheckButton, CodeInput, TrustDevice, UnusualSignIn } from './code-form';
import { redeemRecoveryCode, verifyCode, verifyTrustedDevice } from './mfa-api';
import { useCheck, useOnceSignedIn } from './use-check';

type MfaChallengeProps = {
  onDone: () => void;
  /** Whether the sign-in is unusual, in which case even a trusted device is asked for a code. */
  risky?: boolean;
};

/** Asks for a code of the authenticator app, unless the device is trusted. */
export function MfaChallenge({ onDone, risky = false }: MfaChallengeProps) {
  const [asking, setAsking] = useState(risky);
  useOnceSignedIn(async (userId, getToken) => {
    if (asking) return;
    if (await verifyTrustedDevice(userId, getToken)) onDone();
    else setAsking(true);
  });
  return asking ? <ChallengeForm onDone={onDone} risky={risky} /> : <LoadingState label="Checking this device…" />;
}

function ChallengeForm({ onDone, risky }: Required<MfaChallengeProps>) {
  const { field, code, setCode, busy, error, setError, submit } = useCheck();
  const [from, setFrom] = useState<'app' | 'recovery'>('app');
  const [trust, setTrust] = useState(true);
  const fromApp = from === 'app';

  return (
    <form
      aria-label="Two-step verification"
      onSubmit={(event) =>
        submit(
          event,
          (userId, getToken) =>
            fromApp ? verifyCode(userId, code, trust, getToken) : redeemRecoveryCode(code, getToken),
          onDone,
        )
      }
      className="space-y-4"
    >
      {risky && <UnusualSignIn />}
      <p className="text-base text-ink-2">
        {fromApp
          ? 'Open your authenticator app and enter the code for Plovrin.'
          : 'Enter one of the recovery codes you saved when you set up two-step verification. Each works once.'}
      </p>
      {fromApp ? (
        <>
          <CodeInput ref={field} value={code} onChange={setCode} />
          <TrustDevice checked={trust} onChange={setTrust} />
        </>
      ) : (
        <TextField
          label="Recovery code"
          ref={field}
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          autoFocus
          required
          value={code}
          onChange={(event) => setCode(event.target.value)}
          className="font-mono"
        />
      )}
      <CheckButton busy={busy} code={code} />
      <FormError>{error}</FormError>
      <LinkButton
        className="tap text-sm"
        disabled={busy}
        onClick={() => {
          setFrom(fromApp ? 'recovery' : 'app');
          setCode('');
          setError(null);
        }}
      >
        {fromApp ? 'Lost your phone? Use a recovery code' : 'Use a code from the app instead'}
      </LinkButton>
    </form>
  );
}
