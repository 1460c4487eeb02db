import { globSync } from 'node:fs';
import { PATHS } from '../../../hosting/paths.ts';
import { expect, test } from '../base.ts';

/** The newsletter's documents name the site by its public address, so that they also work as e-mails. */
const PUBLIC_ORIGIN = 'https://plovrin.example';
const NEWSLETTERS = globSync('newsletters/*', { cwd: 'public' }).map((folder) => `/${folder.replace('\\', '/')}/`);

test('no link, anchor or picture within the built site is dead', async ({ page, request, baseURL }) => {
  // The blog's list is drawn in the browser, so its links and covers are not in any built page.
  await page.goto('/blog/');
  await page.getByRole('list', { name: 'Posts' }).waitFor();
  const blog = await page.content();

  /** Each address with the page on which it was first found. The loop also visits what it adds. */
  const found = new Map(
    [...PATHS.filter((path) => path !== '/404/'), ...NEWSLETTERS].map((path) => [path, 'the build']),
  );
  const dead: string[] = [];
  for (const [address, source] of found) {
    const [path = '', anchor] = address.split('#');
    const answer = await request.get(path);
    const isPage = answer.ok() && answer.headers()['content-type']?.includes('html');
    let html = isPage ? await answer.text() : '';
    if (path === '/blog/') html = blog;
    if (!answer.ok() || (anchor && !html.includes(` id="${anchor}"`))) dead.push(`${address} in ${source}`);
    for (const [, link = ''] of html.matchAll(/ (?:href|src)="([^"]+)"/g)) {
      const target = new URL(NEWSLETTERS.includes(path) ? link.replace(PUBLIC_ORIGIN, '') : link, `${baseURL}${path}`);
      const next = target.pathname + target.hash;
      if (target.origin === baseURL && !found.has(next)) found.set(next, path);
    }
  }
  expect([...found.keys()]).toContain('/blog/covers/17.png');
  expect(dead).toEqual([]);
});

for (const [link, shown] of [
  ['/bill/', 'Open the bill link from the email.'],
  ['/sign/', 'This signing link is not valid'],
  ['/sign/x/y', 'This signing link is not valid'],
  ['/blog/updates/', 'Update not found'],
  ['/bill/unknown', 'This link is not valid.'],
  ['/google-callback/', 'Google could not be connected.'],
] as const) {
  test(`a link that was cut to ${link} says so, under a heading`, async ({ page }) => {
    await page.goto(link);
    await expect(page.getByRole('main').getByText(shown)).toBeVisible();
    await expect(page.getByText(/^Loading/)).toBeHidden();
    await expect(page.getByRole('heading', { level: 1 })).toHaveCount(1);
  });
}

test('the workspace tells a browser in which it cannot run', async ({ page, browser, baseURL }) => {
  await page.addInitScript(() => Object.assign(HTMLScriptElement, { supports: () => false }));
  await page.goto('/app/');
  await expect(page.getByText('This browser is too old for Plovrin.')).toBeVisible();
  const withoutScripts = await browser.newPage({ javaScriptEnabled: false, baseURL });
  await withoutScripts.goto('/app/');
  // Playwright finds no text within this element.
  await expect(withoutScripts.locator('noscript p')).toBeVisible();
  await withoutScripts.close();
});
