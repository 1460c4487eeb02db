import type { Locator, Page } from '@playwright/test';
import { expect, pressEnter, signIn, test } from '../base';
import { needlessScrollBars } from '../screens';

async function open(page: Page, email: string, address: string, width: number, height: number) {
  await page.setViewportSize({ width, height });
  await page.goto(address);
  await signIn(page, email);
  await expect(page.locator('[data-row]').first()).toBeVisible();
}

/** Whether the element is in the window with nothing over its middle or the ends of its lower edge. */
const isInSight = (target: Locator) =>
  target.evaluate((element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    return [
      document.elementFromPoint((left + right) / 2, (top + bottom) / 2),
      document.elementFromPoint(left + 5, bottom - 4),
      document.elementFromPoint(right - 5, bottom - 4),
    ].every((found) => element.contains(found));
  });
const expectInSight = (target: Locator) => expect.poll(() => isInSight(target)).toBe(true);

for (const [width, height] of [
  [390, 700],
  [1024, 768],
  [1440, 600],
] as const) {
  test(`at ${width} px the keyboard skips the navigation and is never under the reminder or the assistant`, async ({
    page,
    email,
  }) => {
    await open(page, email, '/app/companies?ctype=all', width, height);
    await page.reload();
    await expect(page.getByRole('status', { name: 'Two-step verification' })).toBeVisible();
    const lastRow = page.locator('[data-row]').last();
    await expect(lastRow).toBeVisible();
    if (width > 390) await expect(page.getByRole('button', { name: 'Open Plov AI' })).toBeVisible();
    await page.keyboard.press('Tab');
    await expectInSight(page.getByRole('button', { name: 'Skip to content' }));
    await page.keyboard.press('Enter');
    await expect(page.getByRole('heading', { level: 1 })).toBeFocused();

    const lastControl = lastRow.getByRole('button').last();
    while (!(await lastControl.evaluate((control) => control.matches(':focus')))) {
      await page.keyboard.press('Tab');
      if (await page.locator('[data-row] :focus').count()) await expectInSight(page.locator(':focus'));
    }

    await pressEnter(lastRow.getByRole('button').first());
    await expect(lastRow).toBeHidden();
    await expect(page.getByRole('heading', { level: 1 })).toBeFocused();
  });
}

test("the assistant's panel stays below the header and gives way to the keyboard", async ({ page, email }) => {
  await open(page, email, '/app', 1024, 768);
  const panel = page.getByRole('dialog', { name: 'Plov AI' });
  await expect(panel).toBeVisible();
  await expectInSight(page.getByRole('button', { name: 'Switch to dark mode' }));
  const today = page.getByRole('link', { name: 'Today' });
  await today.press('Escape');
  await expect(panel).toBeHidden();
  await expect(today).toBeFocused();

  await pressEnter(page.getByRole('button', { name: 'Open Plov AI' }));
  await pressEnter(page.getByRole('button', { name: 'Search projects' }));
  await page.locator('[aria-modal] input').press('Escape');
  await expect(panel).toBeVisible();
  await page.getByRole('button', { name: 'View all tasks' }).focus();
  await expect(panel).toBeHidden();
});

test("a vendor's name has its room, and the last column can be reached", async ({ page, email }) => {
  await open(page, email, '/app/companies?ctype=vendors', 1024, 768);
  const nameWidth = async () => (await page.getByRole('rowheader').first().boundingBox())?.width;
  expect(await nameWidth()).toBeGreaterThanOrEqual(200);
  await expectInSight(page.getByRole('cell', { name: '$' }).first());

  await page.setViewportSize({ width: 800, height: 768 });
  expect(await nameWidth()).toBeGreaterThanOrEqual(200);
  await page.getByRole('rowheader').first().hover();
  await page.mouse.wheel(400, 0);
  await expectInSight(page.locator('[data-row]').first().getByRole('button').last());
});

test('at 1024 px a list shows the whole row, and no bar without need', async ({ page, email }) => {
  await open(page, email, '/app/money', 1024, 768);
  for (const name of ['Invoices', 'Bills']) {
    if (name === 'Bills') await page.getByRole('link', { name: 'Payables' }).click();
    const row = page.getByRole('table', { name }).locator('[data-row]').first();
    await expectInSight(row.getByRole('button').last());
    expect(await needlessScrollBars(page), name).toEqual([]);
  }
  await page.getByRole('link', { name: 'Settings' }).click();
  await page.getByRole('button', { name: 'Templates' }).click();
  await page.getByRole('button', { name: 'Standard invoice Default' }).click();
  const lines = page.getByRole('table', { name: 'Line items' });
  await expect(lines).toBeVisible();
  expect(await needlessScrollBars(page)).toEqual([]);
  expect(await lines.evaluate(({ parentElement: box }) => box && box.scrollWidth - box.clientWidth)).toBe(0);
});

