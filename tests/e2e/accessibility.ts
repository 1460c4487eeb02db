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
    await Promise.allSettled(ending.map(({ finished }) => finished));
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run({ resultTypes: ['violations'] });
    // Like a dialog, an open menu takes the focus and is never looked for by landmark. The scan excuses only dialogs.
    const isMenu = (selector: string) =>
      document.querySelector(selector)?.closest('[role=menu], :has(> [role=listbox])');
    return violations.flatMap(({ id, nodes }) =>
      nodes.filter(({ target }) => id !== 'region' || !isMenu(String(target[0]))).map(({ html }) => `${id}: ${html}`),
    );
  });
}

export const expectAccessible = async (page: Page) => expect(await findViolations(page)).toEqual([]);
