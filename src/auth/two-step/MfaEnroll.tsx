import { useState } from 'react';
import { LinkButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { LoadingState } from '../../kit/states';
import { copyText } from '../../lib/device/copy-text';
import { withStop } from '../../lib/formats/full-stop';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { useAuth } from '../AuthProvider';
import { AuthenticatorQrCode } from './AuthenticatorQrCode';
import { CheckButton, CodeInput, TrustDevice } from './code-form';
import { confirmEnrollment, type Enrollment, startEnrollment } from './mfa-api';
import { GOOGLE_AUTHENTICATOR, groupSecret, isAuthenticatorLink, onPhone } from './mfa-rules';
import { RecoveryCodes } from './RecoveryCodes';
import { useCheck, useOnceSignedIn } from './use-check';

type Step =
  | { at: 'preparing' }
  | { at: 'failed'; why: string }
  | { at: 'form'; enrollment: Enrollment }
  | { at: 'codes'; codes: string[] };

type MfaEnrollProps = {
  /** Called once verification is on, before the user has saved the recovery codes. */
  onEnrolled?: () => void;
  onDone: () => void;
};

/** Sets up an authenticator app, then hands out the recovery codes. */
export function MfaEnroll({ onEnrolled, onDone }: MfaEnrollProps) {
  const [step, setStep] = useState<Step>({ at: 'preparing' });
  const { getToken } = useAuth();
  const start = (getToken: TokenGetter) =>
    startEnrollment(getToken).then(
      (enrollment) => setStep({ at: 'form', enrollment }),
      (failure) => setStep({ at: 'failed', why: describeApiError(failure) }),
    );
  useOnceSignedIn((_, getToken) => start(getToken));
  function startAgain() {
    if (!getToken) return;
    setStep({ at: 'preparing' });
    void start(getToken);
  }
  if (step.at === 'preparing') return <LoadingState label="Preparing…" />;
  if (step.at === 'failed') return <LoadFailure onRetry={startAgain}>{withStop(step.why)}</LoadFailure>;
  if (step.at === 'codes') return <RecoveryCodes codes={step.codes} onDone={onDone} />;
  const showCodes = (codes: string[]) => {
    setStep({ at: 'codes', codes });
    onEnrolled?.();
  };
  return <EnrollForm enrollment={step.enrollment} onCodes={showCodes} />;
}

type EnrollFormProps = { enrollment: Enrollment; onCodes: (codes: string[]) => void };

function EnrollForm({ enrollment, onCodes }: EnrollFormProps) {
  const { field, code, setCode, busy, error, submit } = useCheck();
  const [trust, setTrust] = useState(true);
  return (
    <form
      aria-label="Set up two-step verification"
      onSubmit={(event) =>
        submit(
          event,
          (userId, getToken) => confirmEnrollment(userId, code, trust, getToken),
          (answer) => onCodes(answer.recovery_codes),
        )
      }
      className="space-y-4"
    >
      <h2 className="pt-2 font-semibold text-base">1. Add Plovrin to an authenticator app</h2>
      <AddToApp {...enrollment} />
      <h2 className="pt-2 font-semibold text-base">2. Enter the code the app shows</h2>
      <CodeInput ref={field} value={code} onChange={setCode} />
      <TrustDevice checked={trust} onChange={setTrust} />
      <CheckButton busy={busy} code={code}>
        Turn on two-step verification
      </CheckButton>
      <FormError>{error}</FormError>
    </form>
  );
}

function AddToApp({ otpauth_uri: link, secret }: Enrollment) {
  const phone = onPhone();
  const [keyShown, setKeyShown] = useState(false);
  return (
    <div className="-mt-2.5 space-y-3 text-ink-2 text-sm">
      <p>
        We recommend Google Authenticator; Microsoft Authenticator, 1Password and other apps that show 6-digit codes
        work too.
      </p>
      {phone ? (
        isAuthenticatorLink(link) && <OpenAuthenticator link={link} />
      ) : (
        <>
          <AuthenticatorQrCode link={link} />
          <p>Scan this with the app on your phone.</p>
        </>
      )}
      {secret && (
        <>
          <LinkButton className="tap" onClick={() => setKeyShown(!keyShown)}>
            {phone ? 'Enter the key by hand' : "Can't scan? Enter the key by hand"}
          </LinkButton>
          {keyShown && (
            <div className="rounded-md bg-press px-3 py-2.5">
              <p>Account: Plovrin · Key (time-based):</p>
              {/* A browser that translates the page could change letters. */}
              <p translate="no" className="mt-1 font-mono text-base text-ink">
                {groupSecret(secret)}
              </p>
              <SecondaryButton size="sm" className="mt-2" onClick={() => void copyText(secret)}>
                Copy key
              </SecondaryButton>
            </div>
          )}
        </>
      )}
    </div>
  );
}

function OpenAuthenticator({ link }: { link: string }) {
  const [pressed, setPressed] = useState(false);
  const store = (href: string, name: string) => (
    <a href={href} target="_blank" rel="noreferrer" className="font-medium text-accent-ink hover:underline">
      {name}
    </a>
  );
  return (
    <>
      <SecondaryButton
        size="lg"
        className="w-full"
        onClick={() => {
          setPressed(true);
          window.location.assign(link);
        }}
      >
        Open in authenticator app
      </SecondaryButton>
      {pressed && (
        <p>
          Nothing opened? Install {store(GOOGLE_AUTHENTICATOR.ios, 'Google Authenticator for iPhone')} or{' '}
          {store(GOOGLE_AUTHENTICATOR.android, 'for Android')}, then come back and tap the button again, or enter the
          key by hand.
        </p>
      )}
    </>
  );
}
