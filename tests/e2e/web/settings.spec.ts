/*
 * Changes settings of the organization and of the user's own account, and checks that the page
 * tells the result. The logo test loses the answer to an upload and compares the page before and
 * after a reload. The two-step test sets verification up first, because the secret it gets back is
 * needed for every later code.
 */
import { appCode } from '../../../stand-in/sign-in/totp.ts';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';
import { setUpTwoStep } from '../two-step';

test('give the organization a logo, although its answer is lost', async ({ page, email, trouble }) => {
  await page.goto('/app/settings');
  await signIn(page, email);
  await page.getByLabel('Industry').fill('Bookbinding');
  // The fault must be in place before the file is chosen, since the page is then expected to show
  // the logo without a further press.
  await trouble('POST /organization/logo', 'lost');
  await page.getByLabel('Upload').setInputFiles('public/app-icon-192.png');
  await expect(page.getByRole('img', { name: 'Organization logo' })).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Save organization' }).click();
  await expect(page.getByText('Organization saved')).toBeVisible();
  await page.reload();
  await expect(page.getByLabel('Industry')).toHaveValue('Bookbinding');
  await expect(page.getByRole('img', { name: 'Organization logo' })).toBeVisible();
});

test('get new recovery codes, then turn two-step verification off', async ({ page, email }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.goto('/app/settings/my-account');
  await signIn(page, email);
  const { secret } = await setUpTwoStep(page);
  await expect(page.getByText('10 recovery codes left.')).toBeVisible();
  await press('New recovery codes');
  // The code is worked out at the moment it is typed. Such codes hold for a short time only, so
  // one kept from earlier could be refused.
  await page.getByLabel('6-digit code').fill(appCode(secret));
  await press('Get new codes');
  await page.getByLabel("I've saved my recovery codes").check();
  await press('Done');
  await press('Change authenticator app');
  await expect(page.getByRole('form', { name: 'Set up two-step verification' })).toBeVisible();
  await press('Cancel');
  await press('Forget trusted devices');
  await expect(page.getByText('Other devices will be asked for a code')).toBeVisible();
  await press('Turn off');
  await page.getByLabel('6-digit code').fill(appCode(secret));
  // The same name is pressed twice: the first press asks for a code, this one sends it.
  await press('Turn off');
  await expect(page.getByText(/^Off\. Turn it on/)).toBeVisible();
  // The earlier notice about other devices must not linger once verification is off.
  await expect(page.getByText('Other devices will be asked for a code')).toBeHidden();
});
