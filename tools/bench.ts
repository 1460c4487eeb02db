import { chromium } from '@playwright/test';
import { PASSWORD } from '../stand-in/stand-in.ts';
import { changedRow } from './bench/changed-row.ts';
import { leftBehind } from './bench/left-behind.ts';
import { longList } from './bench/long-list.ts';
import type { Measured } from './bench/measured.ts';
import { requestChain } from './bench/request-chain.ts';
import { scriptSize } from './bench/script-size.ts';
import { findBrowser } from './browser.mjs';
import { preview } from './preview.ts';

const baseURL = await preview(process.argv[2] ?? 'build/test/web');
const browser = await chromium.launch({ executablePath: findBrowser() });
const context = await browser.newContext({ baseURL });

const results: Measured[] = [];
results.push(
  await scriptSize(context, { what: 'sign-in', path: '/login/', view: 'input[type=password]', budget: 125 }),
);

const page = await context.newPage();
await page.goto('/login/');
await page.getByLabel('Email').fill('ana@x.co');
await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
await page.getByRole('button', { name: 'Sign in', exact: true }).click();
await page.getByRole('heading', { name: /^Good/ }).waitFor();
await page.close();

results.push(await scriptSize(context, { what: 'workspace home', path: '/app/', view: 'h1', budget: 220 }));
// One after another: what one page does would show in the counts of the next.
for (const measure of [requestChain, longList, changedRow, leftBehind]) results.push(...(await measure(context)));
await browser.close();

const lines = [{ what: '', measured: 'measured', budget: 'budget' }, ...results];
const width = (column: 'what' | 'measured' | 'budget') => Math.max(...lines.map((line) => line[column].length));
const [what, measured, budget] = [width('what'), width('measured'), width('budget')];
for (const line of lines) {
  const verdict = 'isWithin' in line ? (line.isWithin ? 'within' : 'OVER') : '';
  console.log(
    `${line.what.padEnd(what)}  ${line.measured.padStart(measured)}  ${line.budget.padStart(budget)}  ${verdict}`,
  );
}
for (const { what, isWithin, why } of results) if (!isWithin && why) console.log(`\n${what}:\n${why}`);
process.exit();
