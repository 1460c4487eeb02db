import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { AuthContext, type AuthContextValue } from '../../auth/AuthProvider';
import { createWorkspace, WorkspaceProvider } from '../workspace';
import { PhoneAccount } from './AccountMenu';

it('shows initials when the photo cannot be loaded', () => {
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
    <AuthContext value={{} as AuthContextValue}>
      <WorkspaceProvider value={w}>
        <PhoneAccount />
      </WorkspaceProvider>
    </AuthContext>,
  );
  expect(screen.queryByText('AB')).toBeNull();
  fireEvent.error(screen.getByRole('presentation'));
  screen.getByText('AB');
});
