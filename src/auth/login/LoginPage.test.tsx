import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { MemoryRouter } from 'react-router';
import { afterEach, expect, it, vi } from 'vitest';
import { browserAsks } from '../../../tests/question';
import { AuthContext, type AuthContextValue } from '../AuthProvider';
import { isSigningUp } from '../signup';
import { LoginPage } from './LoginPage';
import { safeNextPath } from './next-path';

const settings = vi.hoisted(() => ({ isMobileBuild: false, isApiConfigured: true, API_BASE_URL: '/api' }));
vi.mock('../../lib/build-settings', async (original) => ({
  ...(await original<object>()),
  get isMobileBuild() {
    return settings.isMobileBuild;
  },
  isApiConfigured: true,
  API_BASE_URL: '/api',
  SUPPORT_EMAIL: 'help@x.co',
  SITE_HOST: 'x.co',
}));
vi.mock('../google-pop-up', () => ({}));

/** Renders the login page with a query string, against a server whose sign-up is open or closed. */
function open(query = '', { signupOpen = false, session = {} as Partial<AuthContextValue> } = {}) {
  window.history.replaceState(null, '', `/login${query}`);
  const server = vi.fn(async (path: string, _ask?: RequestInit) =>
    path === '/api/signup' && !_ask?.method ? Response.json({ open: signupOpen }) : Response.json({}),
  );
  vi.stubGlobal('fetch', server);
  const auth = { configured: true, loading: false, user: null, error: null, ...session } as AuthContextValue;
  render(
    <MemoryRouter>
      <AuthContext value={auth}>
        <LoginPage />
      </AuthContext>
    </MemoryRouter>,
  );
  return { server, user: userEvent.setup() };
}

afterEach(() => {
  settings.isMobileBuild = false;
  sessionStorage.clear();
});

it.each([
  ['?deleted=1&expired=1', /Your account has been deleted.*email help@x\.co from/],
  ['?changed=1', 'Your password was changed. Sign in with your new password.'],
  ['?expired=1', 'Your session has ended. Please sign in again.'],
  ['?signup=verified', /^Your email is confirmed/],
  ['', /^Plovrin is invite-only/],
])('%s tells why the person is here', (query, text) => {
  open(query);
  screen.getByText(text);
});

it('signs in with what was typed, once both fields are filled', async () => {
  const signInWithPassword = vi.fn(async () => {});
  const { user } = open('', { session: { signInWithPassword, error: 'The email or password is incorrect.' } });
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Sign in' }).disabled).toBe(true);
  await user.type(screen.getByLabelText('Email'), 'ana@x.co');
  await user.tab();
  await user.keyboard(' secret {Enter}');
  expect(signInWithPassword).toHaveBeenCalledExactlyOnceWith('ana@x.co', ' secret ');
  expect(screen.getByRole('alert').textContent).toBe('The email or password is incorrect.');
});

it('sends a reset link and keeps the typed address and password for the way back', async () => {
  const sendPasswordReset = vi.fn(async () => {});
  sendPasswordReset.mockRejectedValueOnce(new Error('Too many attempts.'));
  const { user } = open('', { session: { sendPasswordReset } });
  await user.type(screen.getByLabelText('Email'), 'ana@x.co');
  await user.type(screen.getByLabelText('Password'), 'secret');
  await user.click(screen.getByRole('button', { name: 'Forgot password?' }));
  await user.click(screen.getByRole('button', { name: 'Email me a reset link' }));
  expect((await screen.findByRole('alert')).textContent).toBe('Too many attempts.');
  let sent = () => {};
  sendPasswordReset.mockReturnValueOnce(new Promise<void>((resolve) => (sent = resolve)));
  await user.click(screen.getByRole('button', { name: 'Email me a reset link' }));
  await user.type(screen.getByLabelText('Email'), 'm');
  sent();
  expect((await screen.findByRole('alert')).textContent).toMatch(/^If ana@x\.co has a Plovrin account/);
  await user.click(screen.getByRole('button', { name: '← Back to sign in' }));
  expect(screen.getByLabelText<HTMLInputElement>('Email').value).toBe('ana@x.co');
  expect(screen.getByLabelText<HTMLInputElement>('Password').value).toBe('secret');
});

it('creates an account, but not with a password that breaks the rule', async () => {
  const { user, server } = open('?mode=signup', { signupOpen: true });
  await screen.findByRole('heading', { name: 'Create your account' });
  await user.type(screen.getByLabelText('Email'), 'ana@x.co');
  await user.type(screen.getByLabelText('Password'), 'long enough');
  await user.type(screen.getByLabelText('Confirm password'), 'long enoug');
  await user.click(screen.getByRole('button', { name: 'Create account' }));
  expect(screen.getByRole('alert').textContent).toBe('The two passwords do not match.');
  expect(server).toHaveBeenCalledOnce();
  expect(browserAsks()).toBe(true);

  await user.type(screen.getByLabelText('Confirm password'), 'h');
  await user.click(screen.getByRole('button', { name: 'Create account' }));
  expect((await screen.findByRole('status')).textContent).toMatch(/^Check your email/);
  expect(browserAsks()).toBe(false);
  const sent = server.mock.lastCall?.[1]?.body;
  expect(JSON.parse(String(sent))).toEqual({ email: 'ana@x.co', password: 'long enough', display_name: '' });

  await user.click(screen.getByRole('button', { name: "Didn't get it? Send it again" }));
  await screen.findByRole('button', { name: 'Sent again. Send once more' });
  const [path, resent] = server.mock.lastCall ?? [];
  expect([path, resent?.body]).toEqual(['/api/signup/resend', '{"email":"ana@x.co"}']);
});

it('remembers that whoever continues with Google is signing up', async () => {
  const signInWithGoogle = vi.fn(async () => {});
  const { user } = open('?mode=signup', { signupOpen: true, session: { signInWithGoogle } });
  await user.click(await screen.findByRole('button', { name: 'Continue with Google' }));
  expect(signInWithGoogle).toHaveBeenCalledOnce();
  expect(isSigningUp()).toBe(true);
});

it('goes on to a link of another organization by a page load, which alone changes the organization', () => {
  const replace = vi.spyOn(window.location, 'replace').mockImplementation(() => {});
  const next = '/app/money?invoice=live-3&org=7';
  open(`?next=${encodeURIComponent(next)}`, { session: { user: { email: 'ana@x.co' } as AuthContextValue['user'] } });
  expect(replace).toHaveBeenCalledExactlyOnceWith(next);
});

it('never offers an account in the phone app, but remembers a confirmed one', async () => {
  settings.isMobileBuild = true;
  const { server } = open('?mode=signup&signup=verified', { signupOpen: true });
  screen.getByRole('heading', { name: 'Sign in' });
  await waitFor(() => expect(sessionStorage.getItem('plovrin.signup')).toBe('1'));
  expect(server).not.toHaveBeenCalled();
});

it.each([
  ['/app/work?company=live-3', '/app/work?company=live-3'],
  ['/app#top', '/app#top'],
  ['/apple', '/app'],
  ['//host/app', '/app'],
  ['https://host/app', '/app'],
  ['/app/\\host', '/app'],
  ['', '/app'],
  [null, '/app'],
])('goes on from %s to %s', (next, path) => {
  expect(safeNextPath(next)).toBe(path);
});
