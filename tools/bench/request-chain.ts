import type { BrowserContext, Route } from '@playwright/test';
import type { Measured } from './measured.ts';
import { settled } from './settled.ts';

const BUDGET = 4;

/**
 * How often the signed-in home has to wait for an answer before it can ask for the next thing. All that is asked for is
 * held back until nothing more comes, then answered together: each such round is one round trip, however slow the machine.
 */
export async function requestChain(context: BrowserContext): Promise<Measured[]> {
  // A request that a busy machine sends late falls into a later round. It never falls into an earlier one.
  const tries = [await rounds(context), await rounds(context), await rounds(context)];
  const [shortest = []] = tries.sort((a, b) => a.length - b.length);
  return [
    {
      what: 'request chain of the signed-in home, from the first script on',
      measured: `${shortest.length} round trips`,
      budget: `${BUDGET} round trips`,
      isWithin: shortest.length <= BUDGET,
      why: shortest.map((asked, index) => `  ${index + 1}. ${asked.join('\n     ')}`).join('\n'),
    },
  ];
}

async function rounds(context: BrowserContext): Promise<string[][]> {
  const page = await context.newPage();
  let held: Route[] = [];
  await page.route('**/*', (route) => {
    if (route.request().resourceType() === 'document') return route.continue();
    held.push(route);
  });
  await page.goto('/app/', { waitUntil: 'commit' });

  /** By round. One is empty when the page took its time. */
  const asked: string[][] = [];
  const tasks = page.getByRole('region', { name: 'Priority tasks' }).getByRole('row').first();
  await settled(page, () => held.length);
  while (!(await tasks.isVisible())) {
    if (asked.length > 20) throw new Error('The home never showed its tasks');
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
