import type { Locator, Page, Request } from '@playwright/test';
import { atMost } from './measure.ts';

const WARM_UPS = 2;
const RUNS = 7;
const QUIET_MS = 200;
/** A page counts as idle when it works less than this within `QUIET_MS`. */
const REST_MS = 1;

/** Presses a control once, undoes the effect, and returns the work in milliseconds. */
export type Press = () => Promise<number>;

export type Stopwatch = Awaited<ReturnType<typeof stopwatch>>;

/**
 * Times presses on a page by the processor time of its main thread, in which the machine's other work does not show.
 * The search for an element runs on that thread too, so every search stands outside the timed span.
 */
export async function stopwatch(page: Page) {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
  const underWay = new Set<Request>();
  page.on('request', (request) => underWay.add(request));
  page.on('requestfinished', (request) => underWay.delete(request));
  page.on('requestfailed', (request) => underWay.delete(request));

  async function workSoFar() {
    const { metrics } = await browser.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN) * 1000;
  }

  /** Waits without running anything in the page, since that would count as the page's work. */
  async function workAtRest() {
    let work = await workSoFar();
    for (let looks = 0; looks < 100; looks++) {
      const before = work;
      const wasWaiting = underWay.size > 0;
      await page.waitForTimeout(QUIET_MS);
      work = await workSoFar();
      if (!wasWaiting && underWay.size === 0 && work - before < REST_MS) return work;
    }
    throw new Error('The page never comes to rest');
  }

  async function workOf(act: () => Promise<void>, shown?: Locator) {
    const before = await workAtRest();
    await act();
    const work = (await workAtRest()) - before;
    if (!shown || (await shown.isVisible())) return work;
    // Part of the work came after the span had ended: such a run must not count as a fast one.
    await shown.waitFor();
    return Number.POSITIVE_INFINITY;
  }

  async function time(control: Locator, shown?: Locator) {
    await page.bringToFront();
    await control.hover();
    return workOf(() => page.mouse.down().then(() => page.mouse.up()), shown);
  }

  async function timeKey(key: string) {
    await page.bringToFront();
    return workOf(() => page.keyboard.press(key));
  }

  /** A press on an empty button, with which all other presses are compared. */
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

  return { time, timeKey, pressEmptyButton };
}

/** The work of each press in every round. The presses take turns, so that what slows the machine for a while slows them all. */
export async function inTurns<Name extends string>(presses: Record<Name, Press>) {
  const series = Object.entries<Press>(presses).map(([name, press]) => ({ name, press, times: [] as number[] }));
  for (let run = 0; run < WARM_UPS + RUNS; run++) {
    for (const { press, times } of series) times.push(await press());
  }
  return Object.fromEntries(series.map(({ name, times }) => [name, times.slice(WARM_UPS)])) as Record<Name, number[]>;
}

export const median = (times: number[]) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN;

/**
 * The ratio of the work for many rows to that for few. It counts as growth only if all rounds but one show it: on a busy
 * machine a single round is off by a third, and even the median of seven finds growth where there is none.
 */
export function growth(what: string, many: number[], few: number[], budget: number) {
  // A round that could not be timed must not count as one without growth.
  const ratios = many.map((work, round) => work / (few[round] ?? 0) || Number.POSITIVE_INFINITY);
  const [, agreed = Number.NaN] = ratios.toSorted((a, b) => a - b);
  return atMost(what, agreed, budget, '×', against(median(many), median(few)));
}

export const against = (work: number, yardstick: number) => `${work.toFixed(1)} ms against ${yardstick.toFixed(1)} ms`;
