import { fileURLToPath } from 'node:url';
import { expect, type Page } from '@playwright/test';
import type axe from 'axe-core';

const SCRIPT = fileURLToPath(import.meta.resolve('axe-core/axe.min.js'));

/** Runs the automated accessibility checks: names, roles, contrast and heading order. */
export async function findViolations(page: Page) {
  if (!(await page.evaluate(() => 'axe' in window))) await page.addScriptTag({ path: SCRIPT });
  return page.evaluate(async () => {
    // Halfway through a change of colour, text and background have a contrast that the finished screen does not.
    const ending = document
      .getAnimations()
      .filter(({ playState, effect }) => playState === 'running' && effect?.getComputedTiming().endTime !== Infinity);
    // An animation on a page that is not being drawn never ends.
    const patience = new Promise((resolve) => setTimeout(resolve, 5_000));
    await Promise.race([patience, Promise.allSettled(ending.map(({ finished }) => finished))]);
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] });
    return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
  });
}

export const expectAccessible = async (page: Page) => expect(await findViolations(page)).toEqual([]);
