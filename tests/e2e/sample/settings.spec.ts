import { expectAccessible } from '../accessibility';
import { expect, test } from '../base';

test('set up the sample organization, invite a person and add an approver', async ({ page }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.goto('/app/settings');
  await press('Replay onboarding');
  await page.getByLabel('Company website').fill('www.north-shop.example');
  await press('Extract from website');
  await expect(page.getByText('Company North Shop Inc')).toBeVisible();
  await expectAccessible(page);
  await press('Save & continue');
  await expect(page.getByText('Organization ready')).toBeVisible();
  await expect(page.getByLabel('Industry')).toHaveValue('Retail');

  await press('Users');
  await press('Invite');
  await page.getByRole('dialog').getByLabel('Email').fill('ben@x.co');
  await press('Send invite');
  await expect(page.getByRole('listitem').filter({ hasText: 'ben@x.co' })).toContainText('Invited');

  await press('Approvals');
  await press('Edit chain');
  await press('Approver for step 2');
  await page.getByRole('option', { name: 'Nadia Verholt' }).click();
  await press('Save process');
  await press('← Back to approval rules');
  await expect(page.getByRole('row', { name: 'Invoice approval' })).toContainText('→ Nadia Verholt');
});
