/*
 * Walks through the workspace's sections by keyboard and checks that addresses, reloads, focus and
 * browser history agree. `walk` serves both the member's and the vendor's test: it notes each stop
 * once it has survived a reload, then goes through the notes backwards. The other tests cover the
 * focus in a narrow window and addresses that contain a line break.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, signIn, test } from '../base';

/** Tabs to a control and presses it with the keyboard. */
async function pressByKeyboard(page: Page, target: Locator) {
  await expect(target).toBeVisible();
  // A control that already has the focus needs no Tab. The limit of 60 turns a control that Tab
  // never reaches into a failed test instead of an endless loop.
  for (let tabs = 0; !(await target.evaluate((element) => element === document.activeElement)); tabs++) {
    expect(tabs, 'the way to the control').toBeLessThan(60);
    await page.keyboard.press('Tab');
  }
  await page.keyboard.press('Enter');
}

/** A section's link label, address and screen title. */
type Stop = [label: string, address: string, title?: string];

/**
 * Goes from the front page into the workspace and through these sections, reloading in each, then presses Back through
 * the whole history.
 */
async function walk(page: Page, email: string, first: Stop, sidebar: Stop[], settings: Stop[] = []) {
  const visited: Stop[] = [];
  // Without a title, the label is looked for in the heading: Chat expects "Chat", while Today
  // expects "Good". A plain string matches part of a heading's name, so the rest of a greeting
  // does not matter.
  const expectAt = async ([label, address, title = label]: Stop) => {
    await expect(page).toHaveURL(address);
    await expect(page.getByRole('heading', { name: title }).first()).toBeVisible();
  };
  const arrive = async (stop: Stop) => {
    await expectAt(stop);
    // The second check shows that the address alone is enough to bring the section back.
    await page.reload();
    await expectAt(stop);
    visited.push(stop);
  };

  await page.goto('/');
  const before = page.url();
  await page.goto('/app/');
  await signIn(page, email);
  await arrive(first);
  for (const stop of sidebar) {
    // After a comma, a link's name tells its badge.
    const name = new RegExp(`^${stop[0]}(,|$)`);
    await pressByKeyboard(page, page.getByRole('complementary').getByRole('link', { name }));
    await arrive(stop);
  }
  const sections = page.getByRole('navigation', { name: 'Settings sections' });
  for (const stop of settings) {
    await pressByKeyboard(page, sections.getByRole('button', { name: stop[0] }));
    await arrive(stop);
  }

  // The last stop is the page that is open now, so it is skipped. After Today, Chat and Documents,
  // Back must show Chat and then Today.
  for (const stop of visited.reverse().slice(1)) {
    await page.goBack();
    await expectAt(stop);
  }
  // One more Back must leave the workspace. An extra history entry from the sign-in or a redirect
  // would end up somewhere else and fail here.
  await page.goBack();
  await expect(page).toHaveURL(before);
}

test('a member walks through all sections by keyboard, and back again', async ({ page, email }) => {
  await walk(
    page,
    email,
    ['Today', '/app', 'Good'],
    [
      ['Chat', '/app/chat'],
      ['Documents', '/app/documents'],
      ['Receivables', '/app/money', 'Invoices'],
      ['Payables', '/app/money?section=bills', 'Bills'],
      ['Clients', '/app/companies?ctype=clients'],
      ['Projects', '/app/work'],
      ['Settings', '/app/settings/organization', 'Organization'],
    ],
    [
      ['Users', '/app/settings/users'],
      ['My Account', '/app/settings/my-account', 'My Account'],
      ['Payment methods', '/app/settings/payment-methods'],
      ['1099s', '/app/settings/1099s'],
      ['Audit Log', '/app/settings/audit-log'],
    ],
  );
});

test('the keyboard goes along between the list of settings and a section in a narrow window', async ({
  page,
  email,
}) => {
  await page.setViewportSize({ width: 900, height: 800 });
  await page.goto('/app');
  await signIn(page, email);
  await pressByKeyboard(page, page.getByRole('link', { name: 'Settings' }));
  const users = page.getByRole('navigation', { name: 'Settings sections' }).getByRole('button', { name: 'Users' });
  await pressByKeyboard(page, users);
  // Enter is pressed on whatever has the focus, so the next step works only if opening the section
  // moved the focus to this button.
  await expect(page.getByRole('main').getByRole('button', { name: 'Settings' })).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(users).toBeFocused();
});

test('a vendor, who is led to their bills, gets back past them', async ({ page, email }) => {
  // Bills are both the first stop and the last, so going back passes them twice. From the first
  // one, Back must reach the front page and not be led to the bills again.
  const money: Stop = ['Money', '/app/money?section=bills', 'Bills'];
  await walk(page, `vendor+${email}`, money, [['Payment methods', '/app/settings/payment-methods'], money]);
});

test('an address with a line break in it leads to the settings, through the sign-in and directly', async ({
  page,
  email,
}) => {
  // Encoding turns `%0A` into `%250A`. Decoding the query once gives back `%0A`, so the line break
  // is still escaped when the sign-in reads the address.
  await page.goto(`/login/?next=${encodeURIComponent('/app/settings/a%0Ab')}`);
  await signIn(page, email);
  await expect(page).toHaveURL('/app/settings/organization');
  for (const lineBreak of ['%0A', '%0d', '%E2%80%A8']) {
    const answer = await page.goto(`/app/settings/a${lineBreak}b`);
    expect(answer?.status()).toBe(200);
    await expect(page).toHaveURL('/app/settings/organization');
    await expect(page.getByRole('heading', { name: 'Organization' }).first()).toBeVisible();
  }
});
