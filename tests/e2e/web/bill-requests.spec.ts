import type { Page } from '@playwright/test';
import { makePdf } from '../../../stand-in/files/make-pdf';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function open(page: Page, path: string, email: string) {
  await page.goto(path);
  await signIn(page, email);
}

test('an expired request is resent, then cancelled, and its link says so', async ({ page, email, trouble }) => {
  await open(page, '/app/money/?section=bills', email);
  await page.getByRole('button', { name: /^Clear/ }).click();
  const row = page.getByRole('row', { name: /Second batch of room signs/ });
  await row.getByText('Pending').click();
  await expect(page.getByText('has expired. Resend to renew it.')).toBeVisible();
  await expectAccessible(page);
  await trouble('POST /bills/requests/*/resend', { status: 422, detail: 'No such mailbox.' });
  await button(page, 'Resend link').click();
  await expect(page.getByRole('alert')).toHaveText('No such mailbox.');
  const resent = page.waitForResponse('**/resend');
  await button(page, 'Resend link').click();
  const { link } = await (await resent).json();
  await expect(button(page, 'Resend request')).toBeVisible();

  await button(page, 'Cancel request').click();
  await trouble('POST /bills/requests/*/cancel', 'lost');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel request' }).click();
  await expect(page.getByText('Bill request cancelled')).toBeVisible();
  const other = page.getByRole('row', { name: /Photographs of the tap room/ });
  await other.getByRole('button', { name: /^More actions/ }).click();
  await page.getByRole('menuitem', { name: 'Resend' }).click();
  await expect(page.getByText('Bill request resent')).toBeVisible();
  await expect(row).toBeHidden();

  await page.goto(link);
  await expect(page.getByRole('heading', { name: 'This bill request was cancelled' })).toBeVisible();
});

test('a bill is commented on and voided, and a refused e-mail keeps its text', async ({ page, email, trouble }) => {
  await open(page, '/app/money/?section=bills', email);
  await page.getByRole('row').getByText('HE-121').click();
  await page.getByRole('tab', { name: /^Comments/ }).click();
  await page.getByRole('tabpanel').locator('textarea').fill('Billed twice?');
  await button(page, 'Comment').click();
  await expect(page.getByRole('tab', { name: /^Comments/ })).toContainText('1');
  await expectAccessible(page);

  await button(page, 'Void').click();
  await page.getByLabel('Subject').fill('Twice the same');
  await trouble('POST /bills/*/void', { status: 422, detail: 'No such mailbox.' });
  await button(page, 'Void and send').click();
  await expect(page.getByRole('dialog', { name: 'Void bill' })).toContainText('No such mailbox.');
  await expect(page.getByLabel('Subject')).toHaveValue('Twice the same');
  await button(page, 'Void and send').click();
  await expect(page.getByText('Bill voided.')).toBeVisible();
  await expect(button(page, 'Approve')).toBeHidden();
});

test('a vendor who is signed in logs a bill with one request, and revises another', async ({ page, email }) => {
  const creations: string[] = [];
  page.on('request', (request) => request.url().endsWith('/own') && creations.push(request.url()));
  await page.setViewportSize({ width: 390, height: 800 });
  await open(page, '/app/money/?section=bills', `vendor+${email}`);
  await button(page, 'Log bill').dblclick();
  await expect(page.getByRole('heading', { name: /^Send a bill to/ })).toBeVisible();
  expect(creations).toHaveLength(1);

  await page.goBack();
  await expect(button(page, 'Request bill')).toBeHidden();
  await button(page, 'Revise').first().click();
  await button(page, 'Details').click();
  await button(page, 'Revise bill').click();
  await expect(page.getByLabel('Amount of line 1')).toHaveValue('2700.00');
  await pressEnter(button(page, 'Add line'));
  await expect(page.getByLabel('Description of line 2')).toBeFocused();
});

test('the pages of a vendor and of a project start a request with their own record', async ({ page, email }) => {
  await open(page, '/app/money/?section=bills', email);
  const dialog = page.getByRole('dialog', { name: 'Request bill' });
  const row = page.getByRole('row', { name: /HE-118/ });
  const names = row.getByRole('button');
  const [vendor = '', work = ''] = await names
    .first()
    .waitFor()
    .then(() => names.allInnerTexts());
  await row.getByRole('button', { name: vendor, exact: true }).click();
  await page.getByRole('tab', { name: /^Money/ }).click();
  await button(page, 'Request bill').click();
  await expect(dialog.getByLabel('Vendor', { exact: true })).toContainText(vendor);
  await expect(dialog.getByLabel('Vendor email')).toHaveValue(/@/);
  await dialog.getByLabel('What is the bill for?').fill('Third visit');
  await page.keyboard.press('Enter');
  await button(page, 'Done').click();
  await expect(page.getByRole('heading', { name: vendor })).toBeVisible();

  await page.goto('/app/money/?section=bills');
  await row.getByRole('button', { name: work, exact: true }).click();
  await page.getByRole('tab', { name: /^Money/ }).click();
  await button(page, 'Request bill').click();
  await expect(dialog.getByLabel('Work', { exact: true })).toContainText(work);
});

test('a bill given to the new-document assistant waits for the vendor on the link', async ({ page, email }) => {
  await open(page, '/app/documents', email);
  await button(page, 'New document').click();
  const assistant = page.getByRole('dialog', { name: 'New document' });
  await assistant.getByRole('button', { name: /^Upload/ }).click();
  const file = { name: 'oak.pdf', mimeType: 'application/pdf', buffer: Buffer.from(makePdf(['Shelves: $80.00'])) };
  await assistant.locator('input[type=file]').first().setInputFiles(file);
  await assistant.getByRole('button', { name: 'Continue' }).click();
  await assistant.getByRole('button', { name: /^(Vendor )?bill/i }).click();
  await assistant.getByRole('button', { name: /^Continue to/ }).click();

  const dialog = page.getByRole('dialog', { name: 'Request bill' });
  await expect(dialog).toContainText('with your file already attached');
  await dialog.getByLabel('Vendor email').fill(`joiner-${email}`);
  await dialog.getByLabel('What is the bill for?').fill('Shelves');
  const attached = page.waitForResponse('**/bill-links/*/files');
  await button(page, 'Send link').click();
  await attached;
  await page.goto(await dialog.getByText(/\/bill\//).innerText());
  await expect(button(page, 'Remove oak.pdf')).toBeVisible();
});
