import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const sent: string[] = [];
const libraryAsked = vi.fn();

// The real library runs, so that its default data collection is tested. Only its transport is replaced.
vi.mock('@sentry/react', async (original) => {
  libraryAsked();
  const library = await original<typeof import('@sentry/react')>();
  return {
    ...library,
    init: (options: Parameters<typeof library.init>[0]) =>
      library.init({
        ...options,
        transport: (own) =>
          library.createTransport(own, async ({ body }) => {
            sent.push(typeof body === 'string' ? body : new TextDecoder().decode(body));
            return { statusCode: 200 };
          }),
      }),
  };
});

async function start(environment: string, address = 'https://key@reports.x.co/1') {
  vi.resetModules();
  vi.stubEnv('PLOVRIN_ENVIRONMENT', environment);
  vi.stubEnv('PLOVRIN_ERROR_REPORTS_URL', address);
  const reports = await import('./error-reports');
  reports.startErrorReports();
  return reports;
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test.each([
  ['development', 'https://key@reports.x.co/1'],
  ['production', ''],
])('in %s with the address "%s" the library is never loaded', async (environment, address) => {
  const { reportError } = await start(environment, address);
  reportError(new Error('unheard'));
  await vi.advanceTimersByTimeAsync(5000);
  expect(libraryAsked).not.toHaveBeenCalled();
});

test('early and late errors are sent, without a secret of the page', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0); // Makes this visit one of those that are traced.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  window.history.replaceState(null, '', '/sign/s3cret?code=s3cret&tab=a#token=s3cret');
  const { reportError } = await start('production');
  window.dispatchEvent(new ErrorEvent('error', { error: new Error('early, at /bill/s3cret') }));
  expect(libraryAsked).not.toHaveBeenCalled();

  await vi.advanceTimersByTimeAsync(1000);
  vi.useRealTimers();
  const { flush } = await vi.importActual<typeof import('@sentry/react')>('@sentry/react');
  await vi.waitFor(async () => {
    await flush(100);
    expect(sent.join()).toContain('early, at');
  });

  const loop: Record<string, unknown> = { proof: 's3cret' };
  loop.self = loop;
  console.error('refused', loop, '/invite/s3cret');
  window.history.pushState(null, '', '/newsletter/confirm?token=s3cret');
  reportError(Object.assign(new Error('late'), { cause: new Error('/negotiate/s3cret') }), { flow: 'a' });
  reportError({ password: 's3cret', why: 'no error object' });
  await vi.waitFor(async () => {
    await flush(100);
    expect(sent.join()).toMatch(/"late".*no error object.*"Pageload"/s);
  });
  for (const report of sent) if (!report.includes('"session"')) expect(report).toMatch(/"build_target":.{0,10}"web"/);
  const all = sent.join('\n');
  expect(all).toContain('"flow":"a"');
  expect(all).toContain('/newsletter/confirm?token=');
  expect(all).not.toContain('s3cret');
});
