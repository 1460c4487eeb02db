import type { ReactNode } from 'react';

/**
 * The banners at the foot of the window, one above the other. The last piece of a page: they take up room at its end,
 * so that whatever they cover can be scrolled clear of them.
 */
export const BottomBanners = ({ children }: { children: ReactNode }) => (
  <div className="pointer-events-none sticky bottom-4 z-popover mx-auto flex w-[calc(100%-2rem)] max-w-140 flex-col gap-2 not-empty:mb-4 *:pointer-events-auto">
    {children}
  </div>
);

export const bannerClass =
  'flex flex-wrap items-center gap-x-3 gap-y-2 rounded-lg border px-4 py-3 text-ink text-sm shadow-menu animate-pop';
