/*
 * The tests set up bank and card accounts in the payment settings, which means leaving for
 * Stripe's pages and coming back. Each starts signed in on the settings page, and the small
 * helpers press buttons, switch between the goals and read the open tab panel. Much of the
 * checking is about the way back: an expired link, the browser's back button, a reload, and a
 * confirmation made in another tab.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const shows = (page: Page, text: string) => expect(page.getByRole('tabpanel').getByText(text).first()).toBeVisible();
const openGoal = (page: Page, name: string) => page.getByRole('tab', { name }).click();

async function expireLinkAndChoose(page: Page, choice: string) {
  await page.waitForURL(/visit/);
  // The old address is remembered because the new link leads to a page of the same kind. Waiting
  // for "visit" alone would succeed at once on the expired page.
  const expired = page.url();
  await press(page, 'Let the link expire');
  await page.waitForURL(({ href }) => href.includes('visit') && href !== expired);
  await press(page, choice);
}

test.beforeEach(async ({ page, email }) => {
  // This triples the time limit, as each test goes through several full page loads.
  test.slow();
  await page.goto('/app/settings/payments');
  await signIn(page, email);
});

test('replace the own bank account by way of an expired link', async ({ page, email, lastMessage }) => {
  await press(page, 'More actions for the bank account');
  await page.getByRole('menuitem', { name: 'Remove' }).click();
  await press(page, 'Remove account');
  await page.getByLabel('Account name').fill('Savings');
  await press(page, 'Email me a code');
  await expect(page.getByLabel('Code')).toBeFocused();
  // The blanks around the code imitate a careless paste from an email and must not make it
  // invalid.
  await page.getByLabel('Code').fill(` ${await lastMessage(email)} `);
  await press(page, 'Open Stripe');
  await expireLinkAndChoose(page, 'Finish without a bank');
  await shows(page, 'Finish in Stripe and add a bank account.');

  await press(page, 'Continue in Stripe');
  await page.waitForURL(/visit/);
  // Going back leaves the setup unfinished, so the settings must still offer to continue it.
  await page.goBack();
  await press(page, 'Continue in Stripe');
  await press(page, 'Finish the setup');
  await expect(page.getByRole('row', { name: 'Savings Ready' })).toBeVisible();
  // The pattern is anchored at the end, so the address may carry no leftover parameters from the
  // return.
  await expect(page).toHaveURL(/payment-methods$/);
});

test('add an account for invoice payments; a reload posts nothing again', async ({
  page,
  email,
  lastMessage,
  trouble,
}) => {
  await openGoal(page, 'Receive invoice payments');
  await press(page, 'Add account');
  await page.getByLabel('Account name').fill('US entity');
  await press(page, 'Email code & continue');
  const code = page.getByRole('dialog').getByLabel('Code', { exact: true });
  await expect(code).toBeFocused();
  // A wrong code comes first: the dialog must stay open with the reason and then take the right
  // code in the same field.
  await code.fill('000000');
  await pressEnter(code);
  await expect(page.getByRole('dialog')).toContainText('That code is not right.');
  await code.fill(await lastMessage(email));
  await pressEnter(code);
  await expireLinkAndChoose(page, 'Finish the setup');
  await expect(page.getByText('Stripe can charge cards and pay out to this company.')).toBeVisible();
  await expectAccessible(page);

  const posts: string[] = [];
  // Listening starts after the real return from Stripe, so whatever is collected comes from the
  // reload or later.
  page.on('request', (request) => request.url().endsWith('/return') && posts.push(request.url()));
  await page.reload();
  await openGoal(page, 'Receive invoice payments');
  await press(page, 'More actions for US entity');
  await page.getByRole('menuitem', { name: 'Set as primary' }).click();
  await expect(page.getByRole('row', { name: 'US entity Primary Ready' })).toBeVisible();
  // The check comes after a further change has been made and shown, which gives a repeated post
  // time to turn up.
  expect(posts).toEqual([]);

  await trouble('/integrations/stripe/payment-methods', { status: 409, detail: 'Not now.' });
  await page.getByRole('switch', { name: /^Card/ }).click();
  await shows(page, 'Not now.');
  // The switch was on, the change is refused, and so it must stand at on again rather than show a
  // state that was not saved.
  await expect(page.getByRole('switch', { name: /^Card/ })).toBeChecked();
});

test("authorize the company's bank by small deposits", async ({ page, context }) => {
  await openGoal(page, 'Pay reimbursed expenses');
  await press(page, 'Remove');
  await press(page, 'Remove bank');
  await press(page, 'Authorize bank');
  await press(page, 'Verify by small deposits');
  // The wait for the new tab and the press that opens it run together, since waiting afterwards
  // could miss the tab.
  const [tab] = await Promise.all([context.waitForEvent('page'), press(page, 'Verify with Stripe')]);
  await press(tab, 'Confirm the deposits');
  await expect(tab.getByText('You can close this tab.')).toBeVisible();
  await tab.close();
  // The deposits were confirmed in the other tab, so the settings page has to ask again before it
  // shows the bank.
  await press(page, 'I’ve verified — check again');
  await shows(page, 'Stand-in Bank ···· 4410');
});
