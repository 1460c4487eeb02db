import { Activity, type ReactNode, Suspense, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useNavigate } from 'react-router';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { late } from '../../kit/late';
import { LoadingState } from '../../kit/states';
import { useAddress } from '../../lib/address-bar';
import { isApiConfigured } from '../../lib/build-settings';
import { turnPage } from '../../lib/leaving';
import { AuthContext, useAuth } from '../AuthProvider';
import { loginPath } from '../login/next-path';
import { Sheet, SheetTitle } from '../Sheet';
import { isGate, nextView, type View } from './view';

const OwnOrganization = late(async () => (await import('./OwnOrganization')).OwnOrganization);
const TwoStepGate = late(async () => (await import('./TwoStepGate')).TwoStepGate);

type PersonFrameProps = {
  /** Replaces the screens for waiting, a visitor and a missing account. The two-step gates and a failed load stay. */
  whileClosed?: (view: View) => ReactNode;
  children: ReactNode;
};

/** Shows its children only to a user who is signed in, invited and past two-step verification. */
export function PersonFrame(props: PersonFrameProps) {
  const { user } = useAuth();
  // The address is null during hydration, when the output must match the prerendered page, which has no user.
  if (!useAddress()) return props.whileClosed?.('waiting') ?? <Waiting />;
  return <OnePerson key={user?.uid} {...props} />;
}

function OnePerson({ whileClosed, children }: PersonFrameProps) {
  const session = useAuth();
  const [view, setView] = useState<View>('waiting');
  /** The session with which the page was last open. */
  const [openSession, setOpenSession] = useState<typeof session | null>(null);
  const next = nextView(session, view, isApiConfigured);
  if (next !== view) setView(next);
  if (next === 'open' && !session.meLoading && session !== openSession) setOpenSession(session);

  // Hiding the page loses the focus, so it is saved and restored when the page shows again.
  const lastFocus = useRef<Element>(null);
  const isOpen = next === 'open';
  useLayoutEffect(() => {
    if (!isOpen) return;
    if (lastFocus.current instanceof HTMLElement) lastFocus.current.focus();
    return () => {
      lastFocus.current = document.activeElement;
    };
  }, [isOpen]);

  const passed = () => {
    setView('waiting');
    session.reloadMe();
  };
  function closedPage() {
    if (next === 'open') return null;
    if (whileClosed && !isGate(next) && next !== 'failed') return whileClosed(next);
    return <ClosedPage view={next} onPassed={passed} />;
  }
  return (
    <>
      {closedPage()}
      {/* The page stays mounted with its last session while hidden, so that typed text survives a check. */}
      {openSession && (
        <Activity mode={isOpen ? 'visible' : 'hidden'}>
          <AuthContext value={openSession}>{children}</AuthContext>
        </Activity>
      )}
    </>
  );
}

/** The screen that stands in place of the page. */
function ClosedPage({ view, onPassed }: { view: Exclude<View, 'open'>; onPassed: () => void }) {
  const { user, meError, error, reloadMe, signOut } = useAuth();
  const signOutButton = <SecondaryButton onClick={() => turnPage(() => void signOut())}>Sign out</SecondaryButton>;
  const signOutError = error && (
    <div className="mt-4">
      <FormError>{error}</FormError>
    </div>
  );
  if (view === 'waiting') return <Waiting />;
  if (view === 'signed-out') return <ToLogin />;
  if (isGate(view)) {
    return (
      <Sheet footer={signOutButton}>
        <Suspense fallback={<LoadingState label="Loading…" />}>
          <TwoStepGate view={view} onPassed={onPassed} />
        </Suspense>
        {signOutError}
      </Sheet>
    );
  }
  const [title, text] =
    view === 'not-invited'
      ? ['You have no access yet', `Ask the person who runs your organization to invite ${user?.email ?? 'you'}.`]
      : ["Your account couldn't be loaded", meError];
  return (
    <Sheet>
      <SheetTitle title={title}>{text}</SheetTitle>
      <div className="mt-6 flex flex-wrap gap-2">
        <PrimaryButton onClick={reloadMe}>Try again</PrimaryButton>
        <Suspense>{view === 'not-invited' && <OwnOrganization />}</Suspense>
        {signOutButton}
      </div>
      {signOutError}
    </Sheet>
  );
}

export const Waiting = () => (
  <div className="grid min-h-dvh place-items-center">
    <LoadingState label="Opening your workspace…" />
  </div>
);

function ToLogin() {
  const navigate = useNavigate();
  useEffect(() => void navigate(loginPath(window.location), { replace: true }), [navigate]);
  return <Waiting />;
}
