import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();

test('a draft is approved by a second person, sent, paid in two parts, and unlocks the next milestone', async ({
  page,
  browser,
  email,
  trouble,
  lastMessage,
}) => {
  test.slow();
  const details = page.getByRole('region', { name: 'Details' });
  const paper = page.frameLocator('iframe[title="Invoice"]');

  // The deposit is rejected first, which makes it a draft again.
  await page.goto('/app/money');
  await signIn(page, email);
  await page.getByRole('row').filter({ hasText: '$2,200' }).getByRole('cell', { name: '$2,200.00' }).click();
  await press(page, 'Reject');
  await page.getByLabel('Message').fill('Wait for the signed agreement.');
  await press(page, 'Reject invoice');
  await expect(details).toContainText('Wait for the signed agreement.');

  const colleague = await (await browser.newContext()).newPage();
  await colleague.goto(page.url());
  await signIn(colleague, `business+${email}`);
  await press(colleague, 'Ask for approval');
  await colleague.getByLabel('To', { exact: true }).fill(email);
  await press(colleague, 'Send approval request');
  await expect(colleague.getByText(`Submitted to ${email}.`)).toBeVisible();
  await expect(colleague.getByRole('button', { name: /^Approve/ })).toBeHidden();
  await colleague.context().close();

  await page.goto(await lastMessage(email));
  await page.getByRole('button', { name: /^Approve and issue \$2,200\.00/ }).click();
  await expect(page.getByText('Invoice approved and issued')).toBeVisible();
  const number = (await page.getByRole('heading', { name: /^INV-/ }).textContent()) ?? '';
  await expect(paper.locator('body')).toContainText(number);

  await press(page, 'Send');
  await expect(page.getByLabel('Subject')).toHaveValue(new RegExp(`^Invoice ${number} from`));
  await expectAccessible(page);
  await trouble('POST /invoices/*/send', 'lost');
  await press(page, 'Send invoice');
  await expect(details.getByText('accepted')).toHaveCount(1);

  await press(page, 'Record payment');
  await page.keyboard.type('700.25');
  await trouble('POST /invoices/*/payments', 'lost');
  await page.getByRole('button', { name: 'Save receipt' }).dblclick();
  await expect(details).toContainText('Payment received · $700.25');
  await expect(paper.getByRole('row', { name: 'Amount due' })).toContainText('$1,499.75');

  await press(page, 'Record payment');
  await expect(page.getByLabel('Receipt amount')).toHaveValue('1499.75');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alertdialog', { name: 'Next milestone unlocked' })).toContainText(
    '“Displays” is a draft.',
  );
  await press(page, 'OK');
  await expect(details).toContainText('Paid · $1,499.75');

  const downloading = page.waitForEvent('download');
  await press(page, 'Download');
  const download = await downloading;
  expect(download.suggestedFilename()).toBe(`${number}.pdf`);
  expect(await readFile(await download.path(), 'latin1')).toContain('(Deposit)');
});
