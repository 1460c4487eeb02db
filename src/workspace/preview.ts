/*
 * Keeps a developer's choice of navigation in session storage and in the workspace state. Reading
 * turns whatever is stored into a valid choice, with `real` as the fallback. Choosing stores the
 * value, sets the state and then has the place corrected, in that order.
 */
import { isLocalDev } from '../lib/build-settings';
import { readStored, writeStored } from '../lib/device/stored';
import { correct } from './place/go';
import type { State, Workspace } from './state';

/** The role whose navigation a developer is previewing. */
type NavigationPreview = State['navigationPreview'];
export const NAV_PREVIEW_CHOICES: { id: NavigationPreview; label: string }[] = [
  { id: 'real', label: 'Real' },
  { id: 'workspace', label: 'Workspace' },
  { id: 'vendor', label: 'Vendor' },
];
const NAV_PREVIEW_KEY = 'plovrin.navShellPreview';

export function readNavigationPreview(): NavigationPreview {
  // Outside local development the storage is not consulted, so the result is `real`.
  const stored = isLocalDev ? readStored(NAV_PREVIEW_KEY, 'sessionStorage') : null;
  // Values stored by older versions.
  if (stored === 'finance' || stored === 'business') return 'workspace';
  return stored === 'workspace' || stored === 'vendor' ? stored : 'real';
}

export function previewNavigation(w: Workspace, choice: NavigationPreview) {
  writeStored(NAV_PREVIEW_KEY, choice === 'real' ? null : choice, 'sessionStorage');
  w.setState({ navigationPreview: choice });
  correct(w);
}
