import { visibleSettingsSections } from '../../../src/settings/settings-sections.ts';
import { expect, test } from '../base';
import { expectScreen } from '../screens';

test('every section of the sample workspace opens without a request', async ({ page }) => {
  const asked: string[] = [];
  page.on('request', (request) => {
    if (['fetch', 'xhr'].includes(request.resourceType())) asked.push(request.url());
  });
  const sidebar = page.getByRole('complementary');
  const main = page.getByRole('main');
  const follow = (name: string) => sidebar.getByRole('link', { name, exact: true }).click();
  const pick = async (name: string) => {
    await main.getByRole('navigation').getByRole('button', { name, exact: true }).click();
    await expectScreen(page, name);
  };

  await page.goto('/app/');
  await expectScreen(page, /^Good /);
  await main.getByText('View all tasks').click();
  await expectScreen(page, 'Tasks');

  await follow('Receivables');
  await expectScreen(page, 'Invoices');
  await pick('Clients');
  await follow('Payables');
  await expectScreen(page, 'Bills');
  await pick('Vendors');
  await pick('Expenses');

  for (const name of ['Documents', 'Clients', 'Projects']) {
    await follow(name);
    await expectScreen(page, name);
  }

  await sidebar.getByRole('button', { name: 'Notifications' }).click();
  await page.getByRole('button', { name: 'View more' }).click();
  await expectScreen(page, 'Notifications');

  await follow('Settings');
  for (const name of visibleSettingsSections(false, false)) await pick(name);

  await expect(sidebar.getByRole('link', { name: 'Chat' })).toBeHidden();
  await page.goto('/app/people');
  await expect(main.getByText('People is locked')).toBeVisible();
  expect(asked).toEqual([]);
});
