import type { BrowserContext, Locator, Page } from '@playwright/test';
import { companyList } from './lists.ts';
import type { Measure } from './measure.ts';
import { growth, inTurns, type Stopwatch, stopwatch } from './stopwatch.ts';

/** The budget for 5,000 companies, as a multiple of the same work with 200. */
const GROWTH = 1.5;

/** Something that a person does in a form that offers all companies. */
export type FormStep = {
  name: string;
  path: string;
  /** Opens the form. */
  prepare?: (page: Page) => Promise<void>;
  /** Takes the step, undoes it, and returns its work. */
  take: (page: Page, watch: Stopwatch) => Promise<number>;
};

/** A step that opens a menu or dialog, which Escape closes. */
export const opens =
  (opener: (page: Page) => Locator, shown: (page: Page) => Locator): FormStep['take'] =>
  async (page, { time }) => {
    const work = await time(opener(page), shown(page));
    await page.keyboard.press('Escape');
    await shown(page).waitFor({ state: 'hidden' });
    return work;
  };

export function manyCompanies({ name: step, path, prepare, take }: FormStep): Measure {
  const name = `work with 5,000 companies against 200: ${step}`;
  async function among(context: BrowserContext, count: number) {
    const page = await context.newPage();
    await companyList.serve(page, count);
    await page.goto(path, { waitUntil: 'networkidle' });
    await prepare?.(page);
    const watch = await stopwatch(page);
    return () => take(page, watch);
  }
  return {
    name,
    isTimed: true,
    async run({ member }) {
      const { few, many } = await inTurns({ few: await among(member, 200), many: await among(member, 5000) });
      return [growth(name, many, few, GROWTH)];
    },
  };
}
