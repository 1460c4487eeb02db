/*
 * Checks what people with different roles can do with projects, billing and clients, and what an
 * invoice shows while it loads. The role comes with the sign-in address, which gets a prefix such
 * as `finance+`. Where a test needs something its own user is not meant to do, a second page signs
 * in without the prefix and prepares it through the API.
 */
import type { Page } from '@playwright/test';
import { expect, signIn, test } from '../base';
import { enter } from '../two-windows';

/**
 * Several buttons can share a name, for example one on the page and one in a dialog opened over
 * it. The last in document order is taken.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();

test('finance shares a project and stops its billing, but confirms no plan', async ({ page, browser, email }) => {
  await page.goto('/app/work');
  await signIn(page, `finance+${email}`);
  await button(page, 'Wayfinding for three hotels').click();
  await button(page, 'Manage access').click();
  // Waiting starts before the click, as a quick answer could otherwise arrive unnoticed.
  const shared = page.waitForResponse('**/access');
  await button(page, 'Save').click();
  expect((await shared).status()).toBe(200);
  await button(page, 'Stop billing').click();
  await page.getByRole('group', { name: 'Stop billing' }).getByRole('button', { name: 'Stop billing' }).click();
  await expect(page.getByText('Stopped', { exact: true })).toBeVisible();

  // A page made from the browser gets its own context, so this second sign-in leaves the finance
  // session alone.
  const administrator = await browser.newPage();
  const api = await enter(administrator, email);
  const works: { id: number; name: string }[] = await api('GET', '/works');
  const id = works.find(({ name }) => name === 'Shop sign and bags')?.id;
  const milestones = [{ label: 'Sign', percent: 100, forecastDate: '2040-01-02' }];
  await api('PATCH', `/works/${id}`, { payment: { kind: 'milestone', milestones } });
  await administrator.close();
  await page.goto(`/app/work?work=live-${id}`);
  await expect(page.getByRole('region', { name: 'Payment schedule' })).toContainText('can confirm this plan');
  // A button that has not been drawn yet counts as hidden as well, so the text above is awaited
  // first.
  await expect(button(page, 'Confirm billing plan')).toBeHidden();
});

test('a member sets the monthly bill of a client that is also a vendor', async ({ page, email }) => {
  await page.goto('/app/companies');
  await signIn(page, `business+${email}`);
  await button(page, 'Fernhollow Studio').click();
  await page.getByRole('tab', { name: /^Money/ }).click();
  await page.getByLabel('Ask every month').click();
  await button(page, 'Save').click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await expect(page.getByText('Your role does not allow')).toBeHidden();
});

test('an invoice has a main heading while it loads', async ({ page, email }) => {
  // The handler neither answers nor passes the request on, which keeps the invoice loading. The
  // pattern needs a number at the end, so the list still loads.
  await page.route(/\/api\/invoices\/\d+$/, () => {});
  await page.goto('/app/money');
  await signIn(page, `finance+${email}`);
  await page.getByRole('cell', { name: '$2,200.00' }).click();
  await expect(page.getByRole('heading', { level: 1, name: 'Invoice', exact: true })).toBeAttached();
});
