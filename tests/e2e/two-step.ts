import type { Page } from '@playwright/test';
import { appCode } from '../../stand-in/sign-in/totp.ts';
import { expectAccessible } from './accessibility';
import { expect } from './base';

/** Completes the two-step set-up screen. The device is not trusted, so the next sign-in asks for a code. */
export async function setUpTwoStep(page: Page) {
  const form = page.getByRole('form', { name: 'Set up two-step verification' });
  const turnOn = page.getByRole('button', { name: 'Turn on two-step verification' });
  // The gate shows the form at once, and My Account after a press.
  await expect(turnOn).toBeVisible();
  if (!(await form.isVisible())) await turnOn.click();
  await page.getByRole('button', { name: "Can't scan? Enter the key by hand" }).click();
  const key = await page.getByText(/^([A-Z2-7]{4} ?){8}$/).innerText();
  const secret = key.replaceAll(' ', '');
  await expectAccessible(page);
  await page.getByLabel('6-digit code').fill(appCode(secret));
  await page.getByLabel('Trust this device').uncheck();
  await turnOn.click();
  await expect(page.getByRole('heading', { name: 'Recovery codes' })).toBeVisible();
  await expectAccessible(page);
  const codes = page.getByRole('region', { name: 'Recovery codes' }).getByRole('listitem');
  const recoveryCode = await codes.first().innerText();
  await page.getByLabel("I've saved my recovery codes").check();
  await page.getByRole('button', { name: 'Continue' }).click();
  return { secret, recoveryCode };
}
