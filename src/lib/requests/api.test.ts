import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { setDevice } from '../device/test-device';

const server = vi.fn<(address: string, ask: RequestInit) => Promise<Response>>();
const getToken = vi.fn(async (fresh: boolean) => (fresh ? 'fresh' : 'old'));
const heard = vi.fn();

/** Imports the API client afresh, as a page load would. */
async function page({ api = 'https://api.x.co/v1//', kept = {} as Record<string, string> | null } = {}) {
  const store = setDevice(kept);
  vi.stubEnv('PLOVRIN_API_URL', api);
  vi.stubEnv('PLOVRIN_REVISION', '0123456789abcdef');
  vi.stubGlobal('fetch', server);
  vi.stubGlobal('window', new EventTarget());
  for (const event of ['google-reconnect', 'stripe-reconnect', 'mfa-gate']) {
    window.addEventListener(`plovrin:${event}`, (raised) => heard(event, (raised as CustomEvent).detail));
  }
  return {
    store,
    ...(await import('./api')),
    ...(await import('./api-error')),
    ...(await import('./headers')),
    ...(await import('./two-step')),
    ...(await import('../build-settings')),
  };
}

const answers = (...all: Response[]) => {
  for (const answer of all) server.mockResolvedValueOnce(answer);
};
const sent = (call = -1) => {
  const [address, ask] = server.mock.calls.at(call) ?? [];
  return { address, method: ask?.method, body: ask?.body, headers: Object.fromEntries(new Headers(ask?.headers)) };
};
const failed = (status: number, body: unknown = {}) => Response.json(body, { status });

afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.resetAllMocks();
});

describe('a request', () => {
  it('says who asks, from where and for which organization', async () => {
    const kept = { 'plovrin.device.id': 'A_device-id_0123', 'plovrin.organizationId': '12', 'plovrin.mfa.proof': 'p' };
    const { apiGet, setProof } = await page({ kept });
    const headers = {
      accept: 'application/json',
      authorization: 'Bearer old',
      'x-client-build': '0123456',
      'x-client-platform': 'web',
      'x-device-id': 'A_device-id_0123',
      'x-organization-id': '12',
    };
    answers(Response.json([1]), Response.json([2]));
    expect(await apiGet('/a?b=1', getToken, { 'X-More': '1', Authorization: 'mine' })).toEqual([1]);
    expect(sent()).toEqual({
      address: 'https://api.x.co/v1/a?b=1',
      method: 'GET',
      body: undefined,
      headers: { ...headers, 'x-mfa-proof': 'p', 'x-more': '1' },
    });
    expect(server.mock.lastCall?.[1].cache).toBe('no-store');
    setProof(null);
    await apiGet('/a', getToken);
    expect(sent().headers).toEqual(headers);
  });

  it.each([
    [undefined, undefined, undefined],
    [null, 'null', 'application/json'],
    [{ a: 1 }, '{"a":1}', 'application/json'],
  ])('with the body %j', async (body, text, type) => {
    const { apiPost } = await page();
    answers(Response.json({}));
    await apiPost('/a', body, getToken);
    expect(sent().body).toBe(text);
    expect(sent().headers['content-type']).toBe(type);
  });

  it('is repeated once with a fresh token after a 401, and after nothing else', async () => {
    const { apiGet, apiDelete } = await page();
    answers(failed(401), Response.json('in'), failed(401), failed(401), failed(403));
    expect(await apiGet('/a', getToken)).toBe('in');
    expect(getToken.mock.calls).toEqual([[false], [true]]);
    expect(sent().headers.authorization).toBe('Bearer fresh');
    await expect(apiGet('/a', getToken)).rejects.toMatchObject({ status: 401 });
    await expect(apiDelete('/a', getToken)).rejects.toMatchObject({ status: 403 });
    expect(server).toHaveBeenCalledTimes(5);
  });

  it('yields nothing for 204, and fails for an answer that is no JSON', async () => {
    const { apiDelete } = await page();
    answers(new Response(null, { status: 204 }), new Response(''));
    expect(await apiDelete('/a', getToken)).toBeUndefined();
    await expect(apiDelete('/a', getToken)).rejects.toBeInstanceOf(SyntaxError);
  });

  it('tells a lost connection from a token that could not be had', async () => {
    const { apiGet, UNREACHABLE } = await page();
    answers(failed(401));
    server.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await expect(apiGet('/a', getToken)).rejects.toMatchObject({ name: 'ApiError', status: 0, message: UNREACHABLE });
    answers(new Response(new ReadableStream({ pull: (stream) => stream.error(new TypeError('network error')) })));
    await expect(apiGet('/a', getToken)).rejects.toMatchObject({ name: 'ApiError', status: 0, message: UNREACHABLE });
    const failure = new Error('no token');
    getToken.mockRejectedValueOnce(failure);
    await expect(apiGet('/a', getToken)).rejects.toBe(failure);
    expect(server).toHaveBeenCalledTimes(3);
  });

  it('gives up a read that is never answered or stalls, but neither a write nor a file that has begun', async () => {
    const { apiGet, apiPost, send, UNREACHABLE } = await page();
    const silence = ({ signal }: RequestInit) =>
      new Promise<never>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)));
    const stalling = (type: string) => async (_: string, ask: RequestInit) =>
      new Response(new ReadableStream({ pull: () => silence(ask) }), { headers: { 'Content-Type': type } });
    const cases = [
      [() => apiGet('/a', getToken), (_: string, ask: RequestInit) => silence(ask), UNREACHABLE],
      [() => apiGet('/a', getToken), stalling('application/json'), UNREACHABLE],
      [() => apiPost('/a', {}, getToken), (_: string, ask: RequestInit) => silence(ask), 'waiting'],
      [async () => (await send('/a', {})).blob(), stalling('application/pdf'), 'waiting'],
    ] as const;
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    onTestFinished(() => void vi.useRealTimers());
    for (const [call, answer, expected] of cases) {
      let outcome = 'waiting';
      server.mockImplementationOnce(answer);
      call().catch((failure) => {
        outcome = failure.message;
      });
      await vi.advanceTimersByTimeAsync(60_000);
      expect(outcome).toBe('waiting');
      await vi.advanceTimersByTimeAsync(600_000);
      expect(outcome).toBe(expected);
    }
  });

  it('sends a file first, then the fields that hold something', async () => {
    const { apiPostFile } = await page();
    answers(Response.json({ id: 7 }));
    const file = new File(['x'], 'a.pdf');
    expect(await apiPostFile('/files', file, getToken, { language: 'en', note: '', more: undefined })).toEqual({
      id: 7,
    });
    expect([...(sent().body as FormData)]).toEqual([
      ['file', file],
      ['language', 'en'],
    ]);
    expect(sent().headers['content-type']).toBeUndefined();
  });
});

