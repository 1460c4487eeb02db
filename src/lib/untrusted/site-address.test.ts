import { readFileSync } from 'node:fs';
import { expect, it, vi } from 'vitest';
import { addressWithinSite, SERVICE_WORKER } from './site-address';

const PAGE = 'https://preview.test/app/money';

type Window = {
  isControlled: boolean;
  focus: () => Promise<unknown>;
  navigate: (address: string) => Promise<unknown>;
};

/** Runs the site's service worker script with the given open windows. */
function worker(windows: Window[] = []) {
  const handlers = new Map<string, (event: object) => void>();
  const self = {
    location: new URL(SERVICE_WORKER, PAGE),
    addEventListener: (name: string, handler: (event: object) => void) => void handlers.set(name, handler),
    registration: { showNotification: vi.fn() },
    clients: {
      claim: vi.fn(),
      matchAll: async ({ includeUncontrolled = false }) =>
        windows.filter(({ isControlled }) => isControlled || includeUncontrolled),
      openWindow: vi.fn(),
    },
  };
  new Function('self', readFileSync('public/service-worker.js', 'utf8'))(self);
  return {
    ...self.registration,
    ...self.clients,
    async raise(name: string, event: object = {}) {
      let done: unknown;
      handlers.get(name)?.({ ...event, waitUntil: (work: unknown) => (done = work) });
      await done;
    },
  };
}
const click = (url?: unknown) => ({ notification: { close: vi.fn(), data: url === undefined ? null : { url } } });

it.each([
  ['/app/money?invoice=live-7#pay', '/app/money?invoice=live-7#pay'],
  ['https://preview.test/app/work', '/app/work'],
  ['https://plovrin.example/app/work', '/app/work'],
  ['https://www.plovrin.example/app/work?work=live-2', '/app/work?work=live-2'],
  ['https://plovrin.example//evil.test/', '//evil.test/'],
  ['https://evil.test/app', '/app'],
  ['https://plovrin.example.evil.test/x', '/app'],
  ['https://plovrin.example@evil.test/x', '/app'],
  ['//evil.test/x', '/app'],
  ['/\\evil.test/x', '/app'],
  ['javascript:alert(1)', '/app'],
  ['https://', '/app'],
  ['', '/app'],
  [undefined, '/app'],
])('a notice that names %j leads to %s, in the page and in the service worker', async (address, path) => {
  const target = `https://preview.test${path}`;
  expect(addressWithinSite(address, PAGE)).toBe(target);
  const { raise, openWindow } = worker();
  await raise('notificationclick', click(address));
  expect(openWindow).toHaveBeenCalledExactlyOnceWith(target);
});

it('shows what is pushed, and takes over open windows so that it can lead them', async () => {
  const { raise, showNotification, claim } = worker();
  await raise('activate');
  expect(claim).toHaveBeenCalledOnce();
  const push = (data: unknown) => raise('push', { data: { json: () => data } });
  await raise('push', { data: null });
  const data = { kind: 'mention', url: '/app/chat' };
  await push({ notification: { title: 'Ana', body: 'Hello' }, data });
  await push({});
  expect(showNotification.mock.calls).toEqual([
    ['Ana', { body: 'Hello', tag: 'mention', data }],
    ['Plovrin', { body: undefined, tag: undefined, data: {} }],
  ]);
});

it.each([
  ['the first window that can be focused', ['shut', 'open', 'open'], 1, false],
  ['a window that it may lead, before any other', ['stray', 'open'], 1, false],
  ['a new one when no window can be focused', ['shut', 'stray'], undefined, true],
  ['a new one when the window refuses to go there', ['stuck', 'open'], 0, true],
])('a click opens the page in %s', async (_, kinds, sent, opensNew) => {
  const windows = kinds.map((kind) => {
    const navigate = vi.fn(async () => {
      if (kind === 'stuck') throw new TypeError('Not now');
    });
    const window = {
      isControlled: kind !== 'stray',
      navigate,
      focus: async () => {
        if (kind === 'shut') throw new TypeError('Not allowed');
        return window;
      },
    };
    return window;
  });
  const { raise, openWindow } = worker(windows);
  const event = click('/app/work');
  await raise('notificationclick', event);
  expect(event.notification.close).toHaveBeenCalledOnce();
  expect(windows.map(({ navigate }) => navigate.mock.calls.length)).toEqual(kinds.map((_, i) => (i === sent ? 1 : 0)));
  expect(openWindow).toHaveBeenCalledTimes(opensNew ? 1 : 0);
});
