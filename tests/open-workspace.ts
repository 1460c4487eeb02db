// A running workspace without screens. Each test of a file that imports this gets a fresh stand-in, which answers `fetch`.
import { afterEach, beforeEach, expect, vi } from 'vitest';
import { createStarter } from '../src/workspace/start';
import { createWorkspace, takeSession } from '../src/workspace/workspace';
import { createStandIn } from '../stand-in/stand-in.ts';
import { deferred } from './deferred';
import { TEST_ORIGIN, testSession } from './session';

export let standIn: ReturnType<typeof createStandIn>;
/** The requests that the test has caused, as method and path. */
export const asked: string[] = [];
const refused = new Set<string>();
let unanswered = 0;
let held = 0;
/** Stops the workspace that was started last. */
export let stop = () => {};

beforeEach(() => {
  standIn = createStandIn();
  asked.length = 0;
  refused.clear();
  held = 0;
  vi.stubGlobal('fetch', async (path: string, ask?: RequestInit) => {
    const request = `${ask?.method ?? 'GET'} ${path}`;
    // Chat requests are not recorded: the chat badge refreshes by itself, also after a restart.
    if (!path.startsWith('/chat/')) asked.push(request);
    if (refused.delete(request)) {
      return Response.json({ detail: 'Out of order.' }, { status: 500 });
    }
    unanswered++;
    try {
      return await standIn.fetch(new Request(`${TEST_ORIGIN}/api${path}`, ask));
    } finally {
      unanswered--;
    }
  });
});
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

/** Opens a person's workspace at `path` and waits for all its requests. */
export async function openWorkspace(email: string, path: string) {
  const { getToken, getMe } = await testSession(standIn, email);
  window.history.pushState(null, '', path);
  const w = createWorkspace({ user: null, me: await getMe(), getToken }, new URL(window.location.href));
  const starter = createStarter(w);
  const start = () => {
    stop = starter();
  };
  start();
  await settled();
  return { w, start, newMe: async () => takeSession(w, { user: null, me: await getMe(), getToken }) };
}

/** Lets a request, such as "GET /works", fail the next time. */
export const refuseOnce = (request: string) => void refused.add(request);

/** Keeps back the next answer to a path until the returned function is called. */
export function holdAnswer(path: string) {
  const { promise, resolve } = deferred();
  standIn.next(path, { after: promise });
  held++;
  return () => {
    held--;
    resolve();
  };
}

/** Waits until every request that is not held is answered and no other follows. It counts turns, not time. */
export async function settled() {
  for (let quietTurns = 0; quietTurns < 10; ) {
    const before = asked.length;
    await vi.dynamicImportSettled();
    await vi.waitFor(() => expect(unanswered).toBeLessThanOrEqual(held), { interval: 1 });
    quietTurns = before === asked.length ? quietTurns + 1 : 0;
  }
}

export const address = () => window.location.pathname + window.location.search;

/** The requests that every workspace makes when it starts. */
export const AT_START = [
  'GET /notifications?limit=100',
  'GET /members',
  'GET /approval-chains/expense_report',
  'GET /approval-chains/invoice',
  'GET /organization',
  'GET /invoice-template',
  'GET /works/active-billing',
];