it.each([
  ['0202-01-31', '202'],
  ['122026-02-07', '122026'],
])('with the mistyped date %s is refused before it is sent', async (date, year) => {
  const { apiPost, refuseMistypedYear } = await page();
  refuseMistypedYear(date);
  await expect(apiPost('/a', { due: date }, getToken)).rejects.toThrow(`Enter the year ${year} with four digits.`);
  expect(server).not.toHaveBeenCalled();
  answers(Response.json('kept'));
  expect(await apiPost('/a', { customer_po: '0456-12-01' }, getToken)).toBe('kept');
});

describe('the device id', () => {
  it.each([
    ['x'.repeat(15), false],
    ['a.device.id.with.dots', false],
    [`${'aZ9_-'.repeat(12)}0123`, true],
  ])('%s', async (id, stays) => {
    const { authHeaders, store } = await page({ kept: { 'plovrin.device.id': id } });
    const used = authHeaders('t')['X-Device-Id'];
    expect(used).toMatch(stays ? id : /^[0-9a-f]{32}$/);
    expect(store.get('plovrin.device.id')).toBe(used);
  });

  it('holds for the page when the device keeps nothing', async () => {
    const { authHeaders } = await page({ kept: null });
    const headers = authHeaders('t');
    expect(headers['X-Device-Id']).toMatch(/^[0-9a-f]{32}$/);
    expect(headers).not.toHaveProperty('X-Organization-Id');
    expect(authHeaders('t')).toEqual(headers);
  });

  it('is left out without a source of random numbers', async () => {
    const { authHeaders } = await page();
    vi.stubGlobal('crypto', undefined);
    expect(authHeaders('t')).not.toHaveProperty('X-Device-Id');
  });
});

it('names the version of the phone app as soon as it is known', async () => {
  const { clientHeaders } = await page();
  vi.stubGlobal('Capacitor', { getPlatform: () => 'ios' });
  vi.doMock('@capacitor/app', () => ({ App: { getInfo: async () => ({ version: '1.4', build: '6' }) } }));
  expect(clientHeaders()).toEqual({ 'X-Client-Platform': 'ios', 'X-Client-Build': '0123456' });
  await vi.waitFor(() => expect(clientHeaders()['X-Client-Version']).toBe('1.4 (6)'));
});

