/*
 * Checks the rows that AboutSettings lists on a platform mocked as Android, for a full, a partly
 * blank and a failing answer of the app plugin.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { AboutSettings } from './AboutSettings';

const getInfo = vi.hoisted(() => vi.fn());
vi.mock('@capacitor/app', () => ({ App: { getInfo } }));
vi.mock('../lib/device/platform', () => ({ nativeAppPlatform: () => 'android' }));

it.each([
  [{ version: '2.3.0', build: '41' }, ['2.3.0 (41)', 'Android app']],
  [{ version: '2.3.0', build: ' ' }, ['2.3.0', 'Android app']],
  [null, ['Android app']],
])('names the app from %o', async (info, rows) => {
  // A null row of the table stands for a plugin call that rejects.
  getInfo.mockImplementation(async () => info ?? Promise.reject(new Error('No plugin')));
  render(<AboutSettings />);
  expect((await screen.findAllByRole('definition')).map((row) => row.textContent)).toEqual(rows);
});
