import { useLayoutEffect } from 'react';
import { readStored, writeStored } from './stored';

const THEME_KEY = 'plovrin.theme';
export type Theme = 'light' | 'dark';

/** Runs in the head of every page: a dark workspace must not flash light. All other pages are always light. */
export const THEME_SCRIPT = `try{if(/^\\/app(\\/|$)/.test(location.pathname)&&localStorage.getItem('${THEME_KEY}')==='dark')document.documentElement.dataset.theme='dark'}catch{}`;

export const readTheme = (): Theme => (readStored(THEME_KEY) === 'dark' ? 'dark' : 'light');

const wear = (theme: Theme) => {
  document.documentElement.dataset.theme = theme;
};

/** Changes the dress of the whole document, pop-ups and scroll bars included, and keeps it on the device. */
export function chooseTheme(theme: Theme) {
  writeStored(THEME_KEY, theme);
  wear(theme);
}

/** The person's theme while the calling page shows. */
export function useChosenTheme() {
  useLayoutEffect(() => {
    wear(readTheme());
    return () => wear('light');
  }, []);
}
