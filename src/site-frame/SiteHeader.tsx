import { useAuth } from '../auth/AuthProvider';
import { buttonClass } from '../kit/Button';
import { isLocalDev, isMobileBuild } from '../lib/build-settings';
import { ADMIN } from './admin-addresses';
import { BrandLink } from './BrandLink';
import { Link, NewTabLink } from './Link';

const ANCHORS = [
  { label: 'How It Works', anchor: '#how-it-works' },
  { label: 'Pricing', anchor: '#pricing' },
  { label: 'Resources', anchor: '#resources' },
];
const LINK = 'tap whitespace-nowrap rounded-sm text-base text-ink-2 transition-colors hover:text-ink';

type SiteHeaderProps = {
  home?: boolean;
  /** The links open in a new tab, because the page below has a form. */
  inNewTab?: boolean;
};

/** The bar on top of the public pages, 56 px high. It needs an `AuthProvider` around it. */
export function SiteHeader({ home = false, inNewTab = false }: SiteHeaderProps) {
  const { me } = useAuth();
  const To = inNewTab ? NewTabLink : Link;
  return (
    <header className="sticky top-0 z-header h-14 shrink-0 border-line border-b bg-panel">
      <div className="mx-auto flex h-full max-w-6xl items-center gap-5 px-4 sm:px-6 md:gap-8">
        <BrandLink priority={home} inNewTab={inNewTab} />
        <nav aria-label="Site" className="flex items-center gap-6 max-md:hidden">
          {ANCHORS.map(({ label, anchor }) =>
            inNewTab ? (
              <NewTabLink key={anchor} to={`/${anchor}`} className={LINK}>
                {label}
              </NewTabLink>
            ) : (
              <a key={anchor} href={home ? anchor : `/${anchor}`} className={LINK}>
                {label}
              </a>
            ),
          )}
          <To to="/blog" className={LINK}>
            Blog
          </To>
          {isLocalDev && (
            <To to="/changelog" className={LINK}>
              Changelog
            </To>
          )}
          {me?.platform_admin === true && (
            <To to={ADMIN.home} className={LINK}>
              Admin
            </To>
          )}
        </nav>
        <To to="/blog" className={`${LINK} ml-auto md:hidden`}>
          Blog
        </To>
        {/* The fixed width keeps the bar still when the sign-in state arrives. */}
        <div className="flex w-30 shrink-0 items-center justify-end gap-5 sm:w-46 md:ml-auto">
          <AccountControl inNewTab={inNewTab} />
        </div>
      </div>
    </header>
  );
}

function AccountControl({ inNewTab }: { inNewTab: boolean }) {
  const { user, loading } = useAuth();
  // The phone app has no tabs, and its workspace is nowhere else.
  const To = inNewTab && !isMobileBuild ? NewTabLink : Link;
  const button = buttonClass('primary', 'md', 'tap w-30');
  if (user) {
    return (
      <To to="/app" className={button}>
        Open App
      </To>
    );
  }
  if (loading) return <span aria-hidden="true" className="h-8 w-30" />;
  return (
    <>
      <To to="/login" className={`${LINK} max-sm:hidden`}>
        Sign In
      </To>
      <To to="/login?mode=signup" className={button}>
        Get Started Free
      </To>
    </>
  );
}
