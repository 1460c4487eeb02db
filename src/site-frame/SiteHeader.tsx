import { useAuth } from '../auth/AuthProvider';
import { buttonClass } from '../kit/Button';
import { isLocalDev } from '../lib/build-settings';
import { ADMIN } from './admin-addresses';
import { BrandLink } from './BrandLink';
import { Link } from './Link';

const ANCHORS = [
  { label: 'How It Works', anchor: '#how-it-works' },
  { label: 'Pricing', anchor: '#pricing' },
  { label: 'Resources', anchor: '#resources' },
];
const LINK = 'tap whitespace-nowrap rounded-sm text-base text-ink-2 transition-colors hover:text-ink';

/** The bar on top of the public pages, 56 px high. It needs an `AuthProvider` around it. */
export function SiteHeader({ home = false }: { home?: boolean }) {
  const { me } = useAuth();
  return (
    <header className="sticky top-0 z-header h-14 shrink-0 border-line border-b bg-panel/95">
      <div className="mx-auto flex h-full max-w-6xl items-center gap-5 px-4 sm:px-6 md:gap-8">
        <BrandLink priority={home} />
        <nav aria-label="Site" className="flex items-center gap-6 max-md:hidden">
          {ANCHORS.map(({ label, anchor }) => (
            <a key={anchor} href={home ? anchor : `/${anchor}`} className={LINK}>
              {label}
            </a>
          ))}
          <Link to="/blog" className={LINK}>
            Blog
          </Link>
          {isLocalDev && (
            <Link to="/changelog" className={LINK}>
              Changelog
            </Link>
          )}
          {me?.platform_admin === true && (
            <Link to={ADMIN.home} className={LINK}>
              Admin
            </Link>
          )}
        </nav>
        <Link to="/blog" className={`${LINK} ml-auto md:hidden`}>
          Blog
        </Link>
        {/* The fixed width keeps the bar still when the sign-in state arrives. */}
        <div className="flex w-30 shrink-0 items-center justify-end gap-5 sm:w-46 md:ml-auto">
          <AccountControl />
        </div>
      </div>
    </header>
  );
}

function AccountControl() {
  const { user, loading } = useAuth();
  const button = buttonClass('primary', 'md', 'tap w-30');
  if (user) {
    return (
      <Link to="/app" className={button}>
        Open App
      </Link>
    );
  }
  if (loading) return <span aria-hidden="true" className="h-8 w-30" />;
  return (
    <>
      <Link to="/login" className={`${LINK} max-sm:hidden`}>
        Sign In
      </Link>
      <Link to="/login?mode=signup" className={button}>
        Get Started Free
      </Link>
    </>
  );
}
