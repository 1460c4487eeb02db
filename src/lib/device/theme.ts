import { useLayoutEffect } from 'react';
import { readStored, writeStored } from './stored';

const THEME_KEY = 'plovrin.theme';
export type Theme = 'light' | 'dark';

/** An inline script for every page's head that keeps a dark workspace from flashing light. Other pages stay light. */
export const THEME_SCRIPT = `try{if(/^\\/app(\\/|$)/.test(location.pathname)&&localStorage.getItem('${THEME_KEY}')==='dark')document.documentElement.dataset.theme='dark'}catch{}`;

export const readTheme = (): Theme => (readStored(THEME_KEY) === 'dark' ? 'dark' : 'light');

const wear = (theme: Theme) => {
  document.documentElement.dataset.theme = theme;
};

/** Applies a theme to the whole document and stores the choice on the device. */
export function chooseTheme(theme: Theme) {
  writeStored(THEME_KEY, theme);
  wear(theme);
}

/** Applies the stored theme while the calling component is mounted. */
export function useChosenTheme() {
  useLayoutEffect(() => {
    wear(readTheme());
    return () => wear('light');
  }, []);
}
