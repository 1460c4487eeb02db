import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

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

test('an order is read by keyboard, and submitted once although a step fails and answers are lost', async ({
  page,
  email,
  trouble,
}) => {
  await page.goto('/app/money');
  await signIn(page, email);
  await page.getByRole('button', { name: 'New invoice' }).first().click();
  const editor = page.getByRole('dialog');
  await editor.getByRole('button', { name: 'Paste text' }).click();
  await editor.getByLabel(/^Paste an email/).fill('Order\nBill to: Osterby\n3 x Poster at $41');
  const extract = editor.getByRole('button', { name: 'Extract from paste' });
  let answer = () => {};
  const after = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await trouble('POST /invoices/extract', { after });
  await pressEnter(extract);
  await expect(editor.getByText('Reading document…')).toBeVisible();
  answer();
  await expect(editor.getByLabel('Description')).toHaveValue('Poster');
  await expect(extract).toBeFocused();

  const submit = editor.getByRole('button', { name: /^(Submit|Issue)/ });
  await trouble('POST /invoices', 'lost');
  await trouble('POST /invoices/*/submit', { status: 500 });
  await submit.click();
  await expect(editor.getByText('Changes save on this draft')).toBeVisible();
  await trouble('POST /invoices/*/submit', 'lost');
  await submit.dblclick();
  await expect(page.getByText('Invoice submitted')).toBeVisible();
  await page.goto('/app/money');
  await expect(page.getByRole('row').filter({ hasText: '$123' })).toHaveCount(1);
});
