import type { BrowserContext, Route } from '@playwright/test';
import { atMost, type Measure } from './measure.ts';
import { addressOf, type FirstView } from './sizes.ts';
import { settled, stopLongTimers } from './waiting.ts';

const TRIES = 3;

/**
 * How often a page with an empty cache has to wait for an answer before it can ask for the next thing. All requests are
 * held back until no more come, then answered together: each such round is one round trip, however slow the machine.
 */
export function requestChain({ name: pageName, as, path, view, roundTrips }: FirstView): Measure[] {
  if (roundTrips === undefined) return [];
  const name = `request chain with the page itself: ${pageName}`;
  const run: Measure['run'] = async (site) => {
    const address = await addressOf(path, site);
    // A request that a busy machine sends late falls into a later round, never an earlier one: the shortest try counts.
    let shortest = await rounds(site[as], address, view);
    for (let tries = 1; tries < TRIES; tries++) {
      const next = await rounds(site[as], address, view);
      if (next.length < shortest.length) shortest = next;
    }
    const why = shortest.map((asked, index) => `${index + 1}. ${asked.join(' ')}`).join('\n');
    return [atMost(name, shortest.length, roundTrips, 'round trips', why)];
  };
  return [{ name, run }];
}

async function rounds(context: BrowserContext, path: string, view: string): Promise<string[][]> {
  const page = await context.newPage();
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
  await page.close();
  return asked.filter((round) => round.length > 0);
}
