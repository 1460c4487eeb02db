import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';

const server = vi.fn<(address: string, ask: RequestInit) => Promise<Response>>();
const getToken = vi.fn(async (fresh: boolean) => (fresh ? 'fresh' : 'old'));
const phone = { platform: 'android', requestPermissions: vi.fn(), writeFile: vi.fn(), share: vi.fn() };
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'CACHE', ExternalStorage: 'EXTERNAL_STORAGE' },
  Filesystem: phone,
}));
vi.mock('@capacitor/share', () => ({ Share: phone }));
const browser = { open: vi.fn() };
vi.mock('@capacitor/browser', () => ({ Browser: browser }));

async function files(target = 'web') {
  vi.resetModules();
  vi.stubEnv('PLOVRIN_API_URL', 'https://api.x.co');
  vi.stubEnv('PLOVRIN_TARGET', target);
  return import('./save-file');
}

beforeEach(() => {
  vi.stubGlobal('fetch', server);
  vi.stubGlobal('Capacitor', { getPlatform: () => phone.platform });
  phone.requestPermissions.mockResolvedValue({ publicStorage: 'granted' });
  phone.writeFile.mockImplementation(async ({ path }) => ({ uri: `file:///${path}` }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.resetAllMocks();
  vi.restoreAllMocks();
});

describe('a file of the server', () => {
  it('comes after one fresh token, with what the caller wants to be sent', async () => {
    const { fetchAuthedBlob } = await files();
    server.mockResolvedValueOnce(new Response('', { status: 401 })).mockResolvedValueOnce(new Response('%PDF'));
    const headers = { Accept: '*/*', Authorization: 'mine' };
    const file = await fetchAuthedBlob('/report', getToken, { method: 'POST', body: '{}', headers });
    expect(await file.text()).toBe('%PDF');
    const [address, ask] = server.mock.lastCall ?? [];
    expect([address, ask?.method, ask?.body, ask?.cache]).toEqual([
      'https://api.x.co/report',
      'POST',
      '{}',
      'no-store',
    ]);
    const sent = new Headers(ask?.headers);
    expect([sent.get('Accept'), sent.get('Authorization')]).toEqual(['*/*', 'Bearer fresh']);
  });

  it('fails with the status, or with none when the connection is lost before its end', async () => {
    const { fetchAuthedBlob } = await files();
    const broken = new Response(new ReadableStream({ pull: (stream) => stream.error(new TypeError('network error')) }));
    server.mockResolvedValueOnce(Response.json({ detail: 'x' }, { status: 500 }));
    server.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValueOnce(broken);
    await expect(fetchAuthedBlob('/a', getToken)).rejects.toMatchObject({ status: 500, message: 'HTTP 500' });
    const offline = { name: 'ApiError', status: 0, message: 'Could not reach the API' };
    await expect(fetchAuthedBlob('/a', getToken)).rejects.toMatchObject(offline);
    await expect(fetchAuthedBlob('/a', getToken)).rejects.toMatchObject(offline);
  });
});

it.each([
  ['Report 3.pdf', 'Report 3.pdf'],
  ['../../etc/passwd', 'etcpasswd'],
  ['..\\..\\run.bat', 'run.bat'],
  [' .profile\n', 'profile'],
  ['a\u0000\u0007b.txt', 'ab.txt'],
  ['../', 'download'],
  ['', 'download'],
])('the name %j becomes %j', async (name, safe) => {
  const { safeFileName } = await files();
  expect(safeFileName(name)).toBe(safe);
});

describe('in a browser', () => {
  it.each([
    ['application/pdf', true],
    ['image/png', true],
    ['text/plain;charset=utf-8', false],
    ['text/html', false],
    ['image/svg+xml', false],
    ['text/plain;,text/html', false],
    ['', false],
  ])('a file of the type "%s" opens in a tab: %s', async (type, opens) => {
    const { openBlob } = await files();
    const open = vi.spyOn(window, 'open').mockReturnValue(window);
    const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
    await openBlob(new Blob(['x'], { type }), 'a');
    expect([open.mock.calls.length, saved.mock.calls.length]).toEqual(opens ? [1, 0] : [0, 1]);
  });

  it.each([
    ['shows a PDF', async () => new Blob(['x'], { type: 'application/pdf' }), { shown: 1, closed: 0, saved: 0 }],
    ['gives way to the download of a Word file', async () => new Blob(['x']), { shown: 0, closed: 1, saved: 1 }],
    ['closes when there is no file', () => Promise.reject(new Error('Gone')), { shown: 0, closed: 1, saved: 0 }],
  ])('the tab that waits for a file %s', async (_, find, outcome) => {
    await files();
    const { openWhenReady } = await import('./open-external');
    const tab = { location: { replace: vi.fn() }, close: vi.fn() };
    vi.spyOn(window, 'open').mockReturnValue(tab as unknown as Window);
    const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
    await openWhenReady(find, 'a').catch(() => {});
    const [shown, closed] = [tab.location.replace, tab.close].map(({ mock }) => mock.calls.length);
    expect({ shown, closed, saved: saved.mock.calls.length }).toEqual(outcome);
  });

  const cut = new ReadableStream({ pull: (stream) => stream.error(new TypeError('network error')) });
  it.each([
    [
      'is saved under its own name',
      async (_: string, ask?: RequestInit) => {
        // When the page shows the file, the browser has kept an answer that no page may read.
        if (ask?.cache !== 'no-store') throw new TypeError('Failed to fetch');
        return new Response('%PDF');
      },
      { saved: ['a.pdf'], frames: 0 },
    ],
    [
      'is left to the browser where no page may read it',
      async (_: string, ask?: RequestInit) => {
        if (ask?.mode === 'no-cors') return Response.error();
        throw new TypeError('Failed to fetch');
      },
      { saved: [], frames: 1 },
    ],
    [
      'is not awaited in vain when nothing answers',
      () => Promise.reject(new TypeError('Failed to fetch')),
      { saved: [], frames: 0, why: expect.stringContaining('Check your internet connection') },
    ],
    [
      'is refused in words',
      async () => new Response('', { status: 403 }),
      { saved: [], frames: 0, why: 'The download failed (HTTP 403)' },
    ],
    [
      'is not saved in part',
      async () => new Response(cut),
      { saved: [], frames: 0, why: expect.stringContaining('Check your internet connection') },
    ],
  ])('a file at the storage %s', async (_, storage, outcome) => {
    await files();
    const { saveFrom } = await import('./open-external');
    vi.useFakeTimers();
    server.mockImplementation(storage);
    const frames = vi.spyOn(document.body, 'append').mockReturnValue();
    const saved: string[] = [];
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      saved.push(this.download);
    });
    const end = saveFrom('https://files.x.co/8f3?signed=1', '../a.pdf').catch(({ message }) => message);
    await vi.advanceTimersByTimeAsync(5000);
    expect({ saved, frames: frames.mock.calls.length, why: await end }).toEqual(outcome);
  });

  it('a frame that shows something has not saved the file', async () => {
    await files();
    const { saveFrom } = await import('./open-external');
    server.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValueOnce(Response.error());
    vi.spyOn(document.body, 'append').mockImplementation(
      (frame) => void (frame as Element).dispatchEvent(new Event('load')),
    );
    await expect(saveFrom('https://files.x.co/8f3', 'a.pdf')).rejects.toThrow('The storage did not hand out the file.');
  });

  it('a file is saved when the browser lets no tab open, and its address given back', async () => {
    vi.useFakeTimers();
    const { openBlob } = await files();
    vi.spyOn(window, 'open').mockReturnValue(null);
    const made = vi.spyOn(URL, 'createObjectURL');
    const revoked = vi.spyOn(URL, 'revokeObjectURL');
    const names: string[] = [];
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      names.push(this.download);
    });
    await openBlob(new Blob(['x'], { type: 'application/pdf' }), '../a.pdf');
    expect(names).toEqual(['a.pdf']);
    vi.advanceTimersByTime(60_000);
    expect(revoked.mock.calls.flat()).toEqual(made.mock.results.map(({ value }) => value));
  });
});

