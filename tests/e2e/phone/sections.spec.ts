import type { Page } from '@playwright/test';
import { visibleSettingsSections } from '../../../src/settings/settings-sections.ts';
import { expect, signIn, test } from '../base';
import { expectScreen } from '../screens';

const bar = (page: Page) => page.getByRole('navigation', { name: 'Primary' });

async function openTile(page: Page, sheet: string, name: string) {
  await bar(page).getByRole('button', { name: sheet }).tap();
  await page.getByRole('dialog', { name: sheet }).getByRole('link', { name }).tap();
  await expect(page.getByRole('dialog', { name: sheet })).toBeHidden();
}

async function pick(page: Page, name: string) {
  await page.getByRole('main').getByRole('button', { name, exact: true }).tap();
  await expectScreen(page, name);
}

/** Opens a record from its list. The record covers the bottom bar until its back button leads to the list again. */
async function visit(page: Page, record: string, back: string) {
  const main = page.getByRole('main');
  await main.getByRole('button', { name: record }).first().tap();
  await expectScreen(page, record);
  await expect(bar(page)).toBeHidden();
  await main.getByRole('button', { name: back }).first().tap();
  await expect(bar(page)).toBeVisible();
}

async function openNotifications(page: Page) {
  await page.getByRole('banner').getByRole('button', { name: 'Notifications' }).tap();
  await page.getByRole('button', { name: 'View more' }).tap();
  await expectScreen(page, 'Notifications');
}

test('every section of the app is reached from the bottom bar', async ({ page, email }) => {
  test.slow();
  await page.goto('/');
  await signIn(page, email);
  await expectScreen(page, /^Good /);
  await page.getByText('View all tasks').tap();
  await expect(page.getByRole('tab', { name: 'Needs you' })).toBeVisible();
  await expect(page).toHaveURL(/section=approvals/);

  await openTile(page, 'Finance', 'Receivables');
  await expectScreen(page, 'Invoices');
  await visit(page, 'INV-2023', 'Invoices');
  await pick(page, 'Clients');
  await openTile(page, 'Finance', 'Payables');
  await expectScreen(page, 'Bills');
  await visit(page, 'HE-118', 'Bills');
  await pick(page, 'Vendors');
  await pick(page, 'Expenses');

  await openTile(page, 'Business', 'Documents');
  await expectScreen(page, 'Documents');
  await openTile(page, 'Business', 'Clients');
  await expectScreen(page, 'Clients');
  await visit(page, 'Corvane Brewing', 'Contacts');
  await openTile(page, 'Business', 'Projects');
  await expectScreen(page, 'Projects');
  await visit(page, 'Window displays', 'Projects');

  await bar(page).getByRole('link', { name: 'Chat' }).tap();
  await expectScreen(page, 'Chat');
  await openNotifications(page);

  await bar(page).getByRole('link', { name: 'Settings' }).tap();
  for (const name of visibleSettingsSections(false, false)) {
    await pick(page, name);
    await page.getByRole('main').getByRole('button', { name: 'Settings', exact: true }).tap();
  }
});

test('a vendor reaches their bills, expenses, chat, bank account and notifications', async ({ page, email }) => {
  await page.goto('/');
  await signIn(page, `vendor+${email}`);
  await expectScreen(page, 'Bills');
  await pick(page, 'Expenses');
  await bar(page).getByRole('link', { name: 'Chat' }).tap();
  await expectScreen(page, 'Chat');
  await bar(page).getByRole('link', { name: 'Payment' }).tap();
  await expectScreen(page, 'Payment methods');
  await openNotifications(page);
  await bar(page).getByRole('link', { name: 'Payables' }).tap();
  await expectScreen(page, 'Bills');
});

test('the app offers no choice from Drive: Google’s picker does not run there', async ({ page, email }) => {
  await page.goto('/');
  await signIn(page, email);
  await openTile(page, 'Business', 'Documents');
  await page.getByRole('main').getByRole('button', { name: 'New document' }).tap();
  const dialog = page.getByRole('dialog', { name: 'New document' });
  await expect(dialog.getByText('Upload from this device, or start from a template.')).toBeVisible();
  await expect(dialog.getByText('From Gmail', { exact: true })).toBeVisible();
  await expect(dialog.getByText(/Drive/)).toBeHidden();
});
