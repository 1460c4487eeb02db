/*
 * Renders the real provider once per row, with different ids in tab storage, shared storage and
 * the address, and checks which organization the tab ends up with.
 */
import { render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';

// Only the sign-in switch is overridden; the other build settings stay real.
vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), signInConfigured: true }));
vi.mock('./sign-in-client', () => ({ hostedSignIn: () => ({ watch: () => () => {} }), mayBeSignedIn: () => false }));

const KEY = 'plovrin.organizationId';

it.each([
  ['its own', { inTab: '7', address: '/app', opened: 7, next: '9' }],
  ['as a new tab, the one in which the person was last active', { inTab: '', address: '/app', opened: 9, next: '9' }],
  ['the one that the address names', { inTab: '7', address: '/app?org=12', opened: 12, next: '12' }],
])('a tab opens the organization: %s, and keeps it', async (_, { inTab, address, opened, next }) => {
  localStorage.setItem(KEY, '9');
  sessionStorage.setItem(KEY, inTab);
  window.history.replaceState(null, '', address);
  // Gives each row fresh modules, as a page load would, so no organization is carried over from
  // the row before.
  vi.resetModules();
  const { AuthProvider } = await import('./AuthProvider');
  const { getCurrentOrganizationId } = await import('../lib/requests/current-organization');
  render(<AuthProvider>The page</AuthProvider>);
  expect(localStorage.getItem(KEY)).toBe(next);
  localStorage.setItem(KEY, '8'); // Another tab.
  expect(getCurrentOrganizationId()).toBe(opened);
});
