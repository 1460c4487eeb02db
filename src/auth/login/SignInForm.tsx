import type { SubmitEvent } from 'react';
import { LinkButton, SubmitButton } from '../../kit/Button';
import { Note } from '../../kit/Note';
import { useSaving } from '../../kit/use-saving';
import { SUPPORT_EMAIL } from '../../lib/build-settings';
import { useAuth } from '../AuthProvider';
import { SheetTitle } from '../Sheet';
import { EmailField, PasswordField } from './fields';
import { SlowSignIn } from './SignInLoadingFallback';

/** The message that explains why the user was sent to the login page. The first matching parameter wins. */
function reason(query: URLSearchParams) {
  if (query.get('deleted') === '1') {
    const text = `Your account has been deleted. It will be removed permanently in 7 days. To restore it before then, email ${SUPPORT_EMAIL} from the address you registered with.`;
    return { tone: 'neutral', text } as const;
  }
  if (query.get('changed') === '1') {
    return { tone: 'success', text: 'Your password was changed. Sign in with your new password.' } as const;
  }
  if (query.get('expired') === '1') {
    return { tone: 'warning', text: 'Your session has ended. Please sign in again.' } as const;
  }
  if (query.get('signup') === 'verified') {
    const text = 'Your email is confirmed. Sign in with the password you chose to finish creating your account.';
    return { tone: 'success', text } as const;
  }
}

type SignInFormProps = {
  query: URLSearchParams;
  signupOffered: boolean;
  email: string;
  onEmail: (email: string) => void;
  password: string;
  onPassword: (password: string) => void;
  onForgotten: () => void;
};

export function SignInForm({
  query,
  signupOffered,
  email,
  onEmail,
  password,
  onPassword,
  onForgotten,
}: SignInFormProps) {
  const { signInWithPassword } = useAuth();
  const { busy, save } = useSaving();
  const banner = reason(query);

  function submit(event: SubmitEvent) {
    event.preventDefault();
    void save(() => signInWithPassword(email, password));
  }

  return (
    <>
      <SheetTitle title="Sign in">
        {!banner &&
          (signupOffered
            ? 'Use your email and password, or the ones from your invitation.'
            : 'Plovrin is invite-only. Use the email and password from your invitation.')}
      </SheetTitle>
      {banner && (
        <div className="mt-4">
          <Note tone={banner.tone}>{banner.text}</Note>
        </div>
      )}
      <form onSubmit={submit} className="mt-6 space-y-4">
        <EmailField autoFocus value={email} onText={onEmail} />
        <div className="relative">
          <PasswordField kind="current" value={password} onText={onPassword} />
          {/* This link comes after the field, so that Tab goes from the e-mail straight to the password. */}
          <LinkButton className="absolute -top-1.5 right-0 py-1.5 text-xs" onClick={onForgotten}>
            Forgot password?
          </LinkButton>
        </div>
        <SubmitButton size="lg" className="mt-1 w-full" busy={busy} disabled={!email.trim() || !password}>
          {busy ? 'Signing in…' : 'Sign in'}
        </SubmitButton>
        {busy && <SlowSignIn />}
      </form>
    </>
  );
}
