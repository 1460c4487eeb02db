import type { BrowserContext, CDPSession } from '@playwright/test';
import { pageWithCompanies } from './companies.ts';
import type { Measured } from './measured.ts';
import { settled } from './settled.ts';

const RUNS = 9;

/** A list of ten thousand rows against one of fifty, and one that is just short enough to stay whole. */
export async function longList(context: BrowserContext): Promise<Measured[]> {
  const few = await listOf(context, 50);
  const many = await listOf(context, 10_000);
  // In turn: what slows the machine for a while slows both.
  for (let run = 0; run < RUNS; run++) {
    await few.open();
    await many.open();
  }
  const time = median(many.times) / median(few.times);
  const elements = many.elements() / few.elements();
  await few.page.close();
  await many.page.close();

  const whole = await listOf(context, 199);
  await whole.open();
  const rows = whole.rows();
  await whole.page.close();
  return [
    {
      what: 'list of 10,000 rows against 50: processor time to open it',
      measured: `${time.toFixed(2)} ×`,
      budget: '1.25 ×',
      isWithin: time <= 1.25,
      why: `  ${(median(many.times) * 1000).toFixed(1)} ms against ${(median(few.times) * 1000).toFixed(1)} ms`,
    },
    {
      what: 'list of 10,000 rows against 50: elements of the page',
      measured: `${elements.toFixed(2)} ×`,
      budget: '1.10 ×',
      isWithin: elements <= 1.1,
    },
    { what: 'list of 199 rows: in the page', measured: `${rows} rows`, budget: '199 rows', isWithin: rows === 199 },
  ];
}

async function listOf(context: BrowserContext, count: number) {
  const { page } = await pageWithCompanies(context, count);
  await page.goto('/app/', { waitUntil: 'networkidle' });
  const browser = await context.newCDPSession(page);
  // Processor time of the page alone: what else the machine does is not in it.
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
  const times: number[] = [];
  let elements = 0;
  let rows = 0;
  const go = (name: string) => page.getByRole('navigation', { name: 'Sidebar' }).getByRole('link', { name }).click();
  return {
    page,
    times,
    elements: () => elements,
    rows: () => rows,
    async open() {
      await page.bringToFront();
      await settled(page);
      const before = await busyTime(browser);
      await go('Clients');
      await page.getByRole('row', { name: 'Company 0' }).waitFor();
      await settled(page);
      times.push((await busyTime(browser)) - before);
      elements = await page.locator('*').count();
      rows = await page.locator('tbody tr:not([aria-hidden])').count();
      await go('Today');
    },
  };
}

async function busyTime(browser: CDPSession) {
  const { metrics } = await browser.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
}

const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
