// node tools/write-newsletters.ts [folders], after npm run first-load: writes the newsletter's web copies into public/newsletters,
// with screenshots of the demo business. The documents name the site's host, so they must be written anew when it changes.
import { mkdirSync, writeFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { loadEnv } from 'vite';
import { PASSWORD } from '../stand-in/stand-in.ts';
import { settled } from './bench/waiting.ts';
import { findBrowser } from './browser.mjs';
import { ISSUES } from './newsletters/issues.ts';
import { fileOf, letterOf } from './newsletters/letter.ts';
import { preview } from './preview.ts';
import { smallPng } from './small-png.ts';

const origin = `https://${loadEnv('production', '.', 'PLOVRIN_').PLOVRIN_SITE_HOST}`;
const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--disable-lcd-text', '--disable-gpu'] });
/**
 * Paths such as `/login/` are resolved against the address that `preview` returns, so each `goto`
 * below can do without a host.
 */
const context = await browser.newContext({
  baseURL: await preview('build/test/web'),
  viewport: { width: 1280, height: 800 },
  reducedMotion: 'reduce',
});
const page = await context.newPage();
await page.goto('/login/');
await page.getByLabel('Email').fill('ana@x.co');
await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
await page.getByRole('button', { name: 'Sign in', exact: true }).click();
// The click waits for this button to appear, so the sign-in is through before the loop loads
// another page.
await page.getByRole('button', { name: 'Not now' }).click();

/**
 * Without arguments each issue is written; with some, only the issues whose `folder` equals one of
 * them.
 */
const chosen = process.argv.slice(2);
for (const issue of ISSUES.filter(({ folder }) => chosen.length === 0 || chosen.includes(folder))) {
  const folder = `public/newsletters/${issue.folder}`;
  mkdirSync(folder, { recursive: true });
  writeFileSync(`${folder}/index.html`, letterOf(issue, origin));
  for (const shot of issue.features.flatMap(([, , ...shots]) => shots)) {
    // What follows the path are texts to click, in order, so a click may reveal the next one's
    // target.
    const [, , path, ...presses] = shot;
    await page.goto(path);
    // `goto` returns on the load event, which can come before the scripts have drawn the page.
    await page.getByRole('complementary').first().waitFor();
    for (const words of presses) await page.getByText(words, { exact: true }).filter({ visible: true }).last().click();
    await settled(page, () => page.evaluate(() => performance.getEntriesByType('resource').length));
    // This also passes at once where no such text exists.
    await page
      .getByText(/^Loading/)
      .first()
      .waitFor({ state: 'hidden' });
    await page.waitForTimeout(500);
    // `isVisible` answers without waiting, so the pause above must come first to give a late
    // greeting time to show.
    const greeting = page.getByLabel('Plov AI', { exact: true }).getByRole('button', { name: 'Dismiss' });
    if (await greeting.isVisible()) await greeting.click();
    writeFileSync(`${folder}/${fileOf(issue, shot)}`, await smallPng(page));
  }
}
await browser.close();
// Ends the process even if something still open, such as a server, would keep it running.
process.exit();
