import { expectAccessible } from '../accessibility';
import { expect, test } from '../base';

test('without a server the last invoice is repeated and submitted to the simulated ledger', async ({ page }) => {
  await page.goto('/app/money');
  await page.getByRole('button', { name: 'New invoice' }).click();
  const editor = page.getByRole('dialog');
  await editor.getByRole('button', { name: 'Customer *' }).click();
  await page.getByRole('option', { name: /Acme/ }).click();
  await editor.getByRole('button', { name: 'Repeat last' }).click();
  await expect(editor.getByRole('region', { name: 'Totals' })).toContainText('Amount due $24,000.00 USD');
  await expectAccessible(page);

  await editor.getByRole('button', { name: 'Submit for approval' }).dblclick();
  await expect(page.getByText('Submitted. Approval is tied to this version.')).toBeVisible();
  await expect(page.getByRole('region', { name: 'Invoice totals' })).toContainText('$24,000');
  await page.getByRole('link', { name: 'Today' }).click();
  await expect(page.getByRole('button', { name: /^Review DRAFT-/ })).toHaveCount(1);
});

test('an item ID takes letters in its middle, and words that a phone composes', async ({ page, context }) => {
  await page.goto('/app/money');
  await page.getByRole('button', { name: 'New invoice' }).click();
  const itemId = page.getByRole('textbox', { name: 'Item ID' });
  await itemId.fill('PRINT-12');
  for (const _ of '-12') await page.keyboard.press('ArrowLeft');
  await page.keyboard.type('ed');
  await page.keyboard.press('Tab');
  await expect(itemId).toHaveValue('PRINTED-12');

  await itemId.fill('');
  const devTools = await context.newCDPSession(page);
  for (const text of ['m', 'ma', 'map']) {
    await devTools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  }
  await devTools.send('Input.insertText', { text: 'map' });
  await page.keyboard.press('Tab');
  await expect(itemId).toHaveValue('MAP');
});
