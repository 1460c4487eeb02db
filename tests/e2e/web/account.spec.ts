import { devices, type Page } from '@playwright/test';
import { wait } from '../../../src/lib/wait.ts';
import { appCode } from '../../../stand-in/sign-in/totp.ts';
import { deferred } from '../../deferred';
import { expectAccessible } from '../accessibility';
import { expect, greeting, signIn, signOut, test } from '../base';
import { setUpTwoStep } from '../two-step';

test('sign up, protect the account, come back with a code and open a second organization', async ({
  page,
  email,
  lastMessage,
}) => {
  const password = 'correct horse';
  const heading = (name: string) => expect(page.getByRole('heading', { name, level: 1 })).toBeVisible();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();

  await page.goto('/app/');
  await heading('Sign in');
  await expectAccessible(page);
  await press('Create an account');
  await page.getByLabel('Your name').fill('Kim');
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByLabel('Confirm password').fill(password);
  await expectAccessible(page);
  await press('Create account');
  await heading('Check your email');
  await expectAccessible(page);

  await page.goto(await lastMessage(email));
  await expect(page.getByText('Your email is confirmed.')).toBeVisible();
  await signIn(page, email, password);
  await page.getByLabel('Company website').fill('kim.example');
  await expectAccessible(page);
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('Email')).toHaveValue('hello@kim.example');
  await expectAccessible(page);
  await press('Save & continue');
  await expect(page.getByRole('dialog', { name: 'Set up your organization' })).toBeHidden();
  await expect(greeting(page, 'Kim')).toBeVisible();
  const organization = page.getByRole('complementary').getByTitle(/· Administrator$/);
  await expect(organization).toContainText("Kim's organization");
  await expectAccessible(page);

  await press('Set it up');
  const { secret, recoveryCode } = await setUpTwoStep(page);

  await signOut(page);
  await signIn(page, email, password);
  await heading('Two-step verification');
  await expectAccessible(page);
  await page.getByLabel('6-digit code').fill('000 000');
  await press('Continue');
  await expect(page.getByRole('alert')).toContainText("That code isn't right.");
  await page.getByLabel('6-digit code').fill(appCode(secret));
  await page.getByLabel('Trust this device').uncheck();
  await press('Continue');
  await expect(organization).toContainText("Kim's organization");

  await organization.click();
  await press('New organization');
  await page.getByLabel('Organization name').fill('Second Studio');
  await press('Create');
  await press('Skip for now');
  await expect(organization).toContainText('Second Studio');
  await organization.click();
  await page.getByRole('button', { name: "Kim's organization" }).click();
  await expect(organization).toContainText("Kim's organization");

  await signOut(page);
  await signIn(page, email, password);
  await press('Lost your phone? Use a recovery code');
  await page.getByLabel('Recovery code').fill(recoveryCode);
  await press('Continue');
  await expect(greeting(page, 'Kim')).toBeVisible();
});

test('a sign-up that was confirmed on another device is completed where it began', async ({
  page,
  browser,
  baseURL,
  email,
  lastMessage,
}) => {
  const password = 'correct horse';
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.goto('/login/?mode=signup');
  await page.getByLabel('Your name').fill('Kim');
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByLabel('Confirm password').fill(password);
  await press('Create account');
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible();

  const phone = await browser.newPage({ baseURL });
  await phone.goto(await lastMessage(email));
  await expect(phone.getByText('Your email is confirmed.')).toBeVisible();

  await press('← Back to sign in');
  await signIn(page, email, password);
  await expect(page.getByRole('heading', { name: 'You have no access yet' })).toBeVisible();
  await press('Create your own organization');
  await press('Skip for now');
  await expect(page.getByRole('complementary').getByTitle("Kim's organization · Administrator")).toBeVisible();
});

