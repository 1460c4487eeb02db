import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('an invoice is typed and pasted, saved, and opened again with the same figures', async ({ page, email }) => {
  await page.goto('/app/money');
  await signIn(page, email);
  await page.getByRole('button', { name: 'New invoice' }).first().click();
  const editor = page.getByRole('dialog');
  const press = (name: string) => editor.getByRole('button', { name, exact: true }).click();
  const totals = editor.getByRole('region', { name: 'Totals' });

  await press('Customer *');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('listbox')).toBeHidden();
  await page.keyboard.press('Enter');
  await page.getByLabel('Search customers').fill('oster');
  await page.keyboard.press('Enter');
  await expect(editor.getByRole('button', { name: 'Customer *' })).toHaveText('Osterby Books');

  await editor.getByLabel('Description').focus();
  for (const cell of ['Logo design', '2']) {
    await page.keyboard.type(cell);
    await page.keyboard.press('Tab');
  }
  await page.keyboard.type('450.50\nprint');
  await page.keyboard.press('ArrowUp');
  await expect(editor.getByLabel('Description').first()).toBeFocused();
  await editor.getByRole('button', { name: 'Remove line' }).last().click();

  await press('Paste / import');
  await editor.getByLabel('Rows to import').fill('Item ID\tDescription\tQty\tPrice\nCARD\tCards\t3\t$33');
  await press('Import rows');
  await editor.getByLabel('Show discount').check();
  await editor.getByLabel('Tax exempt').uncheck();
  await editor.getByLabel('Tax rate').fill('10');
  await expect(totals).toContainText('Amount due $1,045.00 USD');
  await editor
    .getByLabel('Upload files')
    .setInputFiles({ name: 'slip.txt', mimeType: 'text/plain', buffer: Buffer.from('x') });
  await expect(editor.getByLabel('Stripe')).toBeChecked();
  await expectAccessible(page);

  await page.setViewportSize({ width: 390, height: 780 });
  await expect(editor.getByText('Amount due').last()).toBeInViewport();
  await expect(editor.getByRole('button', { name: 'Save draft' })).toBeInViewport();
  await press('Save draft');
  await expect(page.getByText('Draft saved')).toBeVisible();
  await page.setViewportSize({ width: 1440, height: 900 });

  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await expect(totals).toContainText('Amount due $1,045.00 USD');
  await expect(editor.getByLabel('Description').first()).toHaveValue('Logo design');
  await expect(editor.getByLabel('Tax rate')).toHaveValue('10');
  await press('Remove slip.txt');
  await press('Save draft');
  await expect(page.getByText('Draft updated')).toBeVisible();
});
