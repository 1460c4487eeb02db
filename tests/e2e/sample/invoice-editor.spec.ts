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
