import { afterEach, expect, it, vi } from 'vitest';
import { leaveFor } from './leave-page';

afterEach(() => vi.unstubAllGlobals());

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
  const addEventListener = (_: string, restored: () => void) => restored();
  vi.stubGlobal('window', { location: { href: page, protocol, host, assign }, addEventListener });
  await leaveFor(address).catch(() => {});
  expect(assign).toHaveBeenCalledTimes(opens ? 1 : 0);
});
