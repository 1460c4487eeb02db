import { brotliCompressSync } from 'node:zlib';
import { type BrowserContext, chromium, type Response } from '@playwright/test';
import { PASSWORD } from '../stand-in/stand-in.ts';
import { findBrowser } from './browser.mjs';
import { preview } from './preview.ts';

/** The script that a page asks for until it shows what the person came for, as a host sends it, in kB. */
async function scriptBefore(view: string, path: string, context: BrowserContext) {
  const page = await context.newPage();
  const scripts = new Map<string, Response>();
  page.on('response', (answer) => {
    if (answer.headers()['content-type']?.includes('javascript')) scripts.set(answer.url(), answer);
  });
  await page.addInitScript((view) => {
    const watch = new MutationObserver(() => {
      if (!document.querySelector(view)) return;
      watch.disconnect();
      performance.mark('first view');
    });
    watch.observe(document, { childList: true, subtree: true });
  }, view);
  await page.goto(path, { waitUntil: 'networkidle' });
  const asked = await page.evaluate(() => {
    const shown = performance.getEntriesByName('first view')[0]?.startTime ?? Number.NaN;
    const files = performance.getEntriesByType('resource');
    return files.filter(({ startTime }) => startTime < shown).map(({ name }) => name);
  });
  if (asked.length === 0) throw new Error(`${path} never showed ${view}`);
  const sizes = asked.map(async (url) => {
    const body = await scripts.get(url)?.body();
    return body ? brotliCompressSync(body).length : 0;
  });
  await page.close();
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0) / 1000;
}

const baseURL = await preview('build/test/web');
const browser = await chromium.launch({ executablePath: findBrowser() });
const context = await browser.newContext({ baseURL });

const login = await scriptBefore('input[type=password]', '/login/', context);
const page = await context.newPage();
await page.goto('/login/');
await page.getByLabel('Email').fill('ana@x.co');
await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
await page.getByRole('button', { name: 'Sign in', exact: true }).click();
await page.getByRole('heading', { name: /^Good/ }).waitFor();
await page.close();
const home = await scriptBefore('h1', '/app/', context);
await browser.close();

console.log('Script before the first useful view (Brotli)');
for (const [what, size, budget] of [
  ['sign-in, /login/', login, 125],
  ['workspace home, /app/', home, 220],
] as const) {
  const verdict = size <= budget ? 'within' : 'OVER';
  console.log(`  ${what.padEnd(24)}${size.toFixed(1).padStart(6)} kB   ${verdict} ${budget} kB`);
}
process.exit();
