import type { ReactNode } from 'react';
import { PlovrinLogo } from '../kit/PlovrinLogo';
import { BRAND_NAME } from '../lib/build-settings';

/** The logo as a faint background decoration. */
const Watermark = () => (
  <svg
    viewBox="11 11 42 43"
    aria-hidden="true"
    className="pointer-events-none absolute -right-12 bottom-0 hidden h-[48%] fill-sunken lg:block"
  >
    <path d="M11 54V27.5A16.5 16.5 0 0 1 27.5 11c10.3 0 17.4 7.2 25.4 15.4H32.4a5 5 0 1 0 0 2.2h20.5C44.9 36.8 37.8 44 27.5 44c-1.9 0-3.8-.3-5.5-.9V54Z" />
  </svg>
);

type SheetProps = {
  children: ReactNode;
  footer?: ReactNode;
  /** Where the content stands in the height of the page. */
  place?: string;
  /** The URL that the logo links to. */
  home?: string;
};

/** A full page with one narrow column, for sign-in, two-step checks and other screens outside the workspace. */
export const Sheet = ({ children, footer, place = 'my-auto', home }: SheetProps) => {
  const brand = (
    <>
      <PlovrinLogo size="md" alt="" priority />
      {BRAND_NAME}
    </>
  );
  const brandClass = 'flex w-fit items-center gap-2.5 text-lg font-semibold';
  return (
    <div className="flex min-h-dvh bg-rail md:p-2">
      {/* The footer's room is kept: a browser that paints before it has read the footer would move the centred content. */}
      <div
        className={`relative flex w-full flex-col overflow-clip bg-canvas md:rounded-lg md:ring-1 md:ring-rail-line ${footer ? 'pb-13.5' : ''}`}
      >
        <Watermark />
        <main
          className={`relative mx-auto w-full max-w-98 px-4 pt-[max(2.5rem,env(safe-area-inset-top))] pb-10 ${place}`}
        >
          {home ? (
            <a href={home} className={brandClass}>
              {brand}
            </a>
          ) : (
            <p className={brandClass}>{brand}</p>
          )}
          <div className="mt-10">{children}</div>
        </main>
        {footer && <footer className="absolute inset-x-0 bottom-9 text-center text-xs">{footer}</footer>}
      </div>
    </div>
  );
};

/** The heading of a sheet and the sentence below it. */
export const SheetTitle = ({ title, children }: { title: string; children?: ReactNode }) => (
  <>
    <h1 className="text-2xl font-semibold">{title}</h1>
    {children && <p className="mt-2 text-base text-ink-2 [overflow-wrap:anywhere]">{children}</p>}
  </>
);
