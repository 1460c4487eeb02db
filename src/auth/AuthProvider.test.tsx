import { act, render, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { ORG_STORAGE_KEY, setCurrentOrganizationId } from '../lib/requests/current-organization';
import { AuthProvider, useAuth } from './AuthProvider';
import type { SignInClient, SignInUser } from './sign-in-client';

vi.mock('../lib/build-settings', async (original) => ({
  ...(await original<object>()),
  signInConfigured: true,
  isApiConfigured: true,
}));
vi.mock('./me', () => ({ getMe: async () => ({ user: { organization_id: 7 } }) }));
vi.mock('./sign-in-client', () => ({
  mayBeSignedIn: () => true,
  hostedSignIn: (): Partial<SignInClient> => ({
    watch: (tell) => {
      tell({ uid: 'ana', getIdToken: async () => 'token' } as SignInUser);
      return () => {};
    },
  }),
}));

const reload = vi.spyOn(window.location, 'reload').mockImplementation(() => {});
beforeEach(() => reload.mockClear());

const Organization = () => useAuth().me?.user.organization_id;

it.each([
  ['another tab changes the organization', 1, new StorageEvent('storage', change('7', '9'))],
  ['another tab writes the same one', 0, new StorageEvent('storage', change('7', '7'))],
])('when %s, the page loads anew %d times', async (_, times, event) => {
  render(<AuthProvider>{null}</AuthProvider>);
  window.dispatchEvent(event);
  expect(reload).toHaveBeenCalledTimes(times);
});

it('never shows an organization again that Back brings up after it was changed', async () => {
  render(
    <AuthProvider>
      <Organization />
    </AuthProvider>,
  );
  await screen.findByText('7');
  const comeBack = () =>
    act(() => void window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true })));
  comeBack();
  expect(reload).not.toHaveBeenCalled();
  setCurrentOrganizationId(9);
  comeBack();
  expect(reload).toHaveBeenCalledOnce();
});

function change(oldValue: string, newValue: string) {
  return { key: ORG_STORAGE_KEY, oldValue, newValue };
}
