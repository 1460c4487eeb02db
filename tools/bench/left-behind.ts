import type { Locator, Page } from '@playwright/test';
import { atMost, type Measure } from './measure.ts';
import { settled } from './waiting.ts';

const TIMES = 10;
const HEAP_KB = 310;
const COUNTED = ['elements', 'listeners', 'timers', 'file addresses'] as const;

export type Opening = {
  name: string;
  path: string;
  open: (page: Page) => Promise<unknown>;
  shown: (page: Page) => Locator;
  close: (page: Page) => Promise<unknown>;
};

/** Measures what ten openings of a screen leave in memory, after ten that load and compile what is kept on purpose. */
export function leftBehind({ name: screen, path, open, shown, close }: Opening): Measure {
  const name = `left behind by ten openings of ${screen}`;
  return {
    name,
    async run({ member }) {
      const page = await member.newPage();
      await page.addInitScript(watchFileAddresses);
      await page.addInitScript(watchTimers);
      await page.goto(path, { waitUntil: 'networkidle' });
      await page.getByRole('main').getByRole('heading').first().waitFor();
      async function openTenTimes() {
        for (let time = 0; time < TIMES; time++) {
          await open(page);
          await shown(page).waitFor();
          await close(page);
          await shown(page).waitFor({ state: 'hidden' });
        }
        return inMemory(page);
      }
      const first = await openTenTimes();
      const second = await openTenTimes();
      // Late work raises a count or the heap once, such as code that the browser compiles anew after many other pages. A
      // leak raises it again in ten more openings.
      const isCalm =
        COUNTED.every((what) => second(what) <= first(what)) && second('heap') - first('heap') < HEAP_KB * 500;
      const third = isCalm ? undefined : await openTenTimes();
      const growth = (what: Kept) =>
        Math.min(second(what) - first(what), third ? third(what) - second(what) : Infinity);
      const leaks = COUNTED.filter((what) => growth(what) > 0).map((what) => `${growth(what)} ${what}`);
      return [
        { what: name, measured: leaks.join(', ') || 'nothing', budget: 'nothing', isWithin: leaks.length === 0 },
        atMost(`${name}: heap`, growth('heap') / 1000, HEAP_KB, 'kB'),
      ];
    },
  };
}

type Kept = (typeof COUNTED)[number] | 'heap';

async function inMemory(page: Page) {
  await settled(page);
  const browser = await page.context().newCDPSession(page);
  const looks: Record<Kept, number>[] = [];
  // A running request holds listeners and timers for a moment, so only what every sample finds counts as left behind.
  for (let look = 0; look < 5; look++) {
    await browser.send('HeapProfiler.collectGarbage');
    const { nodes, jsEventListeners } = await browser.send('Memory.getDOMCounters');
    const { usedSize, backingStorageSize } = await browser.send('Runtime.getHeapUsage');
    looks.push({
      elements: nodes,
      listeners: jsEventListeners,
      timers: Number(await page.evaluate('runningTimers.size')),
      'file addresses': Number(await page.evaluate('fileAddresses.size')),
      // The bytes of buffers and typed arrays lie outside the heap proper.
      heap: usedSize + backingStorageSize,
    });
    await page.waitForTimeout(100);
  }
  await browser.detach();
  return (what: Kept) => Math.min(...looks.map((look) => look[what]));
}

/** Runs in the page and keeps the set of timers that have neither fired nor been cleared. */
function watchTimers() {
  const runningTimers = new Set<number>();
  const { setTimeout, setInterval, clearTimeout }: Window = window;
  const started = (id: number) => {
    runningTimers.add(id);
    return id;
  };
  const clear = (id: number) => {
    runningTimers.delete(id);
    clearTimeout(id);
  };
  Object.assign(window, {
    runningTimers,
    clearTimeout: clear,
    clearInterval: clear,
    setInterval: (...given: Parameters<Window['setInterval']>) => started(setInterval(...given)),
    setTimeout(run: (...values: unknown[]) => void, ms?: number, ...values: unknown[]) {
      const id = setTimeout(() => {
        runningTimers.delete(id);
        run(...values);
      }, ms);
      return started(id);
    },
  });
}

/** Runs in the page and keeps the set of file addresses that have not been revoked. */
function watchFileAddresses() {
  const fileAddresses = new Set<string>();
  const { createObjectURL, revokeObjectURL } = URL;
  URL.createObjectURL = (file) => {
    const address = createObjectURL(file);
    fileAddresses.add(address);
    return address;
  };
  URL.revokeObjectURL = (address) => {
    fileAddresses.delete(address);
    revokeObjectURL(address);
  };
  Object.assign(window, { fileAddresses });
}
