import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { getRecaptchaToken } from './recaptcha';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubEnv('PLOVRIN_RECAPTCHA_SITE_KEY', 'site');
  vi.spyOn(document.head, 'append').mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const never = () => new Promise<string>(() => {});

it.each([
  ['check that does not answer', { ready: (then: () => void) => then(), execute: never }],
  ['script that does not arrive', undefined],
])('a robot %s ends after a while', async (_, grecaptcha) => {
  vi.stubGlobal('grecaptcha', grecaptcha);
  const ended = vi.fn();
  getRecaptchaToken().catch(ended);
  await vi.advanceTimersByTimeAsync(9_000);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(12_000);
  expect(ended).toHaveBeenCalledOnce();
});
