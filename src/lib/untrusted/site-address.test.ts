import { readFileSync } from 'node:fs';
import { expect, it, vi } from 'vitest';
import { addressWithinSite, SERVICE_WORKER } from './site-address';

const PAGE = 'https://preview.test/app/money';

type Window = { url: string; focus: () => void; postMessage: (data: object, ports: MessagePort[]) => void };

/** Runs the site's service worker script with the given open windows. */
function worker(windows: Window[] = []) {
  const handlers = new Map<string, (event: object) => void>();
  const self = {
    location: new URL(SERVICE_WORKER, PAGE),
    addEventListener: (name: string, handler: (event: object) => void) => void handlers.set(name, handler),
    registration: { showNotification: vi.fn() },
    clients: {
      matchAll: async () => windows,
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

it('shows what is pushed', async () => {
  const { raise, showNotification } = worker();
  const push = (data: unknown) => raise('push', { data: { json: () => data } });
  await raise('push', { data: null });
  const data = { kind: 'mention', url: '/app/chat' };
  await push({ notification: { title: 'Ana', body: 'Hello' }, data });
  await push({ notification: { title: 'Ana', body: 'Hello', data } });
  await push({});
  expect(showNotification.mock.calls).toEqual([
    ['Ana', { body: 'Hello', tag: 'mention', data }],
    ['Ana', { body: 'Hello', tag: 'mention', data }],
    ['Plovrin', { body: undefined, tag: undefined, data: {} }],
  ]);
});

it.each([
  ['the workspace that takes it, and never in a signing page', ['/sign/x', '/app/login', '/app/money', '/app/work'], 2],
  ['a new window when no page takes it', ['/sign/x', '/app/login'], undefined],
])('a pressed notice opens in %s', async (_, paths, taker) => {
  const told = vi.fn();
  const windows = paths.map((path) => ({
    url: `https://preview.test${path}`,
    focus: vi.fn(async () => {}),
    postMessage(data: object, [port]: MessagePort[]) {
      told(path, data);
      if (path !== '/app/login') port?.postMessage('taken');
    },
  }));
  const { raise, openWindow } = worker(windows);
  const data = { url: '/app/work?work=live-2', organization_id: 8 };
  const close = vi.fn();
  await raise('notificationclick', { notification: { close, data } });
  expect(close).toHaveBeenCalledOnce();
  expect(told.mock.calls).toEqual(paths.slice(1, (taker ?? paths.length) + 1).map((path) => [path, data]));
  expect(windows.findIndex(({ focus }) => focus.mock.calls.length > 0)).toBe(taker ?? -1);
  expect(openWindow.mock.calls).toEqual(taker ? [] : [['https://preview.test/app/work?work=live-2&org=8']]);
});
