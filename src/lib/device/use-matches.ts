import { useSyncExternalStore } from 'react';

/** Whether a media query holds now. */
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

/** From here on there is room for a sidebar, a table, a second column. The same width as the style sheet's `md`. */
export const useIsWide = () => useMatches('(min-width: 48rem)');
