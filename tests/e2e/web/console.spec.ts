import { preview } from '../../../tools/preview.ts';
import { expectAccessible } from '../accessibility';
import { expect, greeting, signIn, test } from '../base';

// A released campaign is the newest update for every visitor, so these tests have a stand-in of their own.
// biome-ignore lint/correctness/noEmptyPattern: Playwright reads from the pattern what a fixture needs
test.use({ baseURL: async ({}, use) => use(await preview('build/test/web')) });

const WHOLE_EMAIL = '<!DOCTYPE html>\n<table role="presentation"><tr><td style="color:red">Hi</td></tr></table>';

test('a visitor subscribes, gets a campaign and finds it among the product updates', async ({
  page,
  email,
  lastMessage,
}) => {
  const press = (name: string, role: 'button' | 'tab' | 'link' | 'menuitem' = 'button') =>
    page.getByRole(role, { name, exact: true }).click();
  const reader = `reader.${email}`;
  const subject = `News for ${email}`;
  await page.goto('/newsletter/');
  await page.getByLabel('Name').fill('Kim');
  await page.getByLabel('Company').fill('Oak');
  await page.getByLabel('Email').fill(reader);
  await press('Subscribe');
  await expect(page.getByText('Check your email')).toBeVisible();
  await page.goto(await lastMessage(reader));
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('You are subscribed');

  await page.goto('/login/');
  await signIn(page, `operator+${email}`);
  await expect(greeting(page)).toBeVisible();
  await page.getByRole('complementary').getByRole('button', { expanded: false }).last().click();
  await press('Platform admin', 'menuitem');
  await page.getByRole('link', { name: /^Campaigns/ }).click();
  await press('New campaign');
  await expect(page.getByRole('heading', { name: 'Untitled newsletter' })).toBeVisible();
  await page.getByLabel('Subject').fill(subject);

  // Looking at a body in the editor changes nothing, be it a whole e-mail or a fragment that the editor would tidy.
  const html = page.getByRole('textbox', { name: 'HTML' });
  const body = page.getByRole('textbox', { name: 'Body' });
  await press('HTML', 'tab');
  for (const [text, inEditor] of [
    [WHOLE_EMAIL, page.getByText('Email HTML campaign')],
    ['<div>Lists are <b>faster</b></div>', body],
  ] as const) {
    await html.fill(text);
    await press('Editor', 'tab');
    await expect(inEditor).toBeVisible();
    await press('HTML', 'tab');
    await expect(html).toHaveValue(text);
  }
  await press('Editor', 'tab');
  await body.press('ControlOrMeta+a');
  for (const [address, links] of [
    ['javascript:alert(1)', 0],
    ['/blog', 2],
  ] as const) {
    await press('Link');
    await page.getByRole('textbox', { name: 'URL' }).fill(address);
    await press('Apply');
    await expect(page.getByRole('alert')).toHaveCount(links ? 0 : 1);
    await expect(body.getByRole('link').first()).toBeVisible({ visible: links > 0 });
  }
  await press('Preview', 'tab');
  await expect(page.frameLocator('iframe[title="Newsletter preview"]').getByText('Unsubscribe')).toBeVisible();
  await press('Editor', 'tab');

  await press('Release');
  await expect(page.getByRole('checkbox', { name: reader })).toBeChecked();
  await press('Clear shown');
  await page.getByRole('checkbox', { name: reader }).check();
  await expectAccessible(page);
  await press('Release to 1');
  await expect(page.getByText('Released to 1 subscriber. Sending in the background.')).toBeVisible();
  await expect(page.getByText('sent · 1/1 sent')).toBeVisible({ timeout: 15_000 });
  await expect(page.getByRole('row', { name: reader })).toContainText('sent');
  await expectAccessible(page);
  const editor = page.url();

  await page.goto(await lastMessage(reader));
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(subject);
  await page.goto('/blog/');
  await expect(page.getByRole('link', { name: subject }).first()).toBeVisible();

  await page.goto(editor.replace('/admin', ''));
  await press('Delete');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('heading', { name: 'Campaigns' })).toBeVisible();
});

test('on a phone, an operator opens the photo of a signup and exports the audience', async ({
  page,
  context,
  email,
}) => {
  const photo = { name: 'card.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await page.request.post('/api/early-access', {
    multipart: { email, name: 'W'.repeat(300), photo, recaptcha_token: 'human:early_access' },
  });
  await page.setViewportSize({ width: 390, height: 844 });
  await page.goto('/login/');
  await signIn(page, `operator+${email}`);
  await page.getByRole('button', { name: 'Account' }).click();
  await page.getByRole('menuitem', { name: 'Platform admin' }).click();
  expect((await page.getByRole('cell', { name: 'WWW' }).boundingBox())?.width).toBeLessThan(390);
  await expectAccessible(page);

  const opened = context.waitForEvent('page');
  await page.getByRole('button', { name: 'View photo' }).click();
  const tab = await opened;
  await expect(tab.getByRole('img')).toBeVisible();
  expect(await tab.evaluate(() => [window.opener, document.referrer])).toEqual([null, '']);

  await page.getByRole('link', { name: 'Audience' }).click();
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Export CSV' }).click();
  expect((await download).suggestedFilename()).toBe('newsletter-subscribers.csv');
  await expectAccessible(page);

  await page.goto('/admin/app-versions/');
  await expect(page.getByRole('link', { name: 'App versions' })).toBeInViewport({ ratio: 1 });
});

test('a visitor and a member are turned away, and nothing of the console is asked for', async ({ page, email }) => {
  const asked: string[] = [];
  page.on('request', (request) => {
    if (/\/api\/(admin|newsletter|early-access)|assets\/(Admin|Newsletter|EarlyAccess)\w+Page/.test(request.url()))
      asked.push(request.url());
  });
  await page.goto('/admin');
  await expect(page.getByText('Sign in with a platform admin account to view this list.')).toBeVisible();
  await page.getByRole('link', { name: 'Sign in' }).click();
  await signIn(page, email);
  await expect(greeting(page)).toBeVisible();
  await page.getByRole('complementary').getByRole('button', { expanded: false }).last().click();
  await expect(page.getByRole('menuitem')).toHaveText(['Dark Mode', 'Sign out']);
  for (const path of ['/admin/push', '/admin/newsletter/issues/1', '/newsletter/subscribers']) {
    await page.goto(path);
    await expect(page.getByText('This page is only available to Plovrin platform administrators.')).toBeVisible();
  }
  expect(asked).toEqual([]);
});

test('the second step stands in front of the console', async ({ page, email, lastMessage }) => {
  const operator = `two-step+operator+${email}`;
  await page.goto('/login/');
  await signIn(page, operator);
  const challenge = page.getByRole('heading', { name: 'Two-step verification' });
  await expect(challenge).toBeVisible();
  await page.goto('/admin/app-versions/');
  await expect(challenge).toBeVisible();
  await page
    .getByRole('textbox')
    .first()
    .fill(await lastMessage(operator));
  await page.keyboard.press('Enter');
  await expect(page.getByRole('table', { name: 'iOS versions' })).toBeVisible();
});
