import { useLayoutEffect } from 'react';
import { readStored } from './stored';

export const THEME_KEY = 'plovrin.theme';
export type Theme = 'light' | 'dark';

/** Runs in the head of every page: a dark workspace must not flash light. All other pages are always light. */
export const THEME_SCRIPT = `try{if(/^\\/app(\\/|$)/.test(location.pathname)&&localStorage.getItem('${THEME_KEY}')==='dark')document.documentElement.dataset.theme='dark'}catch{}`;

export const readTheme = (): Theme => (readStored(THEME_KEY) === 'dark' ? 'dark' : 'light');

/** Dresses the whole document, pop-ups and scroll bars included, while the calling screen shows. */
export function useDocumentTheme(theme: Theme) {
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = theme;
    return () => {
      document.documentElement.dataset.theme = 'light';
    };
  }, [theme]);
}
