import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { OrganizationSwitcher } from './OrganizationSwitcher';

it('stays open while it creates an organization, to tell when that fails', async () => {
  let refuse = (_: Error) => {};
  const session = {
    me: {
      user: { role: 'Administrator', organization_id: 1 },
      organizations: [{ id: 1, name: 'Fernhollow', role: 'Administrator' }],
    },
    createOrganization: () => new Promise((_, reject) => (refuse = reject)),
  };
  render(
    <AuthContext value={session as unknown as AuthContextValue}>
      <OrganizationSwitcher />
    </AuthContext>,
  );
  const user = userEvent.setup();
  await user.click(screen.getByRole('button', { name: 'Fernhollow' }));
  await user.click(screen.getByRole('button', { name: 'New organization' }));
  await user.keyboard('Second{Enter}{Escape}');
  refuse(new Error('Out of order.'));
  expect((await screen.findByRole('alert')).textContent).toBe('Out of order.');
  await user.keyboard('{Escape}');
  expect(screen.queryByRole('dialog')).toBeNull();
});
