import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { endPushOfOthers, startPushFor } from './web-push';

const unsubscribe = vi.fn(async () => true);
let subscription: { unsubscribe: typeof unsubscribe } | null;
const isRegistered = () => localStorage.getItem('ably.push.deviceId') !== null;

beforeEach(async () => {
  subscription = { unsubscribe };
  const pushManager = { getSubscription: async () => subscription };
  vi.stubGlobal('navigator', { serviceWorker: { getRegistration: async () => ({ pushManager }) } });
  await startPushFor('ana');
  localStorage.setItem('ably.push.deviceId', '1');
  unsubscribe.mockClear();
});
afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
});

it.each([
  ['ends when nobody is signed in', undefined, false],
  ['ends when somebody else is', 'ben', false],
  ['stays when the same person is', 'ana', true],
])('a subscription %s', async (_, userId, stays) => {
  await endPushOfOthers(userId);
  expect(unsubscribe).toHaveBeenCalledTimes(stays ? 0 : 1);
  expect(isRegistered()).toBe(stays);
});

it('forgets a registration whose subscription is gone, because the person has blocked notifications meanwhile', async () => {
  subscription = null;
  await endPushOfOthers('ana');
  expect(isRegistered()).toBe(false);
});

it('subscribes nobody while the previous subscription can not be ended', async () => {
  unsubscribe.mockRejectedValueOnce(new Error('offline'));
  await expect(endPushOfOthers()).rejects.toThrow();
  unsubscribe.mockRejectedValueOnce(new Error('offline'));
  await expect(startPushFor('ben')).rejects.toThrow();
  await startPushFor('ben');
  expect(unsubscribe).toHaveBeenCalledTimes(3);
  await endPushOfOthers('ben');
  expect(unsubscribe).toHaveBeenCalledTimes(3);
});
