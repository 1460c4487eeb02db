import { expect, it, vi } from 'vitest';
import { hostedSignIn } from './sign-in-client';

vi.mock('./hosted-sign-in', () => {
  throw new TypeError('Failed to fetch dynamically imported module: /assets/hosted-sign-in.js');
});

it('says what helps when its library does not arrive', async () => {
  const told = 'Could not load the sign-in. Check your connection, then reload the page.';
  const client = hostedSignIn();
  const failure = await new Promise<Error>((resolve) => client.watch(() => {}, resolve));
  expect(failure.message).toBe(told);
  await expect(client.signInWithPassword('ana@x.co', 'secret')).rejects.toThrow(told);
});
