import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setDevice } from '../device/test-device';

type Listener = (event: object) => void;
const phone = vi.hoisted(() => ({
  listeners: new Map<string, Listener>(),
  permission: 'prompt',
  asked: [] as string[],
  maker: 'Google',
}));
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    addListener: async (name: string, listener: Listener) => void phone.listeners.set(name, listener),
    checkPermissions: async () => ({ receive: phone.permission }),
    requestPermissions: async () => {
      phone.asked.push('permission');
      if (phone.permission === 'prompt') phone.permission = 'granted';
      return { receive: phone.permission };
    },
    createChannel: async ({ id }: { id: string }) => void phone.asked.push(id),
    register: async () => {
      phone.asked.push('token');
      phone.listeners.get('registration')?.({ value: 'token-1' });
    },
  },
}));
vi.mock('@capacitor/device', () => ({ Device: { getInfo: async () => ({ manufacturer: phone.maker }) } }));
vi.mock('@capacitor/app', () => ({ App: { getInfo: async () => ({ version: '1', build: '1' }) } }));

const server = vi.fn<(address: string, ask: RequestInit) => Promise<Response>>();
const requests = () => server.mock.calls.map(([path, { method, body }]) => [method, path, body]);
const getToken = async () => 'ana';
const hinted = vi.fn();

async function start(platform: string, kept: Record<string, string> = {}, target = 'mobile') {
  vi.stubEnv('PLOVRIN_TARGET', target);
  vi.stubEnv('PLOVRIN_API_URL', '/api');
  vi.stubGlobal('Capacitor', { getPlatform: () => platform });
  vi.stubGlobal('fetch', server);
  const store = setDevice(kept);
  return { store, ...(await import('./phone-push')), ...(await import('./background-push')) };
}

beforeEach(() => {
  Object.assign(phone, { listeners: new Map(), permission: 'prompt', asked: [], maker: 'Google' });
  server.mockReset().mockImplementation(async () => new Response(null, { status: 204 }));
  hinted.mockReset();
  window.addEventListener('plovrin:background-push-hint', hinted);
});
afterEach(() => {
  window.removeEventListener('plovrin:background-push-hint', hinted);
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

it.each([
  ['android', ['permission', 'plovrin_notifications', 'token'], 1],
  ['ios', ['permission', 'token'], 0],
])('registers a phone with %s once, and takes it off the list before signing out', async (platform, asked, hints) => {
  const { enableNativePush, disableNativePush, store } = await start(platform);
  await enableNativePush(getToken);
  await enableNativePush(getToken);
  await vi.waitFor(() => expect(server).toHaveBeenCalledOnce());
  const id = store.get('plovrin.pushInstallId');
  const path = `/api/realtime/push-devices/${id}`;
  expect(phone.asked).toEqual(asked);
  expect(hinted).toHaveBeenCalledTimes(hints);
  expect(requests()).toEqual([['PUT', path, JSON.stringify({ platform, token: 'token-1' })]]);

  await disableNativePush(getToken);
  phone.listeners.get('registration')?.({ value: 'too late' });
  await enableNativePush(getToken);
  await vi.waitFor(() => expect(server).toHaveBeenCalledTimes(3));
  expect(requests().map(([method, to]) => [method, to])).toEqual([
    ['PUT', path],
    ['DELETE', path],
    ['PUT', path],
  ]);
});

it('respects a refusal, and looks again the next time', async () => {
  phone.permission = 'denied';
  const { enableNativePush } = await start('android');
  await enableNativePush(getToken);
  expect(phone.asked).toEqual([]);
  phone.permission = 'granted';
  await enableNativePush(getToken);
  expect(phone.asked).toContain('token');
});

it('tries again after the server has not taken the phone', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  server.mockResolvedValueOnce(Response.json({}, { status: 500 }));
  const { enableNativePush } = await start('ios');
  await enableNativePush(getToken);
  await vi.waitFor(() => expect(log).toHaveBeenCalledWith('push device registration failed:', expect.anything()));
  await enableNativePush(getToken);
  await vi.waitFor(() => expect(server).toHaveBeenCalledTimes(2));
  log.mockRestore();
});

it('takes the phone off the list only after it was put there, however soon somebody signs out', async () => {
  let take = (_: Response) => {};
  server.mockReturnValueOnce(new Promise((resolve) => (take = resolve)));
  const { enableNativePush, disableNativePush } = await start('ios');
  await enableNativePush(getToken);
  await vi.waitFor(() => expect(server).toHaveBeenCalledOnce());
  const disabled = disableNativePush(getToken);
  await new Promise((resolve) => setTimeout(resolve));
  expect(server).toHaveBeenCalledOnce();
  take(new Response(null, { status: 204 }));
  await disabled;
  expect(requests().map(([method]) => method)).toEqual(['PUT', 'DELETE']);
});

it('does nothing in a browser', async () => {
  const { enableNativePush, disableNativePush } = await start('web', { 'plovrin.pushInstallId': 'x' }, 'web');
  await enableNativePush(getToken);
  await disableNativePush(getToken);
  expect([phone.asked, requests()]).toEqual([[], []]);
});

it.each([
  ['/app/work?work=live-2', '/app/work?work=live-2'],
  ['//evil.test/app', '/app'],
  ['/\\evil.test/app', '/app'],
  ['/\t/evil.test/app?org=9', '/app'],
  ['https://evil.test/app', '/app'],
  [undefined, '/app'],
])('a tap on a notice that names %s leads to %s', async (url, place) => {
  window.history.replaceState(null, '', '/app');
  const { enableNativePush } = await start('ios');
  await enableNativePush(getToken);
  phone.listeners.get('pushNotificationActionPerformed')?.({ notification: { data: { url } } });
  expect(window.location.pathname + window.location.search).toBe(place);
});

it.each([
  ['its own organization within the page', 7, []],
  ['another organization by a page load', 9, [['https://localhost/app/work?work=live-2&org=9']]],
])('a tap opens a record of %s', async (_, organization, loads) => {
  const { enableNativePush } = await start('android', { 'plovrin.organizationId': '7' });
  await enableNativePush(getToken);
  const assign = vi.fn();
  vi.stubGlobal('location', { href: 'https://localhost/app', host: 'localhost', assign });
  const url = `/app/work?work=live-2&org=${organization}`;
  phone.listeners.get('pushNotificationActionPerformed')?.({ notification: { data: { url } } });
  expect(assign.mock.calls).toEqual(loads);
});

it.each([
  ['android', ' Redmi ', 'Xiaomi'],
  ['android', 'HONOR', 'Huawei'],
  ['android', 'Google', undefined],
  ['ios', 'Xiaomi', undefined],
])('on %s, a phone by %s is explained as %s', async (platform, maker, brand) => {
  phone.maker = maker;
  const { deviceBackgroundHint } = await start(platform);
  expect((await deviceBackgroundHint())?.brand).toBe(brand);
});
