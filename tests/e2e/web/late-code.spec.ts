import { expect, greeting, signIn, test } from '../base.ts';

test('hear that the search could not be fetched, and open it at the second try', async ({ page, email }) => {
  const searchCode = '**/assets/SearchOverlay-*.js';
  await page.route(searchCode, (route) => route.abort());
  await page.goto('/app/');
  await signIn(page, email);
  await expect(greeting(page)).toBeVisible();

  await page.keyboard.press('Control+k');
  await expect(page.getByText('Search could not be opened.')).toBeVisible();
  await expect(greeting(page)).toBeVisible();

  await page.unroute(searchCode);
  await page.keyboard.press('Control+k');
  await expect(page.getByRole('combobox')).toBeFocused();
});

test('name the revision in the page and in none of its scripts', async ({ page, request }) => {
  await page.goto('/login/');
  const revision = await page.locator('meta[name=revision]').getAttribute('content');
  test.skip(!revision, 'Sources without git build without a revision.');
  const { imports } = JSON.parse((await page.locator('script[type=importmap]').textContent()) ?? '');
  for (const file of Object.values<string>(imports)) {
    expect((await (await request.get(file)).text()).includes(revision ?? ''), file).toBe(false);
  }
});
