import type { BrowserContext, Page } from '@playwright/test';
import type { Measured } from './measured.ts';
import { settled } from './settled.ts';

const TIMES = 10;
const COUNTED = ['elements', 'listeners', 'file addresses'];

const SCREENS: Record<string, (page: Page) => Promise<void>> = {
  "a company's page": async (page) => {
    await page.getByRole('row').nth(1).getByRole('button').first().click();
    await page.getByRole('table', { name: 'Companies' }).waitFor({ state: 'detached' });
    await page.goBack();
    await page.getByRole('table', { name: 'Companies' }).waitFor();
  },
  'the search': async (page) => {
    await page.keyboard.press('Control+k');
    await page.getByRole('combobox', { name: 'Search' }).fill('a');
    await page.getByRole('option').first().waitFor();
    await close(page);
  },
  'the notifications': async (page) => {
    await page.getByRole('complementary').getByRole('button', { name: 'Notifications' }).click();
    await page.getByRole('dialog').waitFor();
    await close(page);
  },
};

async function close(page: Page) {
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

/** What stays in the page's memory after screens have been opened and closed ten times. */
export async function leftBehind(context: BrowserContext): Promise<Measured[]> {
  const page = await context.newPage();
  await page.addInitScript(watchFileAddresses);
  await page.goto('/app/companies/', { waitUntil: 'networkidle' });
  const results: Measured[] = [];
  for (const [name, openAndClose] of Object.entries(SCREENS)) {
    // What is loaded and kept for the next time is no leak.
    for (let time = 0; time < 3; time++) await openAndClose(page);
    const before = await count(context, page);
    for (let time = 0; time < TIMES; time++) await openAndClose(page);
    const after = await count(context, page);
    const left = COUNTED.map((what, index) => ({ what, more: (after[index] ?? 0) - (before[index] ?? 0) }));
    const leaks = left.filter(({ more }) => more > 0);
    results.push({
      what: `left behind by ${name}, opened and closed ten times`,
      measured: leaks.map(({ what, more }) => `${more} ${what}`).join(', ') || 'nothing',
      budget: 'nothing',
      isWithin: leaks.length === 0,
    });
  }
  await page.close();
  return results;
}

/** In the order of `COUNTED`. */
async function count(context: BrowserContext, page: Page) {
  await settled(page);
  const browser = await context.newCDPSession(page);
  const looks: number[][] = [];
  // A request of the live line has listeners too, for a moment: what is there each time has stayed.
  for (let look = 0; look < 5; look++) {
    await browser.send('HeapProfiler.collectGarbage');
    const { nodes, jsEventListeners } = await browser.send('Memory.getDOMCounters');
    looks.push([nodes, jsEventListeners, Number(await page.evaluate('fileAddresses.size'))]);
    await page.waitForTimeout(100);
  }
  await browser.detach();
  return COUNTED.map((_, index) => Math.min(...looks.map((look) => look[index] ?? Number.NaN)));
}

/** Runs in the page. */
function watchFileAddresses() {
  const fileAddresses = new Set<string>();
  const { createObjectURL, revokeObjectURL } = URL;
  URL.createObjectURL = (file) => {
    const address = createObjectURL(file);
    fileAddresses.add(address);
    return address;
  };
  URL.revokeObjectURL = (address) => {
    fileAddresses.delete(address);
    revokeObjectURL(address);
  };
  Object.assign(window, { fileAddresses });
}
