import type { Page } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

const inboxOf = (page: Page) => page.getByRole('region', { name: 'Inbox suggestions' });
const reviewOf = (page: Page) => page.getByRole('dialog', { name: 'Review suggestion' });

test.use({ viewport: { width: 1440, height: 900 } });
test.beforeEach(async ({ page, email }) => {
  await page.goto('/app/');
  await signIn(page, email);
});

test('turn reading on, check a bill against its hostile mail, and add it', async ({ page, context, trouble }) => {
  const inbox = inboxOf(page);
  const review = reviewOf(page);
  const sprung: string[] = [];
  await context.route('**/mail-trap/*', (route) => {
    sprung.push(route.request().url());
    return route.abort();
  });
  const tasks = page.getByRole('region', { name: 'Priority tasks' });
  await expect(tasks.getByRole('table')).toBeVisible();
  const { x, y, width } = (await tasks.boundingBox()) ?? {};
  await inbox.getByRole('button', { name: 'Turn on' }).click();
  await expect(inbox.getByRole('progressbar', { name: 'Checking your inbox' })).toBeVisible();
  await expect(inbox.getByRole('listitem')).toHaveCount(5);
  expect(await tasks.boundingBox()).toMatchObject({ x, y, width });
  await expectAccessible(page);

  await inbox.getByRole('button', { name: /^Review Bill from Sorrelby/ }).click();
  const mail = review.frameLocator('iframe[title="Email"]');
  await mail.getByText('Thank you for your order.').click();
  // A frame connects to its sender even where the mail's policy keeps it empty, which no test can route.
  await expect(mail.locator('iframe')).toHaveCount(0);
  await mail.getByRole('button', { name: 'Confirm receipt' }).click();
  await mail.getByRole('link', { name: 'Your orders' }).click();
  await expect(mail.getByText('Could you print 500')).toBeHidden();
  await review.getByRole('button', { name: 'Show earlier messages' }).click();
  await expect(mail.getByText('Could you print 500')).toBeVisible();

  const name = review.getByLabel('Company name');
  await name.fill('Sorrelby Pr');
  await expect(review.getByText('Possible match in Plovrin')).toBeVisible();
  await expect(review.getByRole('heading', { name: 'Company access' })).toBeVisible();
  await name.fill('sorrelby print works');
  await expect(name).toHaveValue('Sorrelby Print Works');
  await expect(name).toBeFocused();
  await expect(review.getByRole('heading', { name: 'Bill access' })).toBeVisible();
  await review.getByLabel('Amount').fill('1,685.50');

  await trouble('POST /inbox/suggestions/*/approve', { status: 500, detail: 'Out of order.' });
  await review.getByRole('button', { name: 'Add with corrections' }).click();
  await expect(review.getByRole('alert')).toHaveText('Out of order.');
  await review.getByRole('button', { name: 'Add with corrections' }).click();
  await expect(review.getByText('Added', { exact: true })).toBeVisible();
  expect(await page.title()).not.toContain('Trapped');
  expect(sprung).toEqual([]);

  await review.getByRole('button', { name: 'Open', exact: true }).click();
  await expect(page.getByRole('heading', { name: /SPW-2291/ }).first()).toBeVisible();
  await expect(page.getByText('$1,685.50').first()).toBeVisible();
});

test('look at a spreadsheet and a newsletter, and mute a sender', async ({ page, trouble }) => {
  const inbox = inboxOf(page);
  const review = reviewOf(page);
  await inbox.getByRole('button', { name: 'Turn on' }).click();
  await inbox.getByRole('button', { name: /^Review Dunmere Hosting asks/ }).click();
  await expect(review.getByText('Plovrin never changes bank details')).toBeVisible();
  await expect(review.getByRole('button', { name: 'Add', exact: true })).toHaveCount(0);
  await page.route('https://dunmere-billing.example/*', (route) =>
    route.fulfill({ contentType: 'text/html', body: 'Elsewhere' }),
  );
  const mail = review.frameLocator('iframe[title="Email"]');
  await expect(mail.locator('body')).toHaveCSS('zoom', /^0\./);
  await mail.getByRole('link', { name: 'Read this on the web' }).click();
  await expect(mail.getByText('Elsewhere')).toBeVisible();
  await review.getByRole('button', { name: 'Close' }).last().click();

  await inbox.getByRole('button', { name: /^Review Bill from Halverd Couriers/ }).click();
  await review.getByRole('button', { name: /Deliveries\.xlsx/ }).click();
  await expect(review.getByRole('cell', { name: 'Osterby Books' })).toBeVisible();
  await expect(review.getByText('Possible match in Plovrin')).toBeVisible();
  await expectAccessible(page);
  await page.keyboard.press('Escape');

  await trouble('GET /inbox/suggestions', { status: 500, detail: 'Out of order.' });
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await expect(inbox.getByRole('alert')).toHaveText('Out of order.');
  await expect(inbox.getByRole('listitem')).toHaveCount(5);

  const mutes: unknown[] = [];
  page.on('request', (request) => request.url().endsWith('/dismiss') && mutes.push(request.postDataJSON().mute));
  await inbox
    .getByRole('listitem')
    .filter({ hasText: 'Halverd Couriers' })
    .getByRole('button', { name: 'Dismiss' })
    .dblclick();
  await inbox.getByRole('button', { name: 'Mute edda@halverdcouriers.example' }).click();
  await expect(inbox.getByRole('listitem')).toHaveCount(4);
  expect(mutes).toEqual(['address', null]);
  await page.reload();
  await expect(inbox.getByRole('listitem')).toHaveCount(4);

  // Two more mails arrive from the couriers, and only one of them from the muted address.
  await pressEnter(inbox.getByRole('button', { name: 'Check now' }));
  await expect(inbox.getByText('New contact Tove Marlin')).toBeVisible();
  await expect(inbox.getByRole('listitem')).toHaveCount(5);
  await expect(inbox).toBeFocused();
});

test('on a phone, add a deposit to the invoice that it pays', async ({ page }) => {
  const inbox = inboxOf(page);
  const review = reviewOf(page);
  await page.setViewportSize({ width: 390, height: 844 });
  await inbox.getByRole('button', { name: 'Turn on' }).click();
  await inbox.getByRole('button', { name: /^Review A deposit arrived/ }).click();
  const other = review.getByRole('group', { name: 'Which invoice is it for?' }).locator('label').last();
  const [number = ''] = (await other.innerText()).split(' · ');
  await other.click();
  await expectAccessible(page);
  await review.getByRole('button', { name: 'Add with corrections' }).click();
  await review.getByRole('button', { name: 'Open', exact: true }).click();
  await expect(page.getByRole('heading', { name: number }).first()).toBeVisible();
});
