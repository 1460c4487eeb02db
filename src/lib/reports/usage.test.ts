import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { setDevice } from '../device/test-device';

const server = vi.fn<(address: string, ask: RequestInit) => Promise<Response>>();
type ShellEvent = { isActive?: boolean; canGoBack?: boolean };
const shell = { tell: new Map<string, (event: ShellEvent) => void>(), remove: vi.fn(), minimizeApp: vi.fn() };
vi.mock('@capacitor/app', () => ({
  App: {
    getInfo: async () => ({ version: '1.4', build: '6' }),
    addListener: async (name: string, listener: (event: ShellEvent) => void) => {
      shell.tell.set(name, listener);
      return { remove: shell.remove };
    },
    minimizeApp: () => shell.minimizeApp(),
  },
}));

function page(kept: Record<string, string> | null = {}, settings: Record<string, string> = {}) {
  const store = setDevice(kept);
  for (const [name, value] of Object.entries({ PLOVRIN_API_URL: '/api', PLOVRIN_REVISION: '0123456789', ...settings }))
    vi.stubEnv(name, value);
  vi.stubGlobal(
    'fetch',
    server.mockImplementation(async () => new Response(null, { status: 204 })),
  );
  return import('./usage').then((usage) => ({ store, ...usage }));
}

const events = () =>
  server.mock.calls.map(([, ask]) => JSON.parse(String(ask.body)) as { name: string; visitor_id: string });

beforeEach(() => void vi.clearAllMocks());
afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
});

describe('a usage event', () => {
  it('says what was used by which visitor, and outlives the page', async () => {
    const visitor = '0d1f7f6e-3f0a-4c8e-9d55-0123456789ab';
    const { trackUsage, setUsageTokenGetter } = await page({
      'plovrin.visitor': visitor,
      'plovrin.organizationId': '12',
    });
    await trackUsage('opened', '/app');
    const headers = { 'Content-Type': 'application/json', 'X-Client-Platform': 'web', 'X-Client-Build': '0123456' };
    expect(server.mock.lastCall).toEqual([
      '/api/events',
      {
        method: 'POST',
        keepalive: true,
        headers,
        body: JSON.stringify({ name: 'opened', visitor_id: visitor, page: '/app' }),
      },
    ]);
    setUsageTokenGetter(async () => 'token');
    await trackUsage('opened', '');
    expect(server.mock.lastCall?.[1].headers).toEqual({ ...headers, Authorization: 'Bearer token' });
    expect(events().at(-1)).toEqual({ name: 'opened', visitor_id: visitor });
  });

  it('never fails: without a token, a connection or an API', async () => {
    const { trackUsage, setUsageTokenGetter } = await page();
    setUsageTokenGetter(() => Promise.reject(new Error('expired')));
    server.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await trackUsage('opened');
    expect(server.mock.lastCall?.[1].headers).not.toHaveProperty('Authorization');
    const sample = await page({}, { PLOVRIN_API_URL: '' });
    await sample.trackUsage('opened');
    expect(server).toHaveBeenCalledOnce();
  });

  it.each([['short-7'], ['under_score'], [null]])('gets a new visitor id in place of %s', async (id) => {
    const { trackUsage, store } = await page(id === null ? null : { 'plovrin.visitor': id });
    await trackUsage('a');
    await trackUsage('b');
    const [first, second] = events();
    expect(first?.visitor_id).toMatch(/^[0-9a-f-]{36}$/);
    expect(second?.visitor_id).toBe(first?.visitor_id);
    expect(store.get('plovrin.visitor')).toBe(id === null ? undefined : first?.visitor_id);
  });
});

describe('the phone app', () => {
  it('tells when it opens, leaves and comes back, until it is stopped', async () => {
    vi.stubGlobal('Capacitor', { getPlatform: () => 'android' });
    const { watchAppLifecycle } = await page({}, { PLOVRIN_TARGET: 'mobile' });
    const stop = await watchAppLifecycle();
    shell.tell.get('appStateChange')?.({ isActive: false });
    shell.tell.get('appStateChange')?.({ isActive: true });
    await vi.waitFor(() =>
      expect(events().map(({ name }) => name)).toEqual(['app_open', 'app_background', 'app_foreground']),
    );
    stop();
    expect(shell.remove).toHaveBeenCalledTimes(shell.tell.size);
  });

  it.each<[string, { canGoBack: boolean; isTaken?: boolean }, number, number]>([
    ['goes back while there is a page before this one', { canGoBack: true }, 1, 0],
    ['hides the app on its first page', { canGoBack: false }, 0, 1],
    ['leaves the app open when something on its first page takes the press', { canGoBack: false, isTaken: true }, 0, 0],
  ])('by Android’s Back %s', async (_, { canGoBack, isTaken }, goes, hides) => {
    const back = vi.fn();
    const pageWindow = Object.assign(new EventTarget(), { history: { back } });
    vi.stubGlobal('window', pageWindow);
    vi.stubGlobal('Capacitor', { getPlatform: () => 'android' });
    const { watchAppLifecycle } = await page({}, { PLOVRIN_TARGET: 'mobile' });
    await watchAppLifecycle();
    if (isTaken) pageWindow.addEventListener('plovrin:back', (event) => event.preventDefault());
    shell.tell.get('backButton')?.({ canGoBack });
    expect(back).toHaveBeenCalledTimes(goes);
    expect(shell.minimizeApp).toHaveBeenCalledTimes(hides);
  });

  it.each([
    ['web', 'android'],
    ['mobile', 'web'],
  ])('is not watched in the %s build on %s', async (target, platform) => {
    vi.stubGlobal('Capacitor', { getPlatform: () => platform });
    const { watchAppLifecycle } = await page({}, { PLOVRIN_TARGET: target });
    (await watchAppLifecycle())();
    expect(server).not.toHaveBeenCalled();
  });
});
