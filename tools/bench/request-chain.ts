import type { BrowserContext } from '@playwright/test';
import { atMost, type Measure } from './measure.ts';
import { addressOf, type FirstView } from './sizes.ts';
import { roundsUntil } from './waiting.ts';

const TRIES = 3;

/**
 * How often a page with an empty cache has to wait for an answer before it can ask for the next thing.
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
  const asked = await roundsUntil(page, path, view);
  await page.close();
  return asked;
}
