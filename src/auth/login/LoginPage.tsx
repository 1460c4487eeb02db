import { type ReactNode, Suspense, useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { LinkButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { late } from '../../kit/late';
import { Note } from '../../kit/Note';
import { LoadingState } from '../../kit/states';
import { useAddress } from '../../lib/address-bar';
import { isMobileBuild, SITE_HOST } from '../../lib/build-settings';
import { organizationIdFromSearch } from '../../lib/requests/current-organization';
import { useAuth } from '../AuthProvider';
import { Sheet } from '../Sheet';
import { markSigningUp } from '../signup';
import { safeNextPath } from './next-path';
import { ResetPasswordForm } from './ResetPasswordForm';
import { SignInForm } from './SignInForm';
import { SignInLoadingFallback } from './SignInLoadingFallback';
import { useSignupOffered } from './use-signup-offered';

const SignUpForm = late(async () => (await import('./SignUpForm')).SignUpForm);

/** The height of the sign-in form with the offer to sign up. Without it, the centred logo jumps as they arrive. */
const PLACE = isMobileBuild ? 'mb-auto' : 'my-auto min-h-125';

export function LoginPage() {
  const address = useAddress();
  const back = !isMobileBuild && (
    <a href="/" className="text-ink-3 hover:text-ink">
      ← Back to {SITE_HOST}
    </a>
  );
  return (
    <Sheet home="/" place={PLACE} footer={back}>
      {address && <Login query={address.searchParams} />}
    </Sheet>
  );
}

function Login({ query }: { query: URLSearchParams }) {
  const { configured, loading, user, error } = useAuth();
  const [view, setView] = useState<'sign-in' | 'sign-up' | 'reset'>(
    query.get('mode') === 'signup' ? 'sign-up' : 'sign-in',
  );
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const signupOffered = useSignupOffered();
  const confirmed = query.get('signup') === 'verified';
  useEffect(() => {
    if (confirmed) markSigningUp();
  }, [confirmed]);

  if (!configured) {
    return (
      <Note tone="warning">
        <b>Sign-in is not configured in this environment.</b> Set the sign-in build settings; their names begin with{' '}
        <code className="font-mono">PLOVRIN_SIGN_IN_</code>.
      </Note>
    );
  }
  if (loading) return <SignInLoadingFallback />;

  const alert = error && (
    <div className="mt-4">
      <FormError>{error}</FormError>
    </div>
  );
  if (user) return <SignedIn next={safeNextPath(query.get('next'))}>{alert}</SignedIn>;
  if (view === 'reset') return <ResetPasswordForm email={email} onBack={() => setView('sign-in')} />;
  if (view === 'sign-up' && signupOffered) {
    return (
      <Suspense fallback={<LoadingState label="Loading…" />}>
        <SignUpForm onBack={() => setView('sign-in')}>{alert}</SignUpForm>
      </Suspense>
    );
  }
  return (
    <>
      <SignInForm
        query={query}
        signupOffered={signupOffered}
        email={email}
        onEmail={setEmail}
        password={password}
        onPassword={setPassword}
        onForgotten={() => setView('reset')}
      />
      {alert}
      {signupOffered && (
        <p className="mt-7 text-sm text-ink-2">
          New to Plovrin?{' '}
          <LinkButton className="tap" onClick={() => setView('sign-up')}>
            Create an account
          </LinkButton>
        </p>
      )}
    </>
  );
}

function SignedIn({ next, children }: { next: string; children: ReactNode }) {
  const { user, signOut } = useAuth();
  const navigate = useNavigate();
  useEffect(() => {
    // Only a page load changes the organization.
    if (organizationIdFromSearch(new URL(next, window.location.href).search)) window.location.replace(next);
    else void navigate(next, { replace: true });
  }, [navigate, next]);
  return (
    <div className="text-base text-ink-2 [overflow-wrap:anywhere]">
      <p>
        Signed in as <b className="font-semibold text-ink">{user?.email}</b>. Redirecting…
      </p>
      <LinkButton className="mt-3 text-sm" onClick={() => void signOut()}>
        Sign out
      </LinkButton>
      {children}
    </div>
  );
}
