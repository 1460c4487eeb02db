/*
 * Loads one path in a signed-out and a signed-in browser and turns what each recorded into three
 * figures. `visit` waits for the page to come to rest and then reads the browser's own performance
 * entries; `run` pools the early scripts of both visits, looks for each largest element in the
 * built HTML, and keeps the worse layout shift.
 */
import { readFileSync } from 'node:fs';
import type { BrowserContext } from '@playwright/test';
import { atMost, type Measure } from './measure.ts';
import { settled } from './waiting.ts';

/** A page that holds its whole text. The path ends in a slash. */
export type ContentPage = { name: string; path: string };

/** What a content page needs for its first paint, and how far it moves until its script and the sign-in state are there. */
export const contentPage = ({ name, path }: ContentPage): Measure => ({
  name: `content page: ${name}`,
  async run({ folder, visitor, member }) {
    const visits = [await visit(visitor, path), await visit(member, path)];
    const html = readFileSync(`${folder}/client${path}index.html`, 'utf8');
    const early = visits.flatMap(({ early }) => early);
    // A visit that recorded no largest element counts as a miss too, so this list holds up to two
    // entries, one per visit.
    const drawnByScript = visits.map(({ largest }) => largest).filter((largest) => !largest || !html.includes(largest));
    const shift = Math.max(...visits.map(({ shift }) => shift));
    return [
      atMost(`scripts asked for before the first paint: ${name}`, early.length, 0, 'files', early.join('\n')),
      atMost(`largest element missing from the HTML: ${name}`, drawnByScript.length, 0, 'times', drawnByScript[0]),
      atMost(`layout shift, signed out and in: ${name}`, Number(shift.toFixed(3)), 0, ''),
    ];
  },
});

async function visit(context: BrowserContext, path: string) {
  const page = await context.newPage();
  await page.goto(path);
  await page.waitForFunction(() => '__reactRouterDataRouter' in window);
  await settled(page, () => page.evaluate(() => performance.getEntriesByType('resource').length));
  return page.evaluate(() => {
    // With `buffered`, entries from before the observer existed are queued for it, and
    // `takeRecords` hands them over at once, so the callback can stay empty.
    const recorded = <Entry>(type: string) => {
      const observer = new PerformanceObserver(() => {});
      observer.observe({ type, buffered: true });
      return observer.takeRecords() as Entry[];
    };
    // Without a paint entry the limit is infinite, so every script counts as early.
    const paintedAt = performance.getEntriesByType('paint')[0]?.startTime ?? Number.POSITIVE_INFINITY;
    const element = recorded<LargestContentfulPaint>('largest-contentful-paint').at(-1)?.element;
    return {
      early: performance
        .getEntriesByType('resource')
        .filter(({ name, startTime }) => name.endsWith('.js') && startTime < paintedAt)
        .map(({ name }) => name),
      largest: element?.getAttribute('src') ?? element?.innerHTML.slice(0, 24),
      shift: recorded<{ value: number }>('layout-shift').reduce((sum, { value }) => sum + value, 0),
    };
  });
}
