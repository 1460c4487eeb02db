/*
 * Checks two promises of the account menu through its phone version: a photo that fails gives way
 * to initials, and signing out waits for unsaved work.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { addUnsaved } from '../../lib/leaving';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { PhoneAccount } from './AccountMenu';

function open(auth: Partial<AuthContextValue> = {}) {
  const getToken = async () => '';
  const user = {
    uid: 'ana',
    email: 'ana@x.co',
    displayName: '🌻 Ana Berg',
    photoURL: '/gone.png',
    getIdToken: getToken,
  };
  const w = createWorkspace({ user, me: null, getToken }, new URL('http://site.test/app'));
  render(
    <AuthContext value={auth as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <PhoneAccount />
      </WorkspaceProvider>
    </AuthContext>,
  );
}

it('shows initials when the photo cannot be loaded', () => {
  open();
  // The flower in front of the name must not count as an initial, so "🌻 Ana Berg" becomes AB.
  expect(screen.queryByText('AB')).toBeNull();
  fireEvent.error(screen.getByRole('presentation'));
  screen.getByText('AB');
});

it('signs nobody out who stays with unsaved work', async () => {
  const signOut = vi.fn();
  open({ signOut });
  const press = async () => {
    fireEvent.click(screen.getByRole('button', { name: 'Account' }));
    fireEvent.click(await screen.findByRole('menuitem', { name: 'Sign out' }));
    // The answer about unsaved work comes from an async function, so pending promise callbacks get
    // a turn before `signOut` is checked.
    await Promise.resolve();
  };
  // Answering `false` keeps the person on the page until `saved` is called.
  const saved = addUnsaved(async () => false);
  await press();
  expect(signOut).not.toHaveBeenCalled();
  saved();
  await press();
  expect(signOut).toHaveBeenCalledOnce();
});
