/*
 * Renders the two-step screens, the sign-in check and the reminder banner against a `fetch` that
 * answers from a table. A test puts the answer for a path in `server`, renders a screen inside a
 * session, acts as the person would, and reads `asked` to see which requests went out and in what
 * order. Both start afresh before a test, and an answer can be swapped halfway to let a second try
 * succeed. The screens stand in StrictMode, which repeats effects on mount, so the exact request
 * lists also show that a start request goes out once.
 */
import { render, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { Activity, type ReactNode, StrictMode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { saveBlobToDevice } from '../../lib/device/save-file';
import { hasUnsaved } from '../../lib/leaving';
import { getDeviceToken, setDeviceToken } from '../../lib/requests/two-step';
import { AuthContext, type AuthContextValue } from '../AuthProvider';
import type { MfaStatus } from '../me';
import { MfaBanner } from './MfaBanner';
import { MfaChallenge } from './MfaChallenge';
import { MfaEnroll } from './MfaEnroll';
import { SignInCheck } from './SignInCheck';

vi.mock('../../lib/device/save-file', () => ({ saveBlobToDevice: vi.fn() }));

const KEY = 'ABCDEFGHIJ';
const LINK = `otpauth://totp/Plovrin:ana@x.co?secret=${KEY}&issuer=Plovrin`;
const CODES = ['aaaa-1111', 'bbbb-2222'];
const WRONG = { status: 400, body: { detail: 'That code is wrong.' } };

type Answer = { status?: number; body?: object };
/** The fake server's response for each path. */
let server: Record<string, Answer | Promise<Answer>>;
let asked: [path: string, body: unknown][];

beforeEach(() => {
  localStorage.clear();
  asked = [];
  server = { '/me/mfa/enroll': { body: { otpauth_uri: LINK, secret: KEY } } };
  vi.stubGlobal('fetch', async (address: string, ask: RequestInit) => {
    // Drops whatever comes before the first `/me/`, so the tests don't depend on the base address
    // of the API.
    const path = address.replace(/^.*?(?=\/me\/)/, '');
    // Recorded before the answer is awaited, so a request that gets none still counts. The body
    // must be JSON: without one the parse would throw.
    asked.push([path, JSON.parse(String(ask.body))]);
    // A path with no entry, or an empty one, succeeds with status 200 and a proof. The await lets
    // a test hold the answer back with a promise.
    const { status = 200, body = { proof: 'proof' } } = (await server[path]) ?? {};
    return Response.json(body, { status });
  });
});
// Puts back the spied user agent, `location.assign` and clock, which would otherwise reach the
// next test.
afterEach(() => vi.restoreAllMocks());

/**
 * `useOnceSignedIn` and `submit` send nothing while the user or the token getter is missing, so
 * the session has both.
 */
const getToken = async () => 'token';
const ana = { uid: 'ana', email: 'ana@x.co' } as AuthContextValue['user'];
const session = (changes: object = {}) =>
  ({ user: ana, getToken, me: null, ...changes }) as unknown as AuthContextValue;
const ui = (children: ReactNode, value = session()) => (
  <StrictMode>
    <AuthContext value={value}>{children}</AuthContext>
  </StrictMode>
);
/**
 * Looks at once and throws when the button is missing, while `field` waits for its input to
 * appear.
 */
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
const field = (name: string) => screen.findByRole<HTMLInputElement>('textbox', { name });
const paths = () => asked.map(([path]) => path);

it('passes with the app code, and keeps what was typed after a refusal', async () => {
  const user = userEvent.setup();
  const onDone = vi.fn();
  server['/me/mfa/verify'] = WRONG;
  render(ui(<MfaChallenge onDone={onDone} />));
  const code = await field('6-digit code');
  await waitFor(() => expect(document.activeElement).toBe(code));
  expect(button('Continue').disabled).toBe(true);

  await user.type(code, '123 456');
  // The box starts ticked, so this click clears it and both requests carry `remember_device:
  // false`.
  await user.click(screen.getByRole('checkbox', { name: 'Trust this device for 30 days' }));
  await user.click(button('Continue'));
  expect((await screen.findByRole('alert')).textContent).toBe('That code is wrong.');
  expect(code.value).toBe('123 456');
  expect(document.activeElement).toBe(code);
  expect(onDone).not.toHaveBeenCalled();

  server['/me/mfa/verify'] = {};
  // No click on the field first: the digits reach it because the refusal gave the focus back, and
  // they replace the old code because it was selected. The second Enter must send nothing more.
  await user.keyboard('654321{Enter}{Enter}');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(asked).toEqual([
    ['/me/mfa/verify', { code: '123 456', remember_device: false }],
    ['/me/mfa/verify', { code: '654321', remember_device: false }],
  ]);
});

it('sends a code once, however often it is pressed before the answer', async () => {
  const user = userEvent.setup();
  // A promise that never settles keeps the form busy, so the further presses fall between the
  // request and its answer.
  server['/me/mfa/verify'] = new Promise(() => {});
  render(ui(<MfaChallenge onDone={() => {}} />));
  await user.type(await field('6-digit code'), '123456{Enter}{Enter}');
  await user.click(button('Checking…'));
  expect(asked).toHaveLength(1);
});

it('takes a recovery code for a lost phone', async () => {
  const user = userEvent.setup();
  const onDone = vi.fn();
  server['/me/mfa/verify'] = WRONG;
  render(ui(<MfaChallenge onDone={onDone} />));
  await user.type(await field('6-digit code'), '123456{Enter}');
  await screen.findByRole('alert');

  // Switching has to drop the refusal of the app code, or it would seem to be about the recovery
  // code.
  await user.click(button('Lost your phone? Use a recovery code'));
  expect(screen.queryByRole('alert')).toBeNull();
  const recovery = await field('Recovery code');
  expect(recovery.value).toBe('');
  expect(document.activeElement).toBe(recovery);
  // Only the verify path was set to refuse. The recovery path has no entry and so succeeds.
  await user.type(recovery, 'ab12-cd34{Enter}');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(asked.at(-1)).toEqual(['/me/mfa/recover', { recovery_code: 'ab12-cd34' }]);
});

it('lets a trusted device pass without a form, asking once', async () => {
  const onDone = vi.fn();
  // Stored under the uid of the session's user. The screen sends the token in place of a code, and
  // must not send it again when StrictMode repeats the effect.
  setDeviceToken('ana', 'device');
  render(ui(<MfaChallenge onDone={onDone} />));
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(screen.queryByRole('form')).toBeNull();
  expect(asked).toEqual([['/me/mfa/verify', { device_token: 'device' }]]);
});

it('trusts no device when the sign-in is unusual', async () => {
  // With the same token the test above passes without a form, so the empty request list shows that
  // `risky` is what holds it back.
  setDeviceToken('ana', 'device');
  render(ui(<MfaChallenge onDone={() => {}} risky />));
  expect((await screen.findByRole('status')).textContent).toContain('a country your account hasn');
  expect(asked).toEqual([]);
});

it('sets up an app and shows the recovery codes until they are saved', async () => {
  const user = userEvent.setup();
  const onDone = vi.fn();
  server['/me/mfa/enroll/confirm'] = { body: { proof: 'proof', device_token: 'device', recovery_codes: CODES } };
  // Hiding an `Activity` cleans up its effects and showing it runs them again, while state and
  // refs stay. That is how the ref in `useOnceSignedIn` can hold back a second enroll request.
  const view = (mode: 'visible' | 'hidden', me: object | null = null) =>
    ui(
      <Activity mode={mode}>
        <MfaEnroll onDone={onDone} />
      </Activity>,
      session({ me }),
    );
  const { rerender } = render(view('visible'));

  await screen.findByRole('img', { name: 'QR code to add Plovrin to your authenticator app' });
  await user.click(button("Can't scan? Enter the key by hand"));
  // `groupSecret` adds a blank after four characters only where more follow, so ten letters become
  // 4 + 4 + 2 with no blank at the end. The copied key has no blanks at all.
  screen.getByText('ABCD EFGH IJ');
  await user.click(button('Copy key'));
  expect(await navigator.clipboard.readText()).toBe(KEY);

  await user.type(await field('6-digit code'), '123456{Enter}');
  const region = await screen.findByRole('region', { name: 'Recovery codes' });
  expect(
    within(region)
      .getAllByRole('listitem')
      .map((item) => item.textContent),
  ).toEqual(CODES);
  expect(getDeviceToken('ana')).toBe('device');

  // The screen is hidden behind another check, then shown again with a new /me record.
  rerender(view('hidden'));
  // The new record already says enrolled, yet the codes must stay on the screen until the person
  // has saved them.
  rerender(view('visible', { mfa: { enrolled: true } }));
  await user.click(button('Copy'));
  expect(await navigator.clipboard.readText()).toBe(CODES.join('\n'));
  await screen.findByRole('button', { name: 'Copied' });

  const saved = screen.getByRole('checkbox', { name: "I've saved my recovery codes" });
  expect(button('Continue').disabled).toBe(true);
  expect(hasUnsaved()).toBe(true);
  // Tick, untick, tick: clearing the box must lock Continue again.
  await user.click(saved);
  await user.click(saved);
  expect(button('Continue').disabled).toBe(true);
  await user.click(saved);
  expect(hasUnsaved()).toBe(false);
  await user.click(button('Continue'));
  expect(onDone).toHaveBeenCalledOnce();
  expect(paths()).toEqual(['/me/mfa/enroll', '/me/mfa/enroll/confirm']);
});

it('does not trust a device that the person has not ticked while setting up', async () => {
  const user = userEvent.setup();
  // A refusal brings up an alert, which tells when the request is through and `asked` can be read.
  server['/me/mfa/enroll/confirm'] = WRONG;
  render(ui(<MfaEnroll onDone={() => {}} />));
  await user.type(await field('6-digit code'), '123456');
  await user.click(screen.getByRole('checkbox', { name: 'Trust this device for 30 days' }));
  await user.click(button('Turn on two-step verification'));
  await screen.findByRole('alert');
  expect(asked.at(-1)).toEqual(['/me/mfa/enroll/confirm', { code: '123456', remember_device: false }]);
});

it('saves the recovery codes as a file, and tells where it is or why there is none', async () => {
  const user = userEvent.setup();
  server['/me/mfa/enroll/confirm'] = { body: { proof: 'proof', recovery_codes: CODES } };
  const save = vi.mocked(saveBlobToDevice).mockRejectedValueOnce(new Error('No room.')).mockResolvedValue('Downloads');
  render(ui(<MfaEnroll onDone={() => {}} />));
  await user.type(await field('6-digit code'), '123456{Enter}');
  await user.click(await screen.findByRole('button', { name: 'Download' }));
  expect((await screen.findByRole('alert')).textContent).toBe('No room.');
  await user.click(button('Download'));
  // The alert of the failed save may still be there, so the wait is for the text and not just for
  // an alert.
  await waitFor(() =>
    expect(screen.getByRole('alert').textContent).toBe('Saved plovrin-recovery-codes.txt to Downloads'),
  );
  expect(await save.mock.lastCall?.[0].text()).toBe('Plovrin recovery codes\n\naaaa-1111\nbbbb-2222\n');
});

it('opens the authenticator app on a phone, and no other address', async () => {
  const user = userEvent.setup();
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (iPhone)');
  const open = vi.spyOn(window.location, 'assign').mockImplementation(() => {});
  const { unmount } = render(ui(<MfaEnroll onDone={() => {}} />));
  await user.click(await screen.findByRole('button', { name: 'Open in authenticator app' }));
  expect(open).toHaveBeenCalledWith(LINK);
  screen.getByText(/^Nothing opened\? Install/);
  // The first screen must go before the second is rendered, or its button would still be found
  // below.
  unmount();

  server['/me/mfa/enroll'] = { body: { otpauth_uri: 'javascript:alert(1)', secret: KEY } };
  render(ui(<MfaEnroll onDone={() => {}} />));
  // Waiting for this button makes sure that the set-up answer has arrived. Before that, the
  // absence checked next would prove nothing.
  await screen.findByRole('button', { name: 'Enter the key by hand' });
  expect(screen.queryByRole('button', { name: 'Open in authenticator app' })).toBeNull();
});

// Either there is no link, or it is too long: its lower-case letters need byte mode, where the
// largest QR code holds 2,953 bytes, fewer than the 4,000 added here.
it.each([null, `${LINK}${'x'.repeat(4000)}`])('offers the key when the link makes no QR code (%#)', async (link) => {
  server['/me/mfa/enroll'] = { body: { otpauth_uri: link, secret: KEY } };
  render(ui(<MfaEnroll onDone={() => {}} />));
  await userEvent.click(await screen.findByRole('button', { name: "Can't scan? Enter the key by hand" }));
  // A failure that nobody catches would fail the run.
  await vi.dynamicImportSettled();
  expect(screen.queryByRole('img', { name: /^QR code/ })).toBeNull();
  screen.getByRole('button', { name: 'Copy key' });
});

it('offers no key when the server sends none', async () => {
  server['/me/mfa/enroll'] = { body: { otpauth_uri: LINK, secret: null } };
  render(ui(<MfaEnroll onDone={() => {}} />));
  // Once the QR code shows, the answer is in. The pattern below covers both labels of the button,
  // with and without "Can't scan?".
  await screen.findByRole('img', { name: /^QR code/ });
  expect(screen.queryByRole('button', { name: /Enter the key by hand/ })).toBeNull();
});

it('tells why set-up could not start, and tries again', async () => {
  server['/me/mfa/enroll'] = { status: 409, body: { detail: 'Ask your administrator.' } };
  render(ui(<MfaEnroll onDone={() => {}} />));
  expect((await screen.findByRole('alert')).textContent).toBe('Ask your administrator. Try again');
  // The failed start is not repeated by itself, not even by the second effect run of StrictMode,
  // because the ref stays set. Only the button asks again.
  expect(paths()).toEqual(['/me/mfa/enroll']);
  server['/me/mfa/enroll'] = { body: { otpauth_uri: LINK, secret: KEY } };
  await userEvent.click(button('Try again'));
  await field('6-digit code');
});

it('confirms a sign-in with the code from the e-mail', async () => {
  const user = userEvent.setup();
  const onDone = vi.fn();
  // Set before rendering, because the screen asks for a code as soon as it mounts. That request
  // and the one from the button make the two sends at the end.
  server['/me/sign-in-check/send'] = { status: 429, body: { detail: 'Wait a minute.' } };
  render(ui(<SignInCheck onDone={onDone} />));
  expect((await screen.findByRole('alert')).textContent).toBe('Wait a minute.');

  server['/me/sign-in-check/send'] = {};
  await user.click(button('Send the code'));
  await screen.findByText('We sent a code to ana@x.co.');
  expect(screen.queryByRole('alert')).toBeNull();
  expect(document.activeElement).toBe(await field('Code from the email'));
  expect(button('Send a new code').disabled).toBe(false);
  await user.keyboard('123 456{Enter}');
  await waitFor(() => expect(onDone).toHaveBeenCalledOnce());
  expect(paths()).toEqual(['/me/sign-in-check/send', '/me/sign-in-check/send', '/me/sign-in-check/verify']);
});

it('reminds of two-step verification, but not for a day after "Not now"', async () => {
  const user = userEvent.setup();
  // As `required` is false, `mustEnrollNow` is false too, and `reminder` gives plain advice
  // instead of a count of days.
  const mfa: Partial<MfaStatus> = { enrolled: false, required: false, grace_until: null };
  const banner = ui(<MfaBanner />, session({ me: { mfa } }));
  const { unmount } = render(banner);
  screen.getByRole('status', { name: 'Two-step verification' });
  await user.click(button('Set it up'));
  expect(window.location.pathname).toBe('/app/settings/my-account');
  await user.click(button('Not now'));
  expect(screen.queryByRole('status')).toBeNull();
  unmount();

  const { unmount: nextDay } = render(banner);
  expect(screen.queryByRole('status')).toBeNull();
  nextDay();
  // One millisecond more than a day. The `Date.now()` in the argument still gives the real time,
  // since a spy calls through until it has a value of its own.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 86_400_001);
  render(banner);
  screen.getByRole('status', { name: 'Two-step verification' });
});
