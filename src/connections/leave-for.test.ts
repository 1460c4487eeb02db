import { afterEach, expect, it, vi } from 'vitest';
import { leaveFor } from './leave-for';

const browser = vi.hoisted(() => ({ open: vi.fn(), addListener: vi.fn(), remove: vi.fn() }));
vi.mock('../lib/build-settings', () => ({ isMobileBuild: true }));
vi.mock('@capacitor/browser', () => ({ Browser: browser }));
afterEach(() => vi.unstubAllGlobals());

it('reloads the phone app once the in-app browser is closed, and not when it could not be opened', async () => {
  const reload = vi.fn();
  vi.stubGlobal('window', { location: { reload } });
  browser.addListener.mockResolvedValue({ remove: browser.remove });

  browser.open.mockRejectedValueOnce(new Error('No browser'));
  await expect(leaveFor('https://pay.x.co')).rejects.toThrow('No browser');

  void leaveFor('https://pay.x.co');
  await vi.waitFor(() => expect(browser.open).toHaveBeenCalledTimes(2));
  expect(reload).not.toHaveBeenCalled();
  browser.addListener.mock.lastCall?.[1]();
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
  expect(browser.remove).toHaveBeenCalledTimes(2);
});
