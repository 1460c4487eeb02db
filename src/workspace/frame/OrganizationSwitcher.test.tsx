/*
 * Runs the switcher's menu against a made-up session, with `createOrganization` as a mock. The
 * first test holds the request open to see what the menu does while it is pending, after it fails
 * and after it succeeds; the second starts with no organization at all.
 */
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { deferred } from '../../../tests/deferred';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { OrganizationSwitcher } from './OrganizationSwitcher';

/**
 * The cast lets each test give only the parts of the session that the switcher reads.
 */
const show = (session: object) =>
  render(
    <AuthContext value={session as AuthContextValue}>
      <OrganizationSwitcher />
    </AuthContext>,
  );

it('stays open until an organization is created, to tell when that fails', async () => {
  const [refused, created] = [deferred(), deferred()];
  // The once-only value is used up first, whatever the order of the calls here: the first attempt
  // is refused, the second succeeds.
  const createOrganization = vi.fn().mockReturnValue(created.promise).mockReturnValueOnce(refused.promise);
  const session = {
    me: {
      user: { role: 'Administrator', organization_id: 1 },
      organizations: [{ id: 1, name: 'Fernhollow', role: 'Administrator' }],
    },
    createOrganization,
  };
  show(session);
  const user = userEvent.setup();
  await user.click(screen.getByRole('button', { name: 'Fernhollow' }));
  await user.click(screen.getByRole('button', { name: 'New organization' }));
  // Typing works without a click because the field takes the focus. Escape comes while the request
  // is pending and must not close the menu, or the alert below would have nowhere to appear.
  await user.keyboard('Second{Enter}{Escape}');
  refused.reject(new Error('Out of order.'));
  expect((await screen.findByRole('alert')).textContent).toBe('Out of order.');
  await user.click(screen.getByRole('button', { name: 'Create' }));
  // The page of the new organization loads, but the person may have chosen to stay on this one.
  created.resolve();
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});

it('offers a first organization to somebody who belongs to none', async () => {
  const createOrganization = vi.fn();
  // Somebody without a role or permissions must still be allowed to create an organization, or the
  // button clicked below would be missing.
  show({ me: { user: { role: '', permissions: [], organization_id: null }, organizations: [] }, createOrganization });
  await userEvent.click(screen.getByRole('button', { name: 'No organization' }));
  await userEvent.click(screen.getByRole('button', { name: 'New organization' }));
  await userEvent.keyboard('Second{Enter}');
  expect(createOrganization).toHaveBeenCalledExactlyOnceWith('Second');
});
