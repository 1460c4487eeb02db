import type { Page, Route } from '@playwright/test';

const QUIET_MS = 300;

/** Waits until the page has nothing left to do and `count` has stayed the same for a while. */
export async function settled(page: Page, count: () => number | Promise<number> = () => 0) {
  let before: number;
  do {
    before = await count();
    await page.waitForTimeout(QUIET_MS);
    // A page that waits for its style sheet draws nothing and never counts as idle.
    await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve, { timeout: 1000 })));
  } while ((await count()) !== before);
}

/**
 * Keeps the page's timers of a second or more from firing. What they fetch ahead is no part of a first view, but a busy
 * machine would let it slip in.
 */
export async function stopLongTimers(page: Page) {
  await page.addInitScript(() => {
    const start = window.setTimeout;
    const setTimeout = (run: TimerHandler, ms = 0, ...rest: unknown[]) =>
      start(ms < 1000 ? run : () => {}, ms, ...rest);
    Object.assign(window, { setTimeout });
  });
}

/**
 * Opens a page, and returns what it asks for until it shows `view`, in rounds: all requests are held back until no more
 * come, then answered together. So neither a slow machine nor what the page fetches ahead changes the result.
 */
export async function roundsUntil(page: Page, path: string, view: string): Promise<string[][]> {
  await stopLongTimers(page);
  let held: Route[] = [];
  await page.route('**/*', (route) => {
    if (route.request().resourceType() === 'document') return route.continue();
    held.push(route);
  });
  await page.goto(path, { waitUntil: 'commit' });

  /** The addresses of each round. A round is empty when the page was slow to send its next request. */
  const asked = [[path]];
  await settled(page, () => held.length);
  while (!(await page.locator(view).first().isVisible())) {
    if (asked.length > 20) throw new Error(`${path} never showed ${view}`);
    const round = held;
    held = [];
    asked.push(round.map((route) => new URL(route.request().url()).pathname));
    await Promise.all(round.map((route) => route.continue()));
    await Promise.all(round.map(async (route) => (await route.request().response())?.finished()));
    await settled(page, () => held.length);
  }
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  return asked.filter((round) => round.length > 0);
}