describe('on a phone', () => {
  const file = new Blob(['hello']);

  it('Android keeps the file among its downloads', async () => {
    phone.platform = 'android';
    const { saveBlobToDevice } = await files('mobile');
    expect(await saveBlobToDevice(file, '../a.pdf')).toBe('Downloads');
    expect(phone.writeFile.mock.calls).toEqual([
      [{ path: 'Download/a.pdf', data: btoa('hello'), directory: 'EXTERNAL_STORAGE', recursive: true }],
    ]);
  });

  it('Android offers the file to other apps when the folder refuses its name', async () => {
    phone.platform = 'android';
    phone.writeFile.mockRejectedValueOnce(new Error("'writeFile' failed with: An unknown error occurred."));
    const { saveBlobToDevice } = await files('mobile');
    expect(await saveBlobToDevice(file, 'a.pdf')).toBeUndefined();
    expect(phone.share).toHaveBeenCalledWith({ title: 'a.pdf', files: ['file:///a.pdf'] });
  });

  it('Android writes nothing without the permission', async () => {
    phone.platform = 'android';
    phone.requestPermissions.mockResolvedValue({ publicStorage: 'denied' });
    const { saveBlobToDevice } = await files('mobile');
    await expect(saveBlobToDevice(file, 'a.pdf')).rejects.toThrow('Storage permission was not granted');
    expect(phone.writeFile).not.toHaveBeenCalled();
  });

  it('an address opens in the in-app browser, and downloaded bytes are shared instead', async () => {
    await files('mobile');
    const { openWhenReady, saveFrom } = await import('./open-external');
    await openWhenReady(async () => 'https://files.x.co/a.pdf', 'a.pdf');
    await saveFrom('https://files.x.co/a.xlsx', 'a.xlsx');
    await openWhenReady(async () => file, 'W-9.pdf');
    await expect(openWhenReady(async () => 'javascript:alert(1)', 'a.pdf')).rejects.toThrow();
    expect(browser.open.mock.calls).toEqual([
      [{ url: 'https://files.x.co/a.pdf' }],
      [{ url: 'https://files.x.co/a.xlsx' }],
    ]);
    expect(phone.share.mock.calls).toEqual([[{ title: 'W-9.pdf', files: ['file:///W-9.pdf'] }]]);
  });

  it('an iPhone offers the file to other apps; only closing the sheet is no failure', async () => {
    phone.platform = 'ios';
    const { saveBlobToDevice, openBlob } = await files('mobile');
    phone.share.mockRejectedValueOnce(new Error('Share Canceled')).mockRejectedValueOnce(new Error('No room'));
    expect(await saveBlobToDevice(file, 'a.pdf')).toBeNull();
    expect(phone.share).toHaveBeenCalledWith({ title: 'a.pdf', files: ['file:///a.pdf'] });
    await expect(openBlob(file, 'a.pdf')).rejects.toThrow('No room');
    expect(await saveBlobToDevice(file, 'a.pdf')).toBeUndefined();
  });
});
