import { useEffect, useState } from 'react';
import { SecondaryButton } from '../../kit/Button';
import { LoadingState } from '../../kit/states';

export const SignInLoadingFallback = () => (
  <div className="text-center">
    <LoadingState label="Loading…" />
    <SlowSignIn />
  </div>
);

/** Shows advice after three seconds, because some in-app browsers never finish loading the sign-in. */
export function SlowSignIn() {
  const [slow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), 3000);
    return () => clearTimeout(timer);
  }, []);
  return (
    slow && (
      <div role="status" className="text-sm text-ink-2">
        <p>Still loading sign-in. If you opened this from Gmail, try Safari or Chrome, or reload.</p>
        <SecondaryButton className="mt-4" onClick={() => window.location.reload()}>
          Reload
        </SecondaryButton>
      </div>
    )
  );
}
