import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

test('a loose document is linked to a client, found in its folder by keyboard, and deleted', async ({
  page,
  email,
}) => {
  await page.goto('/app/documents');
  await signIn(page, email);
  await page.getByRole('button', { name: 'Needs signature' }).click();
  await expect(page).toHaveURL(/sign=pending/);
  await page.getByRole('button', { name: 'Not linked' }).click();
  const row = page.getByRole('row', { name: /Mutual NDA/ });
  await row.getByRole('button', { name: '+ Link to contact' }).click();
  const dialog = page.getByRole('dialog', { name: 'Connect documents' });
  await dialog.getByText('Choose…').click();
  await page.getByRole('option', { name: 'Marrowick Hotels' }).click();
  await expectAccessible(page);
  await dialog.getByRole('button', { name: 'Connect', exact: true }).click();
  await expect(row).toBeHidden();

  // The chip changed both filters, and one step back undoes both.
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Needs signature' })).toHaveAttribute('aria-pressed', 'true');
  await page.getByRole('button', { name: 'Clear' }).click();

  await pressEnter(page.getByRole('button', { name: 'Marrowick Hotels', exact: true }));
  await expect(page.getByRole('button', { name: 'Design care, monthly' })).toBeFocused();
  await expectAccessible(page);
  const name = row.getByRole('button', { name: 'Mutual NDA.docx', exact: true });
  await pressEnter(name);
  await expect(page.getByRole('heading', { name: 'Mutual NDA.docx', level: 1 })).toBeVisible();
  await page.goBack();
  await expect(name).toBeFocused();

  await row.getByRole('button', { name: /^More actions/ }).click();
  // Safari takes the line above "Delete" for too wide, and would draw a scroll bar over the item.
  await expect(page.getByRole('menu')).toHaveCSS('overflow-x', 'hidden');
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  await expect(row).toBeHidden();
  await page.goForward();
  await expect(page.getByText("That document isn't available")).toBeVisible();
});
