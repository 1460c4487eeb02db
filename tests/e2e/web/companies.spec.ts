import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('clients are found, shared many at once, edited, and talked about with a colleague', async ({
  page,
  browser,
  baseURL,
  email,
  trouble,
}) => {
  await page.goto('/app/companies/');
  await signIn(page, email);
  const client = (name: string) => page.getByRole('row').filter({ hasText: name });
  await expect(client('Kelluna Outfitters')).toBeVisible();
  const colleague = await browser.newPage({ baseURL });
  await colleague.goto('/app/companies/');
  await signIn(colleague, `finance+${email}`);
  await expect(colleague.getByRole('row').filter({ hasText: 'Kelluna Outfitters' })).toBeVisible();

  await page.getByRole('button', { name: 'Owner: All' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Bea Lindt' }).click();
  await page.keyboard.press('Escape');
  await expect(page.getByText('4 of 10')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('checkbox', { name: 'Select all visible companies' }).check();
  await client('Brindlecot Bakery').getByRole('checkbox').uncheck();
  await page.getByRole('button', { name: 'Change access' }).click();
  await page.getByRole('button', { name: 'Private' }).click();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Updated 3.')).toBeVisible();
  await page.getByRole('button', { name: 'Clear' }).click();
  await colleague.reload();
  await expect(colleague.getByRole('row').filter({ hasText: 'Brindlecot Bakery' })).toBeVisible();
  await expect(colleague.getByRole('row').filter({ hasText: 'Kelluna Outfitters' })).toBeHidden();

  await page.getByRole('searchbox', { name: 'Search companies' }).fill('tavrin');
  await page.getByRole('button', { name: 'Tavrin Dental Group', exact: true }).click();
  await page
    .getByRole('button', { name: /^Edit (?!the)/ })
    .first()
    .click();
  await page.getByLabel('Phone').fill('(503) 555-0188');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('list', { name: 'Contacts' })).toContainText('(503) 555-0188');

  await page.getByRole('textbox', { name: 'New comment' }).pressSequentially('Please call them, @Fin');
  await page.keyboard.press('Enter');
  await expectAccessible(page);
  await trouble('POST /companies/*/comments', 'lost');
  const lost = page.waitForEvent('requestfailed', (request) => request.url().endsWith('/comments'));
  await page.getByRole('button', { name: 'Comment', exact: true }).click();
  expect((await lost).method()).toBe('POST');
  await expect(page.getByRole('list', { name: 'Comments' })).toContainText('Please call them, @Finn Berg');

  await colleague.getByRole('complementary').getByRole('button', { name: 'Notifications' }).click();
  await colleague.getByRole('button', { name: /mentioned you/ }).click();
  await expect(colleague.getByRole('heading', { name: 'Tavrin Dental Group' })).toBeVisible();
  await expect(colleague.getByRole('list', { name: 'Comments' })).toContainText('Please call them');
});
