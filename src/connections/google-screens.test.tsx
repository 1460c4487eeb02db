import { BroadcastChannel } from 'node:worker_threads';
import { act, render, renderHook, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { StrictMode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createStandIn } from '../../stand-in/stand-in.ts';
import { TEST_ORIGIN, testSession } from '../../tests/session';
import { fileKey } from '../files/chosen-files';
import type { TokenGetter } from '../lib/requests/api';
import { ConnectCallback } from './ConnectCallback';
import { announceGoogleResult, readGoogleResult } from './connect-results';
import { GmailAttachmentPicker } from './gmail/GmailAttachmentPicker';
import { disconnectGoogle, getGoogleStatus } from './google-api';
import { useGoogleConnect } from './use-google-connect';

let standIn: ReturnType<typeof createStandIn>;
let getToken: TokenGetter;
let downloads: string[];
let addresses: number;

beforeEach(async () => {
  standIn = createStandIn();
  vi.stubGlobal('BroadcastChannel', BroadcastChannel);
  downloads = [];
  addresses = 0;
  vi.stubGlobal('fetch', (path: string, ask?: RequestInit) => {
    downloads.push(...(path.match(/(?<=attachments\/)\d+$/) ?? []));
    return standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
  });
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => `about:blank#${++addresses}`);
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => void addresses--);
  ({ getToken } = await testSession(standIn, 'ana@x.co'));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }));

it('hands over attachments in list order, and downloads none twice after a failure', async () => {
  const onPick = vi.fn<(files: File[]) => void>();
  render(<GmailAttachmentPicker getToken={getToken} onPick={onPick} onCancel={() => {}} />);
  await press(/^Our agreement/);
  const boxes = await screen.findAllByRole('checkbox');
  for (const box of boxes) await userEvent.click(box);
  await screen.findByRole('button', { name: 'Extract 0 files' });
  for (const box of boxes.toReversed()) await userEvent.click(box);
  standIn.next('/api/integrations/google/gmail/messages/quillon-contract/attachments/1', {
    status: 500,
    detail: 'No.',
  });
  await press('Extract 2 files');
  expect((await screen.findByRole('alert')).textContent).toBe('No.');
  await press('Extract 2 files');
  await waitFor(() => expect(onPick).toHaveBeenCalledOnce());
  expect(onPick.mock.calls[0]?.[0].map(({ name }) => name.split('.').at(-1))).toEqual(['pdf', 'docx']);
  expect(downloads).toEqual(['0', '1', '1']);
});

it('gives a file that is picked again the same time, and each file of a mail its own', async () => {
  const onPick = vi.fn<(files: File[]) => void>();
  const picker = <GmailAttachmentPicker getToken={getToken} onPick={onPick} onCancel={() => {}} />;
  for (const times of [1, 2]) {
    const { unmount } = render(picker);
    await press(/^Our agreement/);
    await press('Extract 2 files');
    await waitFor(() => expect(onPick).toHaveBeenCalledTimes(times));
    unmount();
  }
  const keys = onPick.mock.calls.map(([files]) => files.map(fileKey));
  expect(keys[1]).toEqual(keys[0]);
  const [first, second] = onPick.mock.calls[0]?.[0] ?? [];
  expect(second?.lastModified).toBe(Number(first?.lastModified) + 1);
});

it('names the attachments that are left out where a form reads only one', async () => {
  const onPick = vi.fn<(files: File[]) => void>();
  render(<GmailAttachmentPicker readsOne getToken={getToken} onPick={onPick} onCancel={() => {}} />);
  await press(/^Our agreement/);
  expect((await screen.findByRole('status')).textContent).toMatch(/^Only .+\.pdf.? will be read\. Left out: .+\.docx/);
  await press('Extract 1 file');
  await waitFor(() => expect(onPick.mock.calls[0]?.[0]).toHaveLength(1));
});

