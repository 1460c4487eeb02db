import { type ReactNode, type SubmitEvent, useEffect, useState } from 'react';
import { LinkButton, SecondaryButton, SubmitButton } from '../../kit/Button';
import { FormError, TextField } from '../../kit/fields/Field';
import { takeFocus } from '../../kit/focus';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { useAuth } from '../AuthProvider';
import { SheetTitle } from '../Sheet';
import { markSigningUp, passwordProblem, resendSignup, signUp } from '../signup';
import { EmailField, PasswordField } from './fields';

/** Gets Google's pop-up ready, because Safari blocks a pop-up that opens only after a download. */
const preparePopUp = () => void import('../google-pop-up').catch(() => {});

/** `children` are rendered between the form and its footer. */
export function SignUpForm({ onBack, children }: { onBack: () => void; children?: ReactNode }) {
  const { signInWithGoogle } = useAuth();
  const [name, setName] = useState('');
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const { busy, error, setError, save } = useSaving();
  const [sentTo, setSentTo] = useState('');

  useEffect(preparePopUp, []);
  useUnsaved(!busy && !sentTo && name + confirmation !== '');

  if (sentTo) return <CheckYourEmail email={sentTo} onBack={onBack} />;

  function submit(event: SubmitEvent) {
    event.preventDefault();
    const problem = passwordProblem(password, confirmation);
    if (problem) return setError(problem);
    void save(async () => {
      await signUp(email, password, name);
      setSentTo(email.trim());
    });
  }

  return (
    <>
      <SheetTitle title="Create your account">
        You'll get your own organization and can invite your team from it.
      </SheetTitle>
      <SecondaryButton
        size="lg"
        className="mt-6 w-full"
        onClick={() => {
          markSigningUp();
          void signInWithGoogle();
        }}
      >
        Continue with Google
      </SecondaryButton>
      <p className="my-5 flex items-center gap-3 text-xs text-ink-3 before:flex-1 before:border-line before:border-t after:flex-1 after:border-line after:border-t">
        or with your email
      </p>
      <form onSubmit={submit} className="space-y-4">
        <TextField
          label="Your name"
          autoFocus
          autoComplete="name"
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
        <EmailField value={email} onText={setEmail} />
        <PasswordField kind="new" hint="At least 8 characters." value={password} onText={setPassword} />
        <PasswordField kind="new" label="Confirm password" value={confirmation} onText={setConfirmation} />
        <SubmitButton
          size="lg"
          className="mt-1 w-full"
          busy={busy}
          disabled={!email.trim() || !password || !confirmation}
        >
          {busy ? 'Creating…' : 'Create account'}
        </SubmitButton>
        <FormError>{error}</FormError>
      </form>
      {children}
      <p className="mt-7 text-sm text-ink-2">
        Already have an account?{' '}
        <LinkButton className="tap" onClick={onBack}>
          Sign in
        </LinkButton>
      </p>
    </>
  );
}

function CheckYourEmail({ email, onBack }: { email: string; onBack: () => void }) {
  const [isSentAgain, setIsSentAgain] = useState(false);
  const { busy, error, save } = useSaving({ onDone: () => setIsSentAgain(true) });
  const label = isSentAgain ? 'Sent again. Send once more' : "Didn't get it? Send it again";
  return (
    <>
      <div ref={takeFocus} role="status" tabIndex={-1} className="outline-none">
        <SheetTitle title="Check your email">
          We sent a link to <b className="font-semibold text-ink">{email}</b>. Click it to confirm your address, then
          sign in with the password you chose to finish creating your account.
        </SheetTitle>
      </div>
      <div className="mt-5 flex flex-col items-start gap-3 text-sm">
        <LinkButton className="tap" disabled={busy} onClick={() => save(() => resendSignup(email))}>
          {busy ? 'Sending…' : label}
        </LinkButton>
        <FormError>{error}</FormError>
        <LinkButton className="tap mt-2" onClick={onBack}>
          ← Back to sign in
        </LinkButton>
      </div>
    </>
  );
}