test('a check that comes while somebody is typing costs them nothing', async ({ page, browser, baseURL, email }) => {
  await page.goto('/app/');
  await signIn(page, email);
  await page
    .getByRole('complementary')
    .getByTitle(/· Administrator$/)
    .click();
  await page.getByRole('button', { name: 'New organization' }).click();
  const field = page.getByLabel('Organization name');
  await field.fill('Second Studio');

  // Meanwhile the same person turns on two-step verification on another device.
  const other = await browser.newPage({ baseURL });
  await other.goto('/app/settings/my-account');
  await signIn(other, email);
  const { secret } = await setUpTwoStep(other);
  await other.close();

  await page.getByRole('button', { name: 'Create', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Two-step verification' })).toBeVisible();
  await expect(field).toBeHidden();
  await page.getByLabel('6-digit code').fill(appCode(secret));
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(field).toHaveValue('Second Studio');
  await page.getByRole('button', { name: 'Create', exact: true }).click();
  await page.getByRole('button', { name: 'Skip for now' }).click();
  await expect(page.getByRole('complementary').getByTitle('Second Studio · Administrator')).toBeVisible();
});

test('who can no longer wait sets up two-step verification first', async ({ page, email }) => {
  await page.goto('/app/');
  await signIn(page, `overdue+${email}`);
  await setUpTwoStep(page);
  await expect(greeting(page)).toBeVisible();
});

test('choose a new password by e-mail', async ({ page, email, lastMessage }) => {
  await page.goto('/login/');
  await page.getByLabel('Email').fill(email);
  await page.getByRole('button', { name: 'Forgot password?' }).click();
  await page.getByRole('button', { name: 'Email me a reset link' }).click();
  await expect(page.getByRole('alert')).toContainText(email);

  await page.goto(await lastMessage(email));
  await page.getByLabel('New password').fill('another one');
  await page.getByRole('button', { name: 'Save' }).click();
  await signIn(page, email);
  await expect(page.getByRole('alert')).toHaveText('The email or password is incorrect.');
  await page.getByRole('button', { name: 'Create an account' }).click();
  await expect(page.getByLabel('Your name')).toBeFocused();
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  await signIn(page, email, 'another one');
  await expect(greeting(page)).toBeVisible();
});

test('a browser whose database hangs keeps nobody out, and a page that Back brings back follows a sign-out', async ({
  page,
  context,
  email,
}) => {
  await context.addInitScript(() => {
    IDBFactory.prototype.open = () => new EventTarget() as IDBOpenDBRequest;
  });
  await page.goto('/app/');
  await signIn(page, email);
  await expect(greeting(page)).toBeVisible();

  const left = await context.newPage();
  await left.goto('/app/');
  await expect(greeting(left)).toBeVisible();
  // While the browser keeps a page for Back, it hears nothing of other tabs.
  await left.evaluate(() => {
    window.addEventListener('storage', (event) => event.isTrusted && event.stopImmediatePropagation(), true);
  });
  await signOut(page);
  await left.evaluate(() => window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
  await expect(left.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});

test('sign in with Google, even if its button is pressed before its script has come', async ({ page, email }) => {
  const pressed = deferred();
  await page.route('**/emulator/auth/pop-up.js', (route) => pressed.promise.then(() => route.continue()));
  await page.goto('/login/?mode=signup');
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Continue with Google' }).click();
  pressed.resolve();
  const chooser = await opened;
  await chooser.getByLabel('Other address').fill(email);
  await chooser.getByRole('button', { name: 'Continue' }).click();
  await expect(greeting(page)).toBeVisible();
});

test.describe('on an iPhone, which opens a window only right after a press,', () => {
  test.use({ userAgent: devices['iPhone 15'].userAgent });
  const PRESS_MS = 1000;

  test.beforeEach(({ page }) =>
    page.addInitScript((limit) => {
      const { open } = window;
      let pressedAt = 0;
      const notePress = () => {
        pressedAt = Date.now();
      };
      window.addEventListener('click', notePress, true);
      window.open = (...how) => (Date.now() - pressedAt < limit ? open(...how) : null);
    }, PRESS_MS),
  );
  const press = (page: Page) => page.getByRole('button', { name: 'Continue with Google' }).click();

  test('Google is there at the first press', async ({ page, email }) => {
    const frame = page.waitForResponse('**/emulator/auth/iframe?*');
    await page.goto('/login/?mode=signup');
    await (await frame).finished();
    const opened = page.waitForEvent('popup');
    await press(page);
    const chooser = await opened;
    await chooser.getByLabel('Other address').fill(email);
    await chooser.getByRole('button', { name: 'Continue' }).click();
    await expect(greeting(page)).toBeVisible();
    await page.reload();
    await expect(greeting(page)).toBeVisible();
  });

  test('a press before that is explained, and the next one opens the window', async ({ page }) => {
    const pressed = deferred();
    await page.route('**/emulator/auth/iframe?*', (route) => pressed.promise.then(() => route.continue()));
    await page.goto('/login/?mode=signup');
    await press(page);
    await wait(PRESS_MS);
    pressed.resolve();
    await expect(page.getByRole('alert')).toHaveText(/^Your browser has blocked Google's window\./);
    const opened = page.waitForEvent('popup');
    await press(page);
    await opened;
  });
});

test('an account that can not be loaded is asked for again, in the place where the person was', async ({
  page,
  email,
  trouble,
}) => {
  await trouble('/me', { status: 500, detail: 'Out of order.' });
  await page.goto('/app/work?work=live-1');
  await signIn(page, email);
  await expect(page.getByText('Out of order.')).toBeVisible();
  await trouble('/me', 'lost');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText("Plovrin can't be reached.")).toBeVisible();
  await trouble('/me', { status: 401 });
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText("That project isn't available in this organization")).toBeVisible();
  expect(page.url()).toContain('/app/work?work=live-1');
});