test('a notice comes into a lasting place, and stays in sight over a later dialog', async ({ page, email }) => {
  await open(page, email, '/app', 1024, 768);
  const place = page.locator('body > [aria-live=polite]');
  await expect(place).toBeEmpty();
  await pressEnter(page.getByRole('button', { name: 'Review Invoice status report' }).first());
  const notice = place.getByText('Invoice report downloaded');
  await expect(notice).toBeVisible();
  await page.keyboard.press('Control+k');
  await expect(page.locator('[aria-modal]')).toBeVisible();
  await expectInSight(notice);
});

test('the reconnect alerts stay in a low window', async ({ page, email }) => {
  await open(page, email, '/app/companies?ctype=clients', 740, 320);
  await page.evaluate(() => {
    for (const name of ['google', 'stripe']) window.dispatchEvent(new CustomEvent(`plovrin:${name}-reconnect`));
  });
  await expectInSight(page.getByRole('button', { name: 'Reconnect Google' }));
  await expectInSight(page.getByRole('button', { name: 'Open Payments' }));
});

test('at a zoom of 400 % a client and a document can be added, and chat can be read and answered', async ({
  page,
  email,
}) => {
  await open(page, email, '/app/companies?ctype=clients', 320, 256);
  await page.getByRole('main').getByRole('button', { name: 'New client' }).click();
  const client = page.getByRole('dialog', { name: 'New client' });
  for (const field of ['Name', 'Company name', 'Industry']) {
    await expect(client.getByLabel(field, { exact: true }).first()).toBeFocused();
    await expectInSight(page.locator(':focus'));
    await page.keyboard.press('Tab');
  }
  await page.locator(':focus').hover();
  await expect(async () => {
    await page.mouse.wheel(0, 5000);
    expect(await isInSight(client.getByRole('button', { name: 'Cancel' }))).toBe(true);
  }).toPass();
  await client.getByRole('button', { name: 'Cancel' }).click();

  await page.goto('/app/documents');
  await page.getByRole('main').getByRole('button', { name: 'New document' }).click();
  await page.keyboard.press('Tab');
  await expectInSight(page.locator(':focus'));
  await page.getByRole('button', { name: /^From a template/ }).press('Enter');
  await expectInSight(page.getByRole('button', { name: 'Back', exact: true }));
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();

  await page.goto('/app/chat');
  await page.getByRole('button', { name: 'Not now' }).click();
  await page.getByRole('button', { name: 'general' }).click();
  await expectInSight(page.getByRole('article').last());
  await page.locator('[contenteditable=true]').fill('Good to know.');
  await expectInSight(page.getByRole('button', { name: 'Send' }));

  await page.getByRole('article').last().hover();
  await page.getByRole('button', { name: 'Reply in thread' }).last().click();
  await page.getByRole('region', { name: 'Thread' }).locator('[contenteditable=true]').pressSequentially('Thanks.');
  await expectInSight(page.getByRole('region', { name: 'Thread' }).getByRole('button', { name: 'Send' }));
});

test.describe('on a phone', () => {
  const userAgent = 'Mozilla/5.0 (Linux; Android 14; Pixel 7) AppleWebKit/537.36 Chrome/130.0 Mobile Safari/537.36';
  test.use({ isMobile: true, hasTouch: true, userAgent });

  test('a dialog lies above the banner for the app, and no field is so small that the phone zooms in', async ({
    page,
    email,
  }) => {
    await open(page, email, '/app/money/', 390, 720);
    const banner = page.getByRole('status', { name: 'Get the Plovrin app' });
    await expect(banner).toBeVisible();
    await page.getByRole('main').getByRole('button', { name: 'New invoice' }).tap();
    const dialog = page.getByRole('dialog', { name: 'New invoice' });
    await expectInSight(dialog.getByRole('button', { name: 'Close' }));
    await page.setViewportSize({ width: 844, height: 390 });
    await expect(dialog.getByLabel('PO number')).toHaveCSS('font-size', '16px');
  });
});