const slow = 'The server took too long to answer. Wait a minute, then refresh to see whether it finished.';
const ours = 'Something went wrong on our side. Try again; if it keeps happening, contact support.';
const invalid = (msg: string, loc?: unknown) => ({ detail: [{ msg, loc }], code: 'invalid' });

describe('a failed answer', () => {
  it.each([
    [409, { detail: 'Taken', code: 'taken' }, 'Taken', 'taken'],
    [409, { detail: 'Taken', code: 7 }, 'Taken', undefined],
    [409, { detail: '', code: 'taken' }, 'Something went wrong (error 409). Try again.', undefined],
    [404, null, 'Something went wrong (error 404). Try again.', undefined],
    [413, {}, 'This file is too large to upload.', undefined],
    [500, { detail: { a: 1 } }, ours, undefined],
    [501, 'text', ours, undefined],
    [502, {}, slow, undefined],
    [504, { detail: [] }, slow, undefined],
    [505, {}, ours, undefined],
    [422, invalid('Field required', ['body', 'email']), 'Email is required', 'invalid'],
    [422, invalid('Value error, too short', ['body', 'postal_code']), 'Postal code: too short', 'invalid'],
    [422, invalid('Too short', ['body']), 'Too short', 'invalid'],
    [422, invalid('Too short', ['items', 0]), 'Too short', 'invalid'],
    [422, invalid('Value error, Too short'), 'Too short', 'invalid'],
  ])('%i %j', async (status, body, message, code) => {
    const { errorFromResponse } = await page();
    expect(await errorFromResponse(failed(status, body))).toMatchObject({ name: 'ApiError', status, message, code });
    expect(heard).not.toHaveBeenCalled();
  });

  it('without JSON is told by its status', async () => {
    const { errorFromResponse } = await page();
    expect(await errorFromResponse(new Response('<h1>Bad gateway</h1>', { status: 502 }))).toMatchObject({
      message: slow,
    });
  });

  it('to a read says nothing of work that may have finished', async () => {
    const { apiGet, apiPost } = await page();
    answers(failed(503), failed(503));
    await expect(apiGet('/a', getToken)).rejects.toThrow('The server took too long to answer. Try again.');
    await expect(apiPost('/a', {}, getToken)).rejects.toThrow(slow);
  });

  it.each([
    ['google_reconnect', 'google-reconnect', 'Do it'],
    ['google_not_connected', 'google-reconnect', 'Do it'],
    ['stripe_reconnect', 'stripe-reconnect', 'Do it'],
    ['mfa_required', 'mfa-gate', undefined],
    ['mfa_enrollment_required', 'mfa-gate', undefined],
    ['sign_in_check_required', 'mfa-gate', undefined],
  ])('with the code %s is announced before the caller hears of it', async (code, event, detail) => {
    const { apiGet, apiGetQuietly } = await page();
    answers(
      failed(403, { detail: 'Do it', code }),
      failed(403, { detail: '', code }),
      failed(403, { detail: 'Do it', code }),
    );
    await apiGet('/a', getToken).catch(() => expect(heard).toHaveBeenCalledOnce());
    expect(heard.mock.calls).toEqual([[event, detail]]);
    await expect(apiGet('/a', getToken)).rejects.toMatchObject({ code: undefined });
    expect(heard).toHaveBeenCalledOnce();
    // Every gate event reloads /me, so a refusal of /me itself must not raise another.
    await expect(apiGetQuietly('/me', getToken)).rejects.toMatchObject({ code });
    expect(heard).toHaveBeenCalledTimes(event === 'mfa-gate' ? 1 : 2);
  });
});

it('has a text for everything that can be caught', async () => {
  const { describeApiError, ApiError, UNREACHABLE, isApiConfigured } = await page({ api: '/' });
  expect(isApiConfigured).toBe(false);
  expect(describeApiError(new ApiError(409, 'Taken'))).toBe('Taken');
  expect(describeApiError(new ApiError(0, ''))).toBe(UNREACHABLE);
  expect(describeApiError(new ApiError(401, ''))).toBe('Your session has ended. Sign in again.');
  expect(describeApiError(new Error('no token'))).toBe('no token');
  for (const other of [new ApiError(500, ''), new Error(''), 'text', null]) {
    expect(describeApiError(other)).toBe('Something went wrong. Try again.');
  }
});
