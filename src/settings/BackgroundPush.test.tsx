/*
 * Checks when the hint about background notifications opens by itself and when it stays away. The
 * host is tested with the announcement coming after it mounts and before it mounts; the settings
 * banner must offer the hint even after it was marked as done.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { announceBackgroundPushReady } from '../lib/push/background-push';
import { BackgroundPushBanner, BackgroundPushHintHost } from './BackgroundPush';

vi.mock('@capacitor/device', () => ({ Device: { getInfo: async () => ({ manufacturer: 'Redmi' }) } }));

// Starts each test with empty storage, so that nothing kept by one test decides whether the next
// one shows the hint.
beforeEach(() => {
  localStorage.clear();
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' });
});
afterEach(() => vi.unstubAllGlobals());

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

it('explains once what the phone needs, until that is done; the settings always offer it again', async () => {
  render(<BackgroundPushHintHost />);
  act(announceBackgroundPushReady);
  await screen.findByRole('dialog', { name: 'One more step on your Xiaomi phone' });
  expect(screen.getAllByRole('listitem')).toHaveLength(2);
  // Escape must not close the dialog: the next line still needs its Done button.
  await userEvent.keyboard('{Escape}');
  await press('Done');
  expect(screen.queryByRole('dialog')).toBeNull();
  // The async act lets the device lookup settle first; otherwise the missing dialog would prove
  // nothing.
  await act(async () => announceBackgroundPushReady());
  expect(screen.queryByRole('dialog')).toBeNull();

  render(<BackgroundPushBanner />);
  await screen.findByText('Not getting notifications when Plovrin is closed?');
  await press('How to fix');
  await press('Done');
  screen.getByRole('button', { name: 'How to fix' });
});

it('comes also when its code loads after the phone is set up, and not again once it is done', async () => {
  // Announced before anything listens, so the host has to find out on mount that a hint is due.
  announceBackgroundPushReady();
  const { unmount } = render(<BackgroundPushHintHost />);
  await screen.findByRole('dialog', { name: 'One more step on your Xiaomi phone' });
  await press('Done');
  unmount();
  await act(async () => void render(<BackgroundPushHintHost />));
  expect(screen.queryByRole('dialog')).toBeNull();
});
