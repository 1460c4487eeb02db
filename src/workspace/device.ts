/*
 * Keeps the theme and the sidebar's visibility both in the workspace's state and on the device, so
 * that a choice outlives the page. Each toggle works from the current state and replaces the
 * `device` object, carrying the other preference over.
 */
import { readStored, writeStored } from '../lib/device/stored';
import { chooseTheme, readTheme, type Theme } from '../lib/device/theme';
import type { State, Workspace } from './state';

/**
 * Holds '1' for hidden; anything else, such as nothing stored yet, reads as shown.
 */
const SIDEBAR_HIDDEN_KEY = 'plovrin.sidebarHidden';

/** Reads the preferences stored on this device. */
export const readDevice = (): State['device'] => ({
  theme: readTheme(),
  sidebarHidden: readStored(SIDEBAR_HIDDEN_KEY) === '1',
});

export function toggleTheme(w: Workspace) {
  const { device } = w.getState();
  const theme: Theme = device.theme === 'dark' ? 'light' : 'dark';
  chooseTheme(theme);
  w.setState({ device: { ...device, theme } });
}

export function toggleSidebar(w: Workspace) {
  const { device } = w.getState();
  const sidebarHidden = !device.sidebarHidden;
  writeStored(SIDEBAR_HIDDEN_KEY, sidebarHidden ? '1' : '0');
  w.setState({ device: { ...device, sidebarHidden } });
}
