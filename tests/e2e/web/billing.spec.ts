import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

test('a milestone is split, the plan confirmed, and its recurring fee turned off and on', async ({
  page,
  email,
  trouble,
}) => {
  await page.goto('/app/');
  await signIn(page, email);
  await page
    .getByRole('button', { name: /^Search/ })
    .first()
    .click();
  await page.getByRole('combobox', { name: 'Search' }).fill('Shop sign and bags');
  await page.getByRole('dialog').getByText('Shop sign and bags').first().click();
  await page.getByRole('button', { name: 'Edit', exact: true }).click();

  const dialog = page.getByRole('dialog', { name: 'Edit work' });
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
  await press('Fees');
  await press('Add milestone');
  await dialog.getByLabel('Payment 1 name').fill('Sign');
  await dialog.getByLabel('Payment 1 amount').pressSequentially('1,000.01');
  await press('Split this milestone');
  for (const label of ['Slice 1 percent', 'Slice 2 percent']) {
    await dialog.getByLabel(label).clear();
    await dialog.getByLabel(label).pressSequentially('33.33');
  }
  await press('Save');
  await expect(dialog.getByRole('alert')).toHaveText('Sign splits add up to 66.66. They need to add up to 100.');
  await press('Add a part');
  await expect(dialog.getByLabel('Slice 3 percent')).toHaveValue('33.34');
  await press('Add retainer');
  await dialog.getByLabel('Payment 2 amount').fill('250.5');
  await expectAccessible(page);
  await press('Save');
  await expect(dialog).toBeHidden();

  const schedule = page.getByRole('region', { name: 'Payment schedule' });
  await trouble('POST /works/*/billing-schedule/activate', 'lost');
  await schedule.getByRole('button', { name: 'Confirm billing plan' }).click();
  await expect(page.getByText('Billing plan confirmed — 3 drafts. Retainer bills on day 1')).toBeVisible();
  await expect(schedule.getByRole('listitem')).toHaveText([
    /Sign: Start.*\$333\.30Draft33\.33%/,
    /Sign: End.*\$333\.30Draft33\.33%/,
    /Sign: Part.*\$333\.41Draft33\.34%/,
    /Retainer.*\$250\.50Scheduled/,
  ]);
  await expect(page.getByRole('tab', { name: 'Money 3' })).toBeVisible();
  await expectAccessible(page);

  const fee = schedule.getByRole('listitem').last();
  for (const [action, outcome] of [
    ['Turn off', 'Turned off. No further invoices will be created.'],
    ['Turn on', 'Bills on day 1, with no end date.'],
  ] as const) {
    await pressEnter(fee.getByRole('button', { name: action }));
    await expect(fee.getByRole('button', { name: 'Cancel' })).toBeVisible();
    await page.keyboard.press('Enter');
    await expect(fee).toContainText(outcome);
  }

  await schedule.getByRole('button', { name: 'Stop billing' }).click();
  await schedule.getByRole('group').getByRole('button', { name: 'Stop billing' }).click();
  await expect(schedule.getByText('Stopped', { exact: true })).toBeVisible();
  await page.reload();
  await expect(schedule).toContainText('This plan is stopped.');
});
