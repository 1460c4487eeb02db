/*
 * Checks which settings stop a build, what an operator is told about the rest, and that other
 * modes ignore real values. The first two tests pass settings in directly, though `remarksOn` also
 * looks at files under the working directory. The last one calls `readSettings`, which changes
 * `process.env` itself.
 */
import { expect, it, vi } from 'vitest';
import { faultsIn, readSettings, remarksOn } from './build-settings.ts';

it.each([
  [{ PLOVRIN_API_URL: 'api.x.co' }, /^PLOVRIN_API_URL is "api\.x\.co", but must begin/],
  [{ PLOVRIN_API_URL: '/api', PLOVRIN_TARGET: 'mobile' }, /a phone needs the full address/],
  [{ PLOVRIN_IOS_APP_URL: 'ftp://x.co' }, /^PLOVRIN_IOS_APP_URL/],
  [{ PLOVRIN_ERROR_REPORTS_URL: 'https://x.co/1' }, /must be a Sentry DSN/],
  [{ PLOVRIN_API_URL: '/api', PLOVRIN_ERROR_REPORTS_URL: 'https://key@x.co/1', PLOVRIN_X_URL: '' }, null],
])('a build with %j is refused for %s', (settings, why) => {
  // With no faults the joined text is empty, which the `null` row expects: "/api" will do outside
  // a phone, and an empty address is skipped.
  const faults = faultsIn(settings).join('\n');
  if (why) expect(faults).toMatch(why);
  else expect(faults).toBe('');
});

const SIGN_IN = { PLOVRIN_SIGN_IN_API_KEY: 'k', PLOVRIN_SIGN_IN_AUTH_DOMAIN: 'x.co', PLOVRIN_SIGN_IN_PROJECT_ID: 'p' };

it('a build tells what kind it is, and what is still an example', () => {
  const told = (settings: Record<string, string>) => remarksOn(settings).join('\n');
  expect(told({})).toContain('sample workspace');
  expect(told({ PLOVRIN_API_URL: '/api' })).toMatch(/WARNING: an API is set, but no sign-in/);
  expect(told(SIGN_IN)).toMatch(/WARNING: sign-in is set, but no API/);
  const real = told({ PLOVRIN_API_URL: '/api', ...SIGN_IN, PLOVRIN_SITE_HOST: 'plovrin.example' });
  expect(real).not.toMatch(/WARNING|sample workspace/);
  // The closing line break requires a further example after the host, which comes from the files
  // on disk.
  expect(real).toMatch(/Still examples:\n {2}PLOVRIN_SITE_HOST\n/);
});

it('the demo and the tests see no settings of a real build', () => {
  vi.stubEnv('PLOVRIN_API_URL', 'https://api.x.co');
  // The order counts: `readSettings` deletes the stubbed variable before the second element reads
  // it.
  expect([readSettings('sample').PLOVRIN_API_URL, process.env.PLOVRIN_API_URL]).toEqual([undefined, undefined]);
  expect(readSettings('stand-in').PLOVRIN_API_URL).toBe('/api');
});
