/*
 * Adds up the Brotli size of the scripts requested before a chosen element first appears. A mark
 * set inside the page gives the moment, the resource entries give the addresses requested before
 * it, and the responses collected outside the page give the bodies to compress.
 */
import { brotliCompressSync } from 'node:zlib';
import type { BrowserContext, Response } from '@playwright/test';
import type { Measured } from './measured.ts';

type View = {
  what: string;
  path: string;
  /** What the person came for. */
  view: string;
  /** In kB. */
  budget: number;
};

/** The script that a page asks for until it shows what the person came for, as a host sends it. */
export async function scriptSize(context: BrowserContext, { what, path, view, budget }: View): Promise<Measured> {
  const page = await context.newPage();
  const scripts = new Map<string, Response>();
  page.on('response', (answer) => {
    if (answer.headers()['content-type']?.includes('javascript')) scripts.set(answer.url(), answer);
  });
  await page.addInitScript((view) => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector(view)) return;
      // Stopping at the first match leaves a single mark, at the earliest sighting.
      watch.disconnect();
      performance.mark('first view');
    });
    watch.observe(document, { childList: true, subtree: true });
  }, view);
  await page.goto(path, { waitUntil: 'networkidle' });
  const asked = await page.evaluate(() => {
    // Every comparison with NaN is false, so a view that never appeared leaves `asked` empty and
    // ends in the error below.
    const shown = performance.getEntriesByName('first view')[0]?.startTime ?? Number.NaN;
    const files = performance.getEntriesByType('resource');
    return files.filter(({ startTime }) => startTime < shown).map(({ name }) => name);
  });
  if (asked.length === 0) throw new Error(`${path} never showed ${view}`);
  const files = await Promise.all(
    asked.map(async (url) => {
      // `asked` also names styles, images and data; they have no entry in `scripts` and count as
      // 0.
      const body = await scripts.get(url)?.body();
      return { name: url.split('/').at(-1), size: body ? brotliCompressSync(body).length / 1000 : 0 };
    }),
  );
  await page.close();
  const size = files.reduce((sum, file) => sum + file.size, 0);
  const largest = files.sort((a, b) => b.size - a.size).slice(0, 8);
  return {
    what: `script before the first useful view: ${what}`,
    measured: `${size.toFixed(1)} kB`,
    budget: `${budget} kB`,
    isWithin: size <= budget,
    why: largest.map(({ name, size }) => `  ${size.toFixed(1).padStart(5)} kB  ${name}`).join('\n'),
  };
}
