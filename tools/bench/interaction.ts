/*
 * Builds a measure that opens and closes one thing in the workspace, in turns with presses on an
 * empty button in the same page. The ratio of the two medians is held against the budget of its
 * kind.
 */
import type { Locator, Page } from '@playwright/test';
import { atMost, type Measure } from './measure.ts';
import { against, inTurns, median, stopwatch } from './stopwatch.ts';

/** The budget for opening each kind of thing, as a multiple of the work of pressing an empty button. */
const PRESSES = { menu: 3, record: 12, section: 15 };

export type Interaction = {
  kind: keyof typeof PRESSES;
  name: string;
  path: string;
  opener: (page: Page) => Locator;
  shown: (page: Page) => Locator;
  close: (page: Page) => Promise<unknown>;
};

export function interaction({ kind, name: subject, path, opener, shown, close }: Interaction): Measure {
  const name = `work against an empty button: ${kind}, ${subject}`;
  return {
    name,
    isTimed: true,
    async run({ member }) {
      const page = await member.newPage();
      await page.goto(path, { waitUntil: 'networkidle' });
      const { time, pressEmptyButton } = await stopwatch(page);
      const work = await inTurns({
        empty: pressEmptyButton,
        async open() {
          const work = await time(opener(page), shown(page));
          await close(page);
          // The next round has to start with the thing closed, or its wait for `shown` would be
          // met at once.
          await shown(page).waitFor({ state: 'hidden' });
          return work;
        },
      });
      const open = median(work.open);
      const empty = median(work.empty);
      // Medians of 24 and 3 give 8, which is within 12 for a record but over 3 for a menu.
      return [atMost(name, open / empty, PRESSES[kind], '×', against(open, empty))];
    },
  };
}
