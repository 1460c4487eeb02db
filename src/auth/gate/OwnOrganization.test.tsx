/*
 * Renders the button with a stubbed server answer and a bare auth context, once with sign-up open
 * and once with it closed. A press must both leave the sign-up mark and load the account again,
 * since the component does the two together.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../AuthProvider';
import { isSigningUp } from '../signup';
import { OwnOrganization } from './OwnOrganization';

vi.mock('../../lib/build-settings', async (original) => ({
  ...(await original<object>()),
  isApiConfigured: true,
  API_BASE_URL: '/api',
}));
// Keeps what one run stores for the session from reaching the next.
afterEach(() => sessionStorage.clear());

it.each([true, false])('completes a sign-up where sign-up is open: %s', async (isOpen) => {
  const fetch = vi.fn(async () => Response.json({ open: isOpen }));
  vi.stubGlobal('fetch', fetch);
  const reloadMe = vi.fn();
  render(
    <AuthContext value={{ reloadMe } as unknown as AuthContextValue}>
      <OwnOrganization />
    </AuthContext>,
  );
  await waitFor(() => expect(fetch).toHaveBeenCalled());
  if (!isOpen) return expect(screen.queryByRole('button')).toBeNull();
  // The offer depends on the server's answer, so the button has to be awaited even though the
  // request has already gone out.
  await userEvent.click(await screen.findByRole('button', { name: 'Create your own organization' }));
  expect(isSigningUp()).toBe(true);
  expect(reloadMe).toHaveBeenCalledOnce();
});
