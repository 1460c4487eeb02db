import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import type { Locator, Page, Request } from '@playwright/test';
import { PAGES as FIRST_LOADS } from '../first-load/pages.ts';
import { atMost, type Measure, type Site } from './measure.ts';
import { roundsUntil, settled, stopLongTimers } from './waiting.ts';

/** Leaves 3 % of room above the heaviest section. */
const SECTION_KB = 67;
const STYLES_KB = 20;

/** A page that is entered by its address. */
export type FirstView = {
  name: string;
  as: 'member' | 'visitor';
  /** A function makes an address that holds a token. */
  path: string | ((site: Site) => Promise<string>);
  /** The CSS selector of what the person came for. */
  view: string;
  /** The budget for the request chain, where the page has one. */
  roundTrips?: number;
};

/** A section of the workspace that is entered from the home. `view` is the CSS selector of what the person came for. */
export type Section = {
  name: string;
  /** What to press first, when the home does not show `opener`. The script of this step counts too. */
  via?: (page: Page) => Locator;
  opener: (page: Page) => Locator;
  view: string;
};

export const addressOf = async (path: FirstView['path'], site: Site) => (typeof path === 'string' ? path : path(site));

/** The script that a page asks for until it shows what the person came for. */
export function pageScript({ name: pageName, as, path, view }: FirstView): Measure {
  const name = `script before the first view: ${pageName}`;
  return {
    name,
    async run(site) {
      const page = await site[as].newPage();
      const asked = (await roundsUntil(page, await addressOf(path, site), view)).flat();
      const files = [...new Set(asked)].filter(isScript).map((script) => `${site.folder}/client${script}`);
      if (files.length === 0) throw new Error(`No script was seen on ${page.url()}`);
      const { budget = Number.NaN } = FIRST_LOADS.find((page) => page.name === pageName) ?? {};
      return [weigh(name, files, budget)];
    },
  };
}

/** The script that a section asks for until its first view, beyond what the home has loaded. */
export function sectionScript({ name: sectionName, via, opener, view }: Section): Measure {
  const name = `script of a section beyond the home: ${sectionName}`;
  return {
    name,
    async run({ member, folder }) {
      const page = await member.newPage();
      const filesBeforeView = await watchScripts(page, view, folder);
      // The workspace prefetches screens once all its first lists have loaded. Holding one list back prevents that.
      await page.route(/\/api\/notifications(\?|$)/, () => {});
      await page.goto('/app/');
      await (via ?? opener)(page).waitFor();
      await settled(page, () => page.evaluate(() => performance.getEntriesByType('resource').length));
      await page.evaluate(() => performance.clearResourceTimings());
      await via?.(page).click();
      await opener(page).click();
      return [weigh(name, await filesBeforeView(), SECTION_KB)];
    },
  };
}

export const allStyles: Measure = {
  name: 'all styles',
  async run({ folder }) {
    // Pre-building the pages leaves a second copy of the style sheet, which no page asks for.
    const sheets = globSync(`${folder}/client/**/*.css`).filter(
      (sheet) => !basename(sheet).startsWith('server-build-'),
    );
    return [weigh('all styles', sheets, STYLES_KB)];
  },
};

const isScript = (address: string) => /\.m?js$/.test(address);

/** Returns a function that waits for `view` and names the built scripts that the page had asked for by then. */
async function watchScripts(page: Page, view: string, folder: string) {
  await stopLongTimers(page);
  const scripts = new Set<Request>();
  page.on('request', (request) => isScript(request.url()) && scripts.add(request));
  await page.addInitScript((view) => {
    performance.setResourceTimingBufferSize(10_000);
    const watch = new MutationObserver(() => {
      if (!document.querySelector(view)) return;
      watch.disconnect();
      performance.mark('first view');
    });
    watch.observe(document, { childList: true, subtree: true });
  }, view);
  return async () => {
    await page.locator(view).first().waitFor();
    // The browser lists a request among its timing entries only when the request has ended.
    await settled(page, () => scripts.size);
    await Promise.all([...scripts].map(async (request) => (await request.response())?.finished()));
    const paths = await page.evaluate(() => {
      const shownAt = performance.getEntriesByName('first view')[0]?.startTime ?? Number.POSITIVE_INFINITY;
      const asked = performance.getEntriesByType('resource').filter(({ startTime }) => startTime < shownAt);
      return asked.map(({ name }) => new URL(name).pathname);
    });
    return [...new Set(paths)].filter(isScript).map((path) => `${folder}/client${path}`);
  };
}

/** The size of a file as a host sends it. */
export const kBOf = (file: string) => brotliCompressSync(readFileSync(file)).length / 1000;

function weigh(what: string, files: string[], budget: number) {
  const sizes = files.map((file) => ({ file, kB: kBOf(file) })).sort((a, b) => b.kB - a.kB);
  const total = sizes.reduce((sum, { kB }) => sum + kB, 0);
  const largest = sizes.slice(0, 8).map(({ file, kB }) => `${kB.toFixed(1).padStart(5)} kB  ${basename(file)}`);
  return atMost(what, total, budget, 'kB', largest.join('\n'));
}
