import type { Locator, Page } from '@playwright/test';
import { settled } from './waiting.ts';

const WARM_UPS = 2;
const RUNS = 9;

/** Presses a control once, undoes what came of it, and yields the work in milliseconds. */
export type Press = () => Promise<number>;

/**
 * Times presses on a page by the processor time of its main thread, in which the machine's other work does not show.
 * The search for an element runs on that thread too, so every search stands outside the timed span.
 */
export async function stopwatch(page: Page) {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
  let requests = 0;
  let ended = 0;
  page.on('request', () => requests++);
  page.on('requestfinished', () => ended++);
  page.on('requestfailed', () => ended++);

  async function workSoFar() {
    const { metrics } = await browser.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN) * 1000;
  }

  async function time(control: Locator, shown?: Locator) {
    await page.bringToFront();
    await control.hover();
    await settled(page, () => requests + ended);
    const before = await workSoFar();
    await page.mouse.down();
    await page.mouse.up();
    await settled(page, () => requests + ended);
    const work = (await workSoFar()) - before;
    if (!shown || (await shown.isVisible())) return work;
    // Part of the work came after the span had ended: such a run must not count as a fast one.
    await shown.waitFor();
    return Number.POSITIVE_INFINITY;
  }

  /** The yardstick: what browser and page spend on a press that does nothing. */
  const pressEmptyButton: Press = async () => {
    await page.evaluate(() => {
      const style = 'position: fixed; top: 0; left: 50%; z-index: 9999; padding: 8px';
      document.body.insertAdjacentHTML('beforeend', `<button id="empty" style="${style}">Empty</button>`);
    });
    const button = page.locator('#empty');
    const work = await time(button);
    await button.evaluate((element) => element.remove());
    return work;
  };

  return { time, pressEmptyButton };
}

/** The median work of each press. The presses take turns, so that what slows the machine for a while slows them all. */
export async function medians<Name extends string>(presses: Record<Name, Press>) {
  const series = Object.entries<Press>(presses).map(([name, press]) => ({ name, press, times: [] as number[] }));
  for (let run = 0; run < WARM_UPS + RUNS; run++) {
    for (const { press, times } of series) times.push(await press());
  }
  const median = (times: number[]) => times.slice(WARM_UPS).sort((a, b) => a - b)[Math.floor(RUNS / 2)];
  return Object.fromEntries(series.map(({ name, times }) => [name, median(times)])) as Record<Name, number>;
}

export const against = (work: number, yardstick: number) => `${work.toFixed(1)} ms against ${yardstick.toFixed(1)} ms`;
