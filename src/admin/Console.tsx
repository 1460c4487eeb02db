import { Suspense, useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useAuth } from '../auth/AuthProvider';
import { PersonFrame } from '../auth/gate/PersonFrame';
import { late } from '../kit/late';
import { Note } from '../kit/Note';
import { LoadingState } from '../kit/states';
import { useAddress } from '../lib/address-bar';
import { BRAND_NAME } from '../lib/build-settings';
import { isForbidden } from '../lib/requests/api-error';
import { ADMIN } from '../site-frame/admin-addresses';
import { Link } from '../site-frame/Link';
import { AdminShell } from './AdminShell';
import { ConsoleFrame } from './ConsoleFrame';
import { CONSOLE_PAGES, consolePageAt, type PageName } from './console-pages';
import type { ScreenProps } from './screen-props';

const SCREENS = {
  signups: late(async () => (await import('./signups/EarlyAccessSignupsPage')).EarlyAccessSignupsPage),
  issues: late(async () => (await import('./campaigns/NewsletterIssuesPage')).NewsletterIssuesPage),
  issue: late(async () => (await import('./campaigns/NewsletterIssueEditPage')).NewsletterIssueEditPage),
  subscribers: late(async () => (await import('./audience/NewsletterSubscribersPage')).NewsletterSubscribersPage),
  push: late(async () => (await import('./push/AdminPushPage')).AdminPushPage),
  appVersions: late(async () => (await import('./app-versions/AdminAppVersionsPage')).AdminAppVersionsPage),
};

/** Why a page is closed. */
type Reason = 'waiting' | 'signed-out' | 'no-access';

/** The operators' console. A screen's code is fetched only for a platform administrator who is past the two-step gates. */
export function Console() {
  const { pathname } = useLocation();
  const page = consolePageAt(pathname);
  if (!page) return <ToFirstPage />;
  const { section } = CONSOLE_PAGES[page];
  return (
    <PersonFrame
      whileClosed={(view) => (
        <ConsoleFrame section={section}>
          <Closed page={page} reason={view === 'waiting' || view === 'signed-out' ? view : 'no-access'} />
        </ConsoleFrame>
      )}
    >
      <ConsoleFrame section={section}>
        <Gate key={pathname} page={page} />
      </ConsoleFrame>
    </PersonFrame>
  );
}

function ToFirstPage() {
  const navigate = useNavigate();
  const isHydrated = useAddress() !== null;
  useEffect(() => {
    if (isHydrated) void navigate(`${ADMIN.signups}/`, { replace: true });
  }, [isHydrated, navigate]);
  return null;
}

function Gate({ page }: { page: PageName }) {
  const { user, me, getToken } = useAuth();
  const [isRefused, setRefused] = useState(false);
  if (!user) return <Closed page={page} reason="signed-out" />;
  if (isRefused || me?.platform_admin !== true || !getToken) return <Closed page={page} reason="no-access" />;

  const guarded: ScreenProps['guarded'] = (loading) =>
    loading.catch((failure) => {
      if (isForbidden(failure)) setRefused(true);
      throw failure;
    });
  const Screen = SCREENS[page];
  return (
    <Suspense fallback={<Closed page={page} reason="waiting" />}>
      <Screen getToken={getToken} guarded={guarded} />
    </Suspense>
  );
}

const Closed = ({ page, reason }: { page: PageName; reason: Reason }) => (
  <AdminShell {...CONSOLE_PAGES[page].heading}>
    {reason === 'waiting' && <LoadingState label="Loading…" />}
    {reason === 'no-access' && <Note>This page is only available to {BRAND_NAME} platform administrators.</Note>}
    {reason === 'signed-out' && (
      <Note>
        {page === 'signups'
          ? 'Sign in with a platform admin account to view this list.'
          : 'Sign in with a platform admin account.'}{' '}
        <Link to="/login" className="font-medium text-accent-ink underline">
          Sign in
        </Link>
      </Note>
    )}
  </AdminShell>
);
