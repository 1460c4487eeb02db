import { fileURLToPath } from 'node:url';
import { expect, type Page } from '@playwright/test';
import type axe from 'axe-core';

const SCRIPT = fileURLToPath(import.meta.resolve('axe-core/axe.min.js'));

/** Runs the automated accessibility checks: names, roles, contrast and heading order. */
export async function expectAccessible(page: Page) {
  await page.addScriptTag({ path: SCRIPT });
  const found = await page.evaluate(async () => {
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run();
    return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
  });
  expect(found).toEqual([]);
}
