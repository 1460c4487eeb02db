import { expectAccessible } from '../accessibility';
import { expect, greeting, signIn, test } from '../base';

test('the app opens the workspace, and an unusual sign-in is confirmed by e-mail', async ({
  page,
  email: owner,
  lastMessage,
}) => {
  const email = `check+${owner}`;
  await page.goto('/');
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Create an account' })).toBeHidden();
  await signIn(page, email);
  await expect(page.getByText(`We sent a code to ${email}.`)).toBeVisible();
  await expectAccessible(page);
  await page.getByLabel('Code from the email').fill(await lastMessage(email));
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(greeting(page)).toBeVisible();
  await expectAccessible(page);
  const { width, screen } = await page.evaluate(() => ({
    width: document.documentElement.scrollWidth,
    screen: window.innerWidth,
  }));
  expect(width).toBeLessThanOrEqual(screen);
});

test('the phone loads every address with the one front page, and its own page stands there alone', async ({ page }) => {
  const front = await (await page.request.get('/')).text();
  await page.route('/bill/*', (route) => route.fulfill({ contentType: 'text/html', body: front }));
  await page.goto('/bill/_');
  await expect(page.getByText('Open the bill link from the email.')).toBeInViewport();
});
