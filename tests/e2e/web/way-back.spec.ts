/*
 * Follows the way into a record and back out through the page's own button, then through the
 * browser's Back. `search` reaches a starting page from the banner, and `visit` makes one round
 * trip from a tab of it. Every visit ends where it began, which is what lets the next one start
 * without another search.
 */
import { expect, signIn, test } from '../base';
import { expectScreen } from '../screens';

test('an invoice, a bill and a document lead back to the page that they were opened from', async ({ page, email }) => {
  const main = page.getByRole('main');
  const press = (name: string) => main.getByRole('button', { name }).first().click();
  const search = async (name: string) => {
    await page.getByRole('banner').getByRole('button', { name: 'Search' }).click();
    await page.getByRole('combobox', { name: 'Search' }).fill(name);
    await page.getByRole('option', { name }).first().click();
    await expectScreen(page, name);
  };
  const visit = async (from: string, tab: string, record: string) => {
    await main.getByRole('tab', { name: tab }).click();
    await press(record);
    await expectScreen(page, record);
    await press(from);
    await expectScreen(page, from);
    // The page alone is not enough: the tab that the record was opened from must be selected again
    // too.
    await expect(main.getByRole('tab', { name: tab, selected: true })).toBeVisible();
  };
  await page.goto('/app/');
  await signIn(page, email);

  const project = 'Wayfinding for three hotels';
  await search(project);
  await visit(project, 'Money', 'INV-2017');
  await visit(project, 'Money', 'HE-118');
  await visit(project, 'Documents', 'Sign colours.png');
  await main.getByRole('tab', { name: 'Money' }).click();
  // The last visit ended on Documents, so choosing Money must have made a history entry of its own
  // for Back to return there.
  await page.goBack();
  await expect(main.getByRole('tab', { name: 'Documents', selected: true })).toBeVisible();

  const vendor = 'Moreau Photography';
  await search(vendor);
  await visit(vendor, 'Documents', 'Moreau Photography W-9.pdf');
  await visit(vendor, 'Money', 'MP-27');

  // A record that is found by the search has nothing to do with the vendor, and leads back to its own list.
  await press('MP-27');
  await search('INV-2023');
  await press('Invoices');
  await expectScreen(page, 'Invoices');
});
