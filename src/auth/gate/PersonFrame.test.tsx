import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { addUnsaved } from '../../lib/leaving';
import { AuthContext, type AuthContextValue } from '../AuthProvider';
import { PersonFrame } from './PersonFrame';

it('signs nobody out who stays with what is shown only now, such as recovery codes', async () => {
  const signOut = vi.fn();
  const session = { configured: true, user: {}, meError: 'Not now.', signOut } as unknown as AuthContextValue;
  render(
    <AuthContext value={session}>
      <PersonFrame>The page</PersonFrame>
    </AuthContext>,
  );
  const mayLeave = vi.fn(async () => false);
  const forget = addUnsaved(mayLeave);
  const leave = screen.getByRole('button', { name: 'Sign out' });
  await userEvent.click(leave);
  expect(mayLeave).toHaveBeenCalledOnce();
  expect(signOut).not.toHaveBeenCalled();
  forget();
  await userEvent.click(leave);
  expect(signOut).toHaveBeenCalledOnce();
});
