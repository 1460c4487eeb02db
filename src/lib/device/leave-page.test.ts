import { afterEach, expect, it, vi } from 'vitest';
import { setAtStake } from '../leaving';
import { leavePage } from './leave-page';

afterEach(() => {
  vi.unstubAllGlobals();
});

it.each([
  ['https://plovrin.example/app', '/bill/abc', true],
  ['https://plovrin.example/app', 'https://pay.x.co/1', true],
  ['https://plovrin.example/app', 'javascript:alert(1)', false],
  ['https://plovrin.example/app', '', false],
  ['capacitor://localhost/app', '/bill/abc', true],
  ['capacitor://localhost/app', 'capacitor://elsewhere/bill/abc', false],
  ['capacitor://localhost/app', 'javascript:alert(1)', false],
])('from %s, "%s" opens: %s', async (page, address, opens) => {
  const assign = vi.fn();
  const { protocol, host } = new URL(page);
  const shown = new EventTarget();
  const addEventListener = shown.addEventListener.bind(shown);
  vi.stubGlobal('window', { location: { href: page, protocol, host, assign }, addEventListener });
  vi.stubGlobal('document', { hidden: true });
  const isBack = vi.fn();
  const leaving = leavePage(address).then(isBack, () => {});
  expect(assign).toHaveBeenCalledTimes(opens ? 1 : 0);

  // The phone shows an outside address in its own browser, and the app stays as it was left.
  shown.dispatchEvent(new Event('visibilitychange'));
  await Promise.resolve();
  expect(isBack).not.toHaveBeenCalled();
  vi.stubGlobal('document', { hidden: false });
  shown.dispatchEvent(new Event('visibilitychange'));
  await leaving;
  expect(isBack).toHaveBeenCalledTimes(opens ? 1 : 0);
});

it('is back when the person stays because something is half typed', async () => {
  vi.useFakeTimers();
  const location = { href: 'https://plovrin.example/app', assign() {} };
  vi.stubGlobal('window', Object.assign(new EventTarget(), { location }));
  vi.stubGlobal('document', { hidden: false });
  const comment = {};
  setAtStake(comment, true);
  const isBack = vi.fn();
  void leavePage('https://pay.x.co/1').then(isBack);
  await vi.runAllTimersAsync();
  expect(isBack).toHaveBeenCalledOnce();
  setAtStake(comment, false);
  vi.useRealTimers();
});
