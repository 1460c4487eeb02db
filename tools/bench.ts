// npm run bench [-- words]: measures the built site against its budgets, and fails when a figure is over.
// With words, only the measures whose name holds one of them are taken: npm run bench -- "left behind" styles
import { chromium } from '@playwright/test';
import { PASSWORD } from '../stand-in/stand-in.ts';
import { changedRow } from './bench/changed-row.ts';
import { chatRows } from './bench/chat-rows.ts';
import { contentPage } from './bench/content-page.ts';
import { contractReading } from './bench/contract-reading.ts';
import { editorKey } from './bench/editor-key.ts';
import { interaction } from './bench/interaction.ts';
import { leftBehind } from './bench/left-behind.ts';
import { longList } from './bench/long-list.ts';
import { manyCompanies } from './bench/many-companies.ts';
import type { Figure, Measure, Site } from './bench/measure.ts';
import { renewedByCommit, renewedByLine } from './bench/renewed-script.ts';
import { requestChain } from './bench/request-chain.ts';
import { savedInvoice } from './bench/saved-invoice.ts';
import { allStyles, pageScript, sectionScript } from './bench/sizes.ts';
import {
  CHANGED_FILES,
  CONTENT_PAGES,
  FORM_STEPS,
  INTERACTIONS,
  LISTS,
  OPENINGS,
  PAGES,
  SECTIONS,
} from './bench/subjects.ts';
import { findBrowser } from './browser.mjs';
import { preview } from './preview.ts';

const FOLDER = 'build/test/web';

const MEASURES: Measure[] = [
  ...PAGES.map(pageScript),
  ...SECTIONS.map(sectionScript),
  allStyles,
  ...CONTENT_PAGES.map(contentPage),
  ...PAGES.flatMap(requestChain),
  ...LISTS.map(longList),
  ...LISTS.map(changedRow),
  ...INTERACTIONS.map(interaction),
  ...FORM_STEPS.map(manyCompanies),
  ...OPENINGS.map(leftBehind),
  editorKey,
  savedInvoice,
  chatRows,
  contractReading,
  renewedByCommit,
  ...CHANGED_FILES.map(renewedByLine),
];

async function openSite(): Promise<Site> {
  const baseURL = await preview(FOLDER);
  const browser = await chromium.launch({ executablePath: findBrowser() });
  // An animation costs as many frames as the machine has time for, which would blur every ratio.
  const newContext = () => browser.newContext({ baseURL, reducedMotion: 'reduce' });
  const member = await newContext();
  const page = await member.newPage();
  await page.goto('/login/');
  await page.getByLabel('Email').fill('ana@x.co');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await page.getByRole('heading', { name: /^Good/ }).waitFor();
  await page.close();
  return { folder: FOLDER, member, visitor: await newContext() };
}

async function takeOnce({ name, run }: Measure, site: Site): Promise<Figure[]> {
  try {
    return await run(site);
  } catch (failure) {
    return [{ what: name, measured: 'FAILED', budget: '', isWithin: false, why: String(failure) }];
  } finally {
    for (const page of [...site.member.pages(), ...site.visitor.pages()]) {
      await page.unrouteAll({ behavior: 'ignoreErrors' });
      await page.close();
    }
  }
}

/** Even processor time grows when cores are shared, so a timed figure fails only when two runs are over budget. */
async function take(measure: Measure, site: Site): Promise<Figure[]> {
  const first = await takeOnce(measure, site);
  if (!measure.isTimed || first.every(({ isWithin }) => isWithin)) return first;
  const second = await takeOnce(measure, site);
  return second.map((figure) => first.find(({ what, isWithin }) => isWithin && what === figure.what) ?? figure);
}

const printLine = (what: string, measured: string, budget: string, verdict: string) =>
  console.log(`${what.padEnd(76)}  ${measured.padStart(14)}  ${budget.padStart(14)}  ${verdict}`.trimEnd());

const words = process.argv.slice(2).map((word) => word.toLowerCase());
const chosen = MEASURES.filter(({ name }) => !words.length || words.some((word) => name.toLowerCase().includes(word)));
if (chosen.length === 0) {
  console.error(
    `No measure has that in its name. These are the names:\n${MEASURES.map(({ name }) => name).join('\n')}`,
  );
  process.exit(1);
}

const site = await openSite();
let isAnyOver = false;
printLine('', 'measured', 'budget', '');
// The measures run one after another, because one page's work would show in the counts of another.
for (const measure of chosen) {
  for (const { what, measured, budget, isWithin, why } of await take(measure, site)) {
    printLine(what, measured, budget, isWithin ? 'within' : 'OVER');
    if (!isWithin && why) console.log(why.replace(/^/gm, '    '));
    isAnyOver ||= !isWithin;
  }
}
await site.member.browser()?.close();
process.exit(isAnyOver ? 1 : 0);
