import type { BrowserContext } from '@playwright/test';
import type { List } from './lists.ts';
import { atMost, type Measure } from './measure.ts';
import { against, growth, inTurns, median, stopwatch } from './stopwatch.ts';

/** The budgets for a list that fills the window and for one of 199 rows, in presses on an empty button. */
const PRESSES = { windowed: 30, whole: 80 };

/** Compares 10,000 rows with 200, the shortest windowed list, and times 199 rows, the longest list that stays whole. */
export function longList(list: List): Measure {
  const name = `list of ${list.name}`;
  return {
    name,
    isTimed: true,
    async run({ member }) {
      const whole = await listOf(member, list, 199);
      const short = await listOf(member, list, 200);
      const long = await listOf(member, list, 10_000);
      const work = await inTurns({
        empty: short.pressEmptyButton,
        whole: whole.open,
        short: short.open,
        long: long.open,
      });
      const empty = median(work.empty);
      const presses = (what: string, time: number, budget: number) =>
        atMost(`${name}: work of ${what} against an empty button`, time / empty, budget, '×', against(time, empty));
      return [
        growth(`${name}: work of 10,000 rows against 200`, work.long, work.short, 1.15),
        atMost(
          `${name}: elements of 10,000 rows beyond those of 200`,
          long.seen.elements - short.seen.elements,
          0,
          'more',
        ),
        // A cost that both lists share pulls their ratio towards 1, so it shows only in comparison with the empty button.
        presses('200 rows', median(work.short), PRESSES.windowed),
        presses('199 whole rows', median(work.whole), PRESSES.whole),
        atMost(`${name}: rows of 199 that are not in the page`, 199 - whole.seen.rows, 0, 'rows'),
      ];
    },
  };
}

async function listOf(context: BrowserContext, { serve, opener, row }: List, count: number) {
  const page = await context.newPage();
  await serve(page, count);
  await page.goto('/app/', { waitUntil: 'networkidle' });
  const { time, pressEmptyButton } = await stopwatch(page);
  const rows = page.locator(row);
  const seen = { elements: 0, rows: 0 };
  async function open() {
    const work = await time(opener(page), rows.first());
    seen.elements = await page.locator('*').count();
    seen.rows = await rows.count();
    await page.goBack();
    await rows.first().waitFor({ state: 'hidden' });
    return work;
  }
  return { seen, open, pressEmptyButton };
}
