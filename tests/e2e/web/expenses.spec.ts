import { readFile } from 'node:fs/promises';
import { strFromU8, unzipSync, zipSync } from 'fflate';
import { makePdf } from '../../../stand-in/files/make-pdf.ts';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

const receipt = (merchant: string, total: string) => makePdf([merchant, `Total $${total}`]);
const archive = zipSync({
  'trip/hotel.pdf': receipt('Hotel Brindle', '240.00'),
  '__MACOSX/trip/._hotel.pdf': new Uint8Array([1]),
  'trip/taxi.pdf': receipt('Wren Taxi', '32.50'),
  'trip/lunch.pdf': receipt('Bistro Sel', '19.00'),
});

test('a ZIP of receipts becomes a paid report, although one upload fails', async ({ page, email, trouble }) => {
  test.slow();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.setViewportSize({ width: 1440, height: 900 });
  await page.goto('/app/money?new=expense');
  await signIn(page, email);
  const dialog = page.getByRole('dialog', { name: 'New expense report' });
  await dialog
    .getByLabel('Receipt files')
    .setInputFiles({ name: 'trip.zip', mimeType: 'application/zip', buffer: Buffer.from(archive) });
  await expect(dialog.getByText('Added 3 receipts from ZIP')).toBeVisible();

  const uploaded: string[] = [];
  await page.route('**/api/files/upload-url', (route) => {
    uploaded.push(route.request().postDataJSON().filename);
    return uploaded.length === 2
      ? route.fulfill({ status: 500, json: { detail: 'Storage is busy.' } })
      : route.fallback();
  });
  await press('Continue to review');
  await expect(dialog.getByRole('alert')).toHaveText('Storage is busy.');
  await expectAccessible(page);
  await press('Continue to review');
  await expect(page.getByText('3 included · est. $291.50')).toBeVisible();
  expect(uploaded).toEqual(['hotel.pdf', 'taxi.pdf', 'taxi.pdf', 'lunch.pdf']);

  await page.getByRole('listitem', { name: 'taxi.pdf' }).getByLabel('Amount').fill('35');
  await page.getByLabel('Include lunch.pdf').uncheck();
  await press('Add receipts');
  await page
    .getByLabel('Receipt files')
    .setInputFiles({ name: 'post.txt', mimeType: 'text/plain', buffer: Buffer.from('Postage\nTotal 5.00') });
  await press('Upload and extract');
  await expect(page.getByText('3 included · est. $280.00')).toBeVisible();
  await expectAccessible(page);
  await press('Save for later');
  await press('Continue review');
  await press('Confirm and create Excel');
  await expect(page.getByRole('row', { name: 'Total 280.00' })).toBeVisible();
  // Safari takes the rows for wider than the panel.
  await expect(page.getByRole('tabpanel', { name: 'Documents' })).toHaveCSS('overflow-x', 'hidden');

  const downloading = page.waitForEvent('download');
  await press('Download');
  const download = await downloading;
  expect(download.suggestedFilename()).toMatch(/^EXP-\d+\.xlsx$/);
  const sheet = unzipSync(await readFile(await download.path()))['xl/sheet.xml'];
  expect(strFromU8(sheet ?? new Uint8Array())).toContain('Hotel Brindle');

  await press('Notify for approval');
  await expect(page.getByLabel('To', { exact: true })).toHaveValue(email);
  await press('Send approval request');
  await press('Approve');
  await trouble('POST /expense-reports/*/pay', 'lost');
  await press('Pay');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Pay' }).click();
  await expect(page.getByText('This report is paid.')).toBeVisible();
  await press('Record in QuickBooks');
  await expect(page.getByText('This records the expense. It does not send a payment.')).toBeVisible();
  await expectAccessible(page);

  await page.getByRole('main').getByRole('button', { name: 'Expenses', exact: true }).click();
  await expect(page.getByRole('row', { name: /\$280\.00/ })).toContainText('paid');
  await expect(page.getByText('7 reports')).toBeVisible();
});

test('a receipt given to the new-document assistant is read without another press', async ({ page, email }) => {
  await page.goto('/app/documents');
  await signIn(page, email);
  await page.getByRole('button', { name: 'New document' }).click();
  const dialog = page.getByRole('dialog', { name: 'New document' });
  await dialog.getByRole('button', { name: /^Upload/ }).click();
  const buffer = Buffer.from(receipt('Wren Taxi', '32.50'));
  await dialog
    .locator('input[type=file]')
    .first()
    .setInputFiles({ name: 'taxi.pdf', mimeType: 'application/pdf', buffer });
  await dialog.getByRole('button', { name: 'Continue' }).click();
  await dialog.getByRole('button', { name: /^Receipt/ }).click();
  await dialog.getByRole('button', { name: 'Continue to expense' }).click();
  await expect(page.getByText('1 included · est. $32.50')).toBeVisible();
});

test('on a phone no reminder covers the review, and the report is approved and marked paid', async ({
  page,
  email,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.setViewportSize({ width: 390, height: 720 });
  await page.goto('/app/money?section=payables');
  await signIn(page, email);
  await page.getByLabel('Search expense reports').fill('review');
  await press('Bills');
  await press('Expenses');
  await expect(page.getByText('1 of 6')).toBeVisible();
  await page.getByRole('button', { name: /^EXP-/ }).click();
  await press('Details');
  await press('Continue review');
  await page.getByLabel('Amount').first().fill('22.22');
  await page.goBack();
  await press('Details');
  await press('Continue review');
  await expect(page.getByLabel('Amount').first()).toHaveValue('22.22');

  await expect(page.getByRole('button', { name: 'Confirm and create Excel' })).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole('status', { name: 'Two-step verification' })).toBeAttached();
  await expect(page.getByRole('status', { name: 'Two-step verification' })).not.toBeInViewport();
  await press('Confirm and create Excel');
  await press('Details');
  await press('Skip Approval (Test Only)');
  await press('Skip approval');
  await press('Mark as paid');
  await press('Confirm paid');
  await expect(page.getByText('Marked as paid', { exact: true })).toBeVisible();
});
