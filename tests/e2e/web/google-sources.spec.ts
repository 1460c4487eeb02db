import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test.beforeEach(async ({ page, email }) => {
  await page.goto('/app/');
  await signIn(page, email);
  await page.getByRole('button', { name: 'New document' }).click();
});

test('a document comes from Drive, after a closed picker, a failed one and a refused download', async ({ page }) => {
  const dialog = page.getByRole('dialog', { name: 'New document' });
  const pick = async (name: string) => {
    await dialog.getByRole('button', { name: 'Choose from Drive' }).click();
    await page.frameLocator('iframe[title="Stand-in"]').getByRole('button', { name }).click();
  };
  await expect(dialog.getByText('Pick a file from Drive')).toBeVisible();
  await expectAccessible(page);
  await pick('Cancel');
  await pick('Fail');
  await expect(dialog.getByRole('alert')).toHaveText(/^Google’s file picker has failed\./);
  await page.route('**/drive/v3/files/*', (route) => route.fulfill({ status: 403 }), { times: 1 });
  await pick('Offer.pdf');
  await expect(dialog.getByRole('alert')).toHaveText('Drive download failed (HTTP 403)');
  await pick('Offer.pdf');
  await expect(dialog.getByText('Got Offer.pdf.')).toBeVisible();
  await expect(page.locator('script[src$="pop-up.js"]')).toHaveCount(1);

  await dialog.getByRole('button', { name: 'Continue' }).click();
  await dialog.getByRole('button', { name: /^Other/ }).click();
  await dialog.getByRole('button', { name: 'Continue' }).click();
  await dialog.getByRole('button', { name: 'Skip for now' }).click();
  await dialog.getByRole('button', { name: 'Create document' }).click();
  await expect(page.getByRole('heading', { name: 'Offer.pdf' })).toBeVisible();
});

test('a document is found in Gmail and put with its vendor', async ({ page, trouble }) => {
  const dialog = page.getByRole('dialog', { name: 'New document' });
  await dialog.getByRole('button', { name: 'Choose from Gmail' }).click();
  await expect(dialog.getByText('Sorrelby Print Works · Invoice SPW-2291')).toBeVisible();
  await expectAccessible(page);
  await dialog.getByRole('searchbox', { name: 'Search Gmail' }).fill('moreau');
  await page.keyboard.press('Enter');
  await expect(dialog.getByText('No PDF, Word or image attachments found')).toBeVisible();
  await dialog.getByRole('button', { name: 'W-9s' }).click();

  await trouble('/integrations/google/gmail/messages/*/attachments/*', { status: 500, detail: 'Out of order.' });
  await dialog.getByRole('button', { name: /^Import/ }).click();
  await expect(dialog.getByRole('alert')).toHaveText('Out of order.');
  await dialog.getByRole('button', { name: /^Import/ }).click();
  await dialog.getByRole('button', { name: 'Continue' }).click();
  await dialog.getByRole('button', { name: /^Other/ }).click();
  await dialog.getByRole('button', { name: 'Continue' }).click();
  await expect(dialog.getByText('This looks like a document with Moreau Photography')).toBeVisible();
  await dialog.getByRole('button', { name: 'Create document' }).click();
  await expect(page.getByRole('heading', { name: 'Moreau Photography W-9.pdf' })).toBeVisible();
});
