import type { ReactNode } from 'react';
import { PageLoading } from '../../site-frame/TokenPage';

/** Makes a button of the bar high enough for a finger. */
export const BAR_BUTTON = 'max-sm:h-10';

type SigningBarProps = { title?: string | null; actions: ReactNode; children?: ReactNode; error?: ReactNode };

/** Keeps the bar's height in a style property of its parent, so that the document bar can stick right below it. */
function publishHeight(bar: HTMLElement | null) {
  if (!bar) return;
  const observer = new ResizeObserver(() => {
    bar.parentElement?.style.setProperty('--sign-bar-h', `${bar.getBoundingClientRect().height}px`);
  });
  observer.observe(bar);
  return () => observer.disconnect();
}

/** The title and the main buttons. On a phone the bar stays on top, and the error with it. */
export const SigningBar = ({ title, actions, children, error }: SigningBarProps) => (
  <div ref={publishHeight} className="top-0 z-header shrink-0 border-line border-b bg-panel max-sm:not-low:sticky">
    <div className="grid grid-cols-[minmax(0,1fr)_auto] items-center gap-x-3 px-4 py-2 sm:gap-x-8 sm:px-6 sm:py-3">
      <h1
        tabIndex={-1}
        className="line-clamp-2 font-semibold text-base max-sm:leading-5 outline-none [overflow-wrap:anywhere] sm:text-lg lg:text-xl"
      >
        {title || 'Sign documents'}
      </h1>
      <div className="flex gap-2">{actions}</div>
      {children && <div className="col-span-2 mt-1.5 sm:col-span-1 sm:mt-0.5">{children}</div>}
    </div>
    {error}
  </div>
);

export const LoadingDocuments = () => (
  <div className="flex flex-1 bg-sunken">
    <PageLoading label="Loading documents…" />
  </div>
);

/** The line of the progress. It has its height before anything is known, or the documents would jump. */
export const ProgressRow = ({ children }: { children?: ReactNode }) => (
  <div className="flex min-h-8 items-center gap-3 max-sm:justify-between">{children}</div>
);