it('previews a single attachment at once, and keeps no object address', async () => {
  const { unmount } = render(<GmailAttachmentPicker getToken={getToken} onPick={() => {}} onCancel={() => {}} />);
  await press(/^\(no subject\)/);
  await press('Hide');
  expect(addresses).toBe(0);
  await press('Preview');
  await screen.findByRole('button', { name: 'Showing preview' });
  expect(downloads).toEqual(['0']);
  await press('Back');
  expect(addresses).toBe(0);
  await press(/^\(no subject\)/);
  await screen.findByRole('button', { name: 'Showing preview' });
  unmount();
  expect(addresses).toBe(0);
});

function startConnecting(getUrl?: () => Promise<string>) {
  const popup = { closed: false, close: vi.fn(), location: { assign: vi.fn<(url: string) => void>() } };
  vi.spyOn(window, 'open').mockReturnValue(popup as unknown as Window);
  const told = { onResult: vi.fn(), onClosed: vi.fn() };
  const { result } = renderHook(() => useGoogleConnect(getToken, told));
  act(() => result.current.connect(['gmail'], getUrl));
  return { popup, result, ...told };
}

it('connects Google through the consent page in a pop-up', async () => {
  await disconnectGoogle(getToken);
  const { popup, result, onResult } = startConnecting();
  await waitFor(() => expect(popup.location.assign).toHaveBeenCalledOnce());
  const allow = {
    method: 'POST',
    body: 'choice=Allow',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
  };
  const answer = await standIn.fetch(new Request(popup.location.assign.mock.calls[0]?.[0] ?? '', allow));
  const wayBack = new URL(answer.headers.get('Location') ?? '', TEST_ORIGIN);
  expect(wayBack.pathname).toBe('/google-callback/');
  announceGoogleResult(readGoogleResult(wayBack.search) ?? 'error');
  await waitFor(() => expect(result.current.isConnecting).toBe(false));
  expect(onResult).toHaveBeenCalledExactlyOnceWith('connected', true);
  expect(await getGoogleStatus(getToken)).toMatchObject({ gmail: true, drive: false });
});

it('tells a result for which another screen has asked from its own', async () => {
  const onResult = vi.fn();
  renderHook(() => useGoogleConnect(getToken, { onResult }));
  announceGoogleResult('connected');
  await waitFor(() => expect(onResult).toHaveBeenCalledExactlyOnceWith('connected', false));
});

it('closes the pop-up when the flow cannot start', async () => {
  standIn.next('/api/integrations/google/connect', { status: 500, detail: 'No.' });
  const { popup, result } = startConnecting();
  await waitFor(() => expect(result.current.error).toBe('Could not start Google sign-in: No.'));
  expect([popup.close.mock.calls.length, result.current.isConnecting]).toEqual([1, false]);
});

it('shows no address that would run as a script', async () => {
  const { popup, result } = startConnecting(async () => 'javascript:alert(1)');
  await waitFor(() => expect(result.current.error).toMatch('This address can’t be opened.'));
  expect([popup.close.mock.calls.length, popup.location.assign.mock.calls.length]).toEqual([1, 0]);
});

it('stops waiting soon after the person has closed the pop-up', async () => {
  vi.useFakeTimers();
  const { popup, result, onClosed } = startConnecting();
  await act(() => vi.advanceTimersByTimeAsync(5000));
  expect(result.current.isConnecting).toBe(true);
  popup.closed = true;
  await act(() => vi.advanceTimersByTimeAsync(1500));
  expect([onClosed.mock.calls.length, result.current.isConnecting]).toEqual([1, false]);
});

it.each([
  ['google', 'Google'],
  ['quickbooks', 'QuickBooks'],
] as const)('announces a missing result of %s once, as an error, and closes its window', async (service, name) => {
  const post = vi.spyOn(BroadcastChannel.prototype, 'postMessage');
  const close = vi.spyOn(window, 'close').mockImplementation(() => {});
  render(<ConnectCallback service={service} />, { wrapper: StrictMode });
  await screen.findByText(`${name} could not be connected. Close this window and try again.`);
  await waitFor(() => expect(close).toHaveBeenCalledOnce());
  expect(post.mock.calls).toEqual([[{ result: 'error' }]]);
});
