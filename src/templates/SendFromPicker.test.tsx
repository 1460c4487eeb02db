import { BroadcastChannel } from 'node:worker_threads';
import { render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { AuthContext, type AuthContextValue } from '../auth/AuthProvider';
import { announceGoogleResult, type GoogleConnectResult } from '../connections/connect-results';
import type { SendFromSetting } from '../state/invoice-template';
import { SendFromPicker } from './SendFromPicker';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const SITE: SendFromSetting = { via: 'plovrin', gmailSenderName: '', gmailSenderEmail: '', gmailSenderReady: false };
const BEAS: SendFromSetting = {
  via: 'gmail',
  gmailSenderName: 'Bea',
  gmailSenderEmail: 'bea@x.co',
  gmailSenderReady: true,
};
const MY_BROKEN: SendFromSetting = { ...BEAS, gmailSenderEmail: 'Ana@x.co', gmailSenderReady: false };

const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));

function show(value: SendFromSetting, gmail: boolean) {
  const status = { configured: true, connected: true, email: 'ana@x.co', gmail };
  const popup = { closed: false, location: { assign: vi.fn() } };
  vi.spyOn(window, 'open').mockReturnValue(popup as unknown as Window);
  vi.stubGlobal('BroadcastChannel', BroadcastChannel);
  vi.stubGlobal('fetch', async (path: string) =>
    Response.json(path.endsWith('/connect') ? { url: 'https://consent.test/' } : status),
  );
  const onChange = vi.fn(async () => {});
  render(
    <AuthContext value={{ getToken: async () => 'token' } as unknown as AuthContextValue}>
      <SendFromPicker value={value} onChange={onChange} />
    </AuthContext>,
  );
  async function consent(result: GoogleConnectResult, maySend: boolean) {
    await waitFor(() => expect(popup.location.assign).toHaveBeenCalledOnce());
    status.gmail = maySend;
    announceGoogleResult(result);
  }
  return { onChange, consent };
}

it.each([
  [['Connect Gmail'], SITE, false],
  [['Reconnect Gmail'], MY_BROKEN, true],
  [['Connect my Gmail instead', 'Connect my Gmail'], BEAS, false],
])('saves Gmail as the sender after %j and the consent', async (buttons, value, gmail) => {
  const { onChange, consent } = show(value, gmail);
  for (const name of buttons) await press(name);
  expect(onChange).not.toHaveBeenCalled();
  await consent('connected', true);
  await waitFor(() => expect(onChange).toHaveBeenCalledExactlyOnceWith('gmail'));
});

it.each<[GoogleConnectResult, string]>([
  ['connected', 'Google was connected without permission to send email.'],
  ['denied', 'Gmail was not connected.'],
  ['error', 'Gmail could not be connected.'],
])('saves nothing when the consent ends as %s without the right to send', async (result, text) => {
  const { onChange, consent } = show(SITE, false);
  await press('Connect Gmail');
  await consent(result, false);
  expect((await screen.findByRole('alert')).textContent).toContain(text);
  await waitFor(() => expect(screen.queryByText('Saving…')).toBeNull());
  expect(onChange).not.toHaveBeenCalled();
});

it("asks before a colleague's Gmail is given up", async () => {
  const { onChange } = show(BEAS, true);
  await press('Use my Gmail instead');
  expect(screen.getByRole('alertdialog').textContent).toContain('only Bea can choose it again');
  await press('Cancel');
  await userEvent.click(screen.getByRole('radio', { name: /^Plovrin/ }));
  expect(onChange).not.toHaveBeenCalled();
  await press('Switch to Plovrin');
  expect(onChange).toHaveBeenCalledExactlyOnceWith('plovrin');
});
