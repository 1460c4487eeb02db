/*
 * Fills a new invoice with 200 imported lines, presses one key in a price field, and counts which
 * watched elements were drawn for it. The rows that `drawnRows` holds in the page are sorted by
 * the same three selectors that the watcher was given.
 */
import { watchRows } from './changed-row.ts';
import type { Measure } from './measure.ts';
import { settled } from './waiting.ts';

const name = 'drawn again for one key in an invoice of 200 lines';
const LINE = '[role=dialog] tbody tr';
const TOTALS = '[aria-label=Totals] dl';
/** The labels stand for the editor's other fields. */
const FIELDS = '[role=dialog] label:not([aria-label=Totals] *)';

export const editorKey: Measure = {
  name,
  async run({ member }) {
    const page = await member.newPage();
    // An init script runs only in documents loaded after it is added, so this has to come before
    // `goto`.
    await page.addInitScript(watchRows, `${LINE}, ${TOTALS}, ${FIELDS}`);
    await page.goto('/app/money', { waitUntil: 'networkidle' });
    await page.getByRole('button', { name: 'New invoice' }).first().click();
    await page.getByRole('button', { name: 'Save draft', disabled: false }).waitFor();
    await page.getByRole('button', { name: 'Paste / import' }).click();
    await page.getByLabel('Rows to import').fill(Array.from({ length: 200 }, (_, at) => `P${at},2,15`).join('\n'));
    await page.getByRole('button', { name: 'Import rows' }).click();
    await page.locator(LINE).nth(120).getByLabel('Price').focus();
    await settled(page);
    // Importing and focusing draw rows as well, so the set is emptied once they have settled and
    // just before the key.
    await page.evaluate('drawnRows.clear()');
    await page.keyboard.press('7');
    await settled(page);

    const count = (selector: string) =>
      page.evaluate(`[...drawnRows].filter((one) => one.matches(${JSON.stringify(selector)})).length`);
    const measured = (await Promise.all([LINE, TOTALS, FIELDS].map(count))).join(', ');
    const budget = '1, 1, 0';
    // The match is exact: "0, 1, 0" fails just as "2, 1, 0" does.
    return [{ what: `${name}: lines, totals, fields`, measured, budget, isWithin: measured === budget }];
  },
};
