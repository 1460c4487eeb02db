import { useSyncExternalStore } from 'react';

/** Whether a media query currently matches. */
export const useMatches = (query: string): boolean =>
  useSyncExternalStore(
    (changed) => {
      const media = window.matchMedia(query);
      media.addEventListener('change', changed);
      return () => media.removeEventListener('change', changed);
    },
    () => window.matchMedia(query).matches,
    () => false,
  );

/** Whether the window is wide enough for a sidebar or a table. The width equals the `md` breakpoint. */
export const useIsWide = () => useMatches('(min-width: 48rem)');
