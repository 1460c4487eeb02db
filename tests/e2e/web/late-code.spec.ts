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

test('after a release that has replaced a section, "Try again" loads the page anew, and nothing else does', async ({
  page,
  email,
}) => {
  const sectionCode = '**/assets/DocumentsSection-*.js';
  await page.route(sectionCode, (route) => route.fulfill({ status: 404 }));
  await page.goto('/app/');
  await signIn(page, email);
  await expect(greeting(page)).toBeVisible();
  let loads = 0;
  page.on('request', (request) => {
    if (request.isNavigationRequest()) loads++;
  });
  await page.getByRole('navigation').getByText('Documents', { exact: true }).click();
  await expect(page.getByRole('heading', { name: 'This page ran into a problem.' })).toBeVisible();
  expect(loads).toBe(0);

  await page.unroute(sectionCode);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { level: 1, name: 'Documents' })).toBeVisible();
  expect(loads).toBe(1);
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
