import { render } from '@testing-library/react';
import { expect, it, vi } from 'vitest';

vi.mock('../lib/build-settings', async (original) => ({ ...(await original<object>()), signInConfigured: true }));
vi.mock('./sign-in-client', () => ({ hostedSignIn: () => ({ watch: () => () => {} }), mayBeSignedIn: () => false }));

it.each([
  ['the one that it left for another site', '/app', 7],
  ['the one that the address names', '/app?org=12', 12],
])('opens the organization: %s, not the one that another tab has chosen', async (_, address, organization) => {
  localStorage.setItem('plovrin.organizationId', '9');
  sessionStorage.setItem('plovrin.leftOrganization', '7');
  window.history.replaceState(null, '', address);
  vi.resetModules();
  const { AuthProvider } = await import('./AuthProvider');
  const { getCurrentOrganizationId } = await import('../lib/requests/current-organization');
  render(<AuthProvider>The page</AuthProvider>);
  expect(getCurrentOrganizationId()).toBe(organization);
});
