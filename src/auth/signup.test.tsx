import { expect, it, vi } from 'vitest';
import { finishSignup, isSigningUp, markSigningUp } from './signup';

it('tries again to complete a sign-up after the server has failed', async () => {
  const fetch = vi.fn(async () => Response.json({}, { status: 503 }));
  vi.stubGlobal('fetch', fetch);
  markSigningUp();
  await expect(finishSignup(async () => 'token')).rejects.toThrow();
  expect(isSigningUp()).toBe(true);

  fetch.mockResolvedValue(Response.json({}));
  await finishSignup(async () => 'token');
  expect(isSigningUp()).toBe(false);
});
