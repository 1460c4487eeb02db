import type { ReactNode } from 'react';
import { useLocation } from 'react-router';
import { buttonClass } from '../kit/Button';
import { PlovrinLogo } from '../kit/PlovrinLogo';
import { ConfirmHost } from '../kit/pop-ups/ConfirmHost';
import { BRAND_NAME } from '../lib/build-settings';
import { ADMIN } from '../site-frame/admin-addresses';
import { Link } from '../site-frame/Link';
import { ADMIN_NAV, isNavItemActive, NEWSLETTER_SECTIONS } from './console-pages';

const PUBLIC_SIGNUP = { href: '/newsletter/', target: '_blank', rel: 'noreferrer' };

/** On a phone, the last pills lie beyond the edge of their row. */
function reveal(pill: HTMLElement | null) {
  if (pill?.parentElement) pill.parentElement.scrollLeft = pill.offsetLeft - pill.offsetWidth;
}

/** The console's header and navigation. They stay mounted from page to page, so that the focus stays too. */
export function ConsoleFrame({ section, children }: { section: string; children: ReactNode }) {
  const { pathname } = useLocation();
  const isNewsletter = NEWSLETTER_SECTIONS.includes(section);
  const linkTo = (item: Parameters<typeof isNavItemActive>[0]) => ({
    to: item.href,
    'aria-current': isNavItemActive(item, section, pathname) ? ('page' as const) : undefined,
  });
  return (
    <div className="min-h-dvh bg-panel text-ink text-sm">
      <header className="sticky top-0 z-header flex h-14 items-center gap-2 border-line border-b bg-panel px-4 md:px-5">
        <Link to={ADMIN.home} className="tap mr-auto flex items-center gap-2.5 rounded-md font-semibold text-base">
          <PlovrinLogo size="md" alt="" />
          <span>
            {BRAND_NAME} <span className="font-normal text-ink-3">Admin</span>
          </span>
        </Link>
        {isNewsletter && (
          <a {...PUBLIC_SIGNUP} className={buttonClass('ghost', 'md', 'max-sm:hidden')}>
            Public signup
          </a>
        )}
        <Link to="/app" className={buttonClass('secondary')}>
          Open app
        </Link>
      </header>
      <div className="md:flex">
        <aside className="sticky top-14 flex h-[calc(100dvh-3.5rem)] w-56 shrink-0 flex-col gap-5 overflow-y-auto border-line border-r bg-sunken px-2 py-5 max-md:hidden">
          <nav aria-label="Admin" className="grid gap-5">
            {ADMIN_NAV.map(({ group, items }) => (
              <div key={group} className="grid gap-0.5">
                <p className="caps px-3 pb-1 text-ink-3">{group}</p>
                {items.map((item) => (
                  <Link
                    key={item.id}
                    {...linkTo(item)}
                    className="rounded-md px-3 py-1.5 font-medium transition-colors hover:bg-press aria-[current]:bg-accent-soft aria-[current]:text-accent-ink"
                  >
                    {item.label} <span className="block font-normal text-ink-2 text-xs">{item.hint}</span>
                  </Link>
                ))}
              </div>
            ))}
          </nav>
          {isNewsletter && (
            <div className="mt-auto px-3">
              <p className="caps pb-1 text-ink-3">Grow</p>
              <a {...PUBLIC_SIGNUP} className="font-medium text-accent-ink hover:underline">
                Open signup page
              </a>
            </div>
          )}
        </aside>
        <nav aria-label="Admin" className="no-scrollbar flex gap-1.5 overflow-x-auto px-4 pt-3 pb-1 md:hidden">
          {ADMIN_NAV.flatMap(({ items }) => items).map((item) => (
            <Link
              key={item.id}
              {...linkTo(item)}
              ref={item.id === section ? reveal : undefined}
              className="flex h-8 shrink-0 items-center rounded-full border border-edge px-3 font-medium text-ink-2 text-xs aria-[current]:border-invert aria-[current]:bg-invert aria-[current]:text-on-invert"
            >
              {item.label}
            </Link>
          ))}
        </nav>
        <main className="min-w-0 flex-1">{children}</main>
      </div>
      <ConfirmHost />
    </div>
  );
}
