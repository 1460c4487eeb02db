import type { Page } from '@playwright/test';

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
