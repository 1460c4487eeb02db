import type { Locator, Page } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

const press = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true }).click();
const card = (page: Page, name: string) => page.getByRole('region', { name, exact: true });

test.beforeEach(async ({ page, email }) => {
  test.slow();
  await page.goto('/app/integrations');
  await signIn(page, email);
  await expect(page.getByText('3 of 4 connected')).toBeVisible();
});

test('disconnect Google, close and deny its window, then connect it and allow reading', async ({ page }) => {
  const google = card(page, 'Google');
  async function consent(button: string, choice?: string) {
    const [popup] = await Promise.all([page.waitForEvent('popup'), press(google, button)]);
    await (choice ? press(popup, choice) : popup.waitForURL(/visit/).then(() => popup.close()));
    await expect.poll(() => popup.isClosed()).toBe(true);
  }
  await expectAccessible(page);
  await press(google, 'Disconnect');
  await consent('Connect: send & files');
  await consent('Connect: send & files', 'Deny');
  await expect(page.getByText('Google was not connected: no permission was granted.')).toBeVisible();
  await consent('Connect with email reading', 'Allow all but reading email');
  await expect(page.getByText('Reading email was not allowed')).toBeVisible();
  await consent('Allow reading email', 'Allow');
  await google.getByRole('switch').click();
  await expect(google.getByRole('switch')).toBeChecked();
  await press(google, 'Stop reading email');
  await consent('Stop and reconnect Google', 'Allow');
  await expect(google.getByRole('button', { name: 'Allow reading email' })).toBeEnabled();
});

test('reconnect QuickBooks, sort the categories of its bills and send bills out', async ({ page, trouble }) => {
  const books = card(page, 'QuickBooks');
  await press(books, 'Disconnect');
  await press(books, 'Connect');
  await press(page, 'Allow');
  await expect(page.getByText('QuickBooks connected.')).toBeVisible();
  await expect(page).toHaveURL(/\/app\/settings\/integrations$/);

  const pullBills = books.getByRole('switch', { name: /\(bills\)/ });
  await trouble('/integrations/quickbooks/preferences', { status: 409, detail: 'Try later.' });
  await pullBills.click();
  await expect(page.getByText('Could not save QuickBooks settings: Try later.')).toBeInViewport();
  await expect(pullBills).not.toBeChecked();
  await pullBills.click();
  await press(books, 'Import bills');
  await press(books.getByRole('group', { name: 'Bring Printing in as' }), 'Bill');
  await expect(books.getByRole('button', { name: 'Save and import' })).toBeDisabled();
  await press(books.getByRole('group', { name: 'Bring Travel in as' }), 'Expense');
  await press(books, 'Save and import');
  await expect(books.getByLabel('Default QuickBooks category')).toContainText('Printing');
  await press(books, 'Sync bills out');
  await expect(books.getByText(/^Synced \d+ bills? to QuickBooks/)).toBeVisible();
});

test('reconnect Slack after a denial, and match people', async ({ page }) => {
  const slack = card(page, 'Slack');
  await press(slack, 'Disconnect');
  await press(slack, 'Yes, disconnect');
  await press(slack, 'Connect Slack');
  await press(page, 'Deny');
  await expect(slack.getByText('the install was cancelled')).toBeInViewport();
  await press(slack, 'Connect Slack');
  await press(page, 'Allow');
  await press(slack, 'Review 2 suggested matches');
  await expect(page).toHaveURL(/integrations$/);
  await press(slack, 'Link all suggested (2)');
  await expect(slack.getByText('All 4 of your people are in Slack.')).toBeVisible();
  await slack.getByRole('button', { name: 'Unlink' }).first().click();
  await slack.getByLabel('Who Bea Lindt is in Slack').click();
  await page.getByRole('option', { name: /^Remy Sato/ }).click();
  await press(slack, 'Link Bea Lindt');
  await expect(slack.getByText('Linked Bea Lindt to Remy Sato in Slack.')).toBeVisible();
});

test('what is imported from QuickBooks shows in the lists without a reload', async ({ page }) => {
  const books = card(page, 'QuickBooks');
  const open = (name: RegExp) => page.getByRole('link', { name }).first().click();
  async function bringIn(setting: RegExp, button: string) {
    await books.getByRole('switch', { name: setting }).click();
    await press(books, button);
  }
  // The lists of invoices and bills are loaded before the import.
  await open(/^Receivables/);
  await expect(page.getByRole('row', { name: /Osterby/ }).first()).toBeVisible();
  await page.goBack();

  await bringIn(/\(invoices\)/, 'Import invoices');
  await expect(page.getByText('QB-2041: Harbor Lights Cafe is not linked.')).toBeVisible();
  await bringIn(/^Sync QuickBooks → Plovrin(?! \()/, 'Import from QuickBooks');
  await press(books, 'Import invoices');
  await expect(page.getByText('Imported 2 new invoices.')).toBeVisible();
  await bringIn(/\(vendors\)/, 'Import vendors');
  await bringIn(/\(bills\)/, 'Import bills');
  await press(books.getByRole('group', { name: 'Bring Printing in as' }), 'Bill');
  await press(books.getByRole('group', { name: 'Bring Travel in as' }), 'Expense');
  await press(books, 'Save and import');
  await expect(books.getByText('Imported 2 new bills.')).toBeVisible();

  await open(/^Receivables/);
  await expect(page.getByRole('row', { name: /Harbor Lights Cafe/ })).toContainText('$1,250');
  await open(/^Payables/);
  await expect(page.getByRole('row', { name: /Kestrel Press/ })).toContainText('$420');
});
