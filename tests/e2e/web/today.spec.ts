/*
 * Covers the start page after signing in: the priority tasks, the search, the notifications and
 * the tables with their rows. The tests check that a finished item disappears and stays gone after
 * a reload, that a failed load is reported as such, and that rows open without getting in the way
 * of selecting text. Opened records are recognized by their id in the address.
 */
import type { Locator } from '@playwright/test';
import { expect, greeting, pressEnter, signIn, test } from '../base';

test('a morning: a task, a search, a report and the news', async ({ page, email }) => {
  const tasks = page.getByRole('region', { name: 'Priority tasks' });
  const bell = page.getByRole('complementary').getByRole('button', { name: 'Notifications' });
  // Matches two tasks with the same name, so the count tells whether one of them was dealt with.
  const reports = tasks.getByRole('button', { name: 'Review Invoice status report' });

  await page.goto('/app/');
  await signIn(page, email);
  await pressEnter(tasks.getByRole('button', { name: 'Review DH-2210' }));
  await expect(page).toHaveURL(/\/app\/money\?.*bill=live-\d+/);
  await page.goBack();
  await expect(greeting(page)).toBeVisible();
  // After Back the focus must return to the task that was opened, so that keyboard users keep
  // their place.
  await expect(tasks.getByRole('button', { name: 'Review DH-2210' })).toBeFocused();

  await page.keyboard.press('Control+k');
  await expect(page.getByRole('combobox', { name: 'Search' })).toBeFocused();
  // Part of a word is enough, and the best match is already selected, so Enter opens it without an
  // arrow key.
  await page.keyboard.type('window dis');
  await expect(page.getByRole('option', { selected: true })).toContainText('Window displays');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/\/app\/work\?work=live-\d+/);
  await page.goBack();

  await expect(reports).toHaveCount(2);
  const saved = page.waitForEvent('download');
  await reports.first().click();
  expect((await saved).suggestedFilename()).toMatch(/\.pdf$/);
  await expect(page.getByText('Invoice report downloaded')).toBeVisible();
  await expect(reports).toHaveCount(1);

  // The bell is found by a part of its name but compared with the whole name. The plain
  // Notifications later on therefore proves that the unread count is gone.
  await expect(bell).toHaveAccessibleName('Notifications, 5 unread');
  await bell.click();
  await page.getByRole('button', { name: 'Mark all read' }).click();
  await expect(bell).toHaveAccessibleName('Notifications');
  await page.reload();
  await expect(reports).toHaveCount(1);
  await expect(bell).toHaveAccessibleName('Notifications');
});

test('what could not be loaded does not read as nothing to do', async ({ page, email, trouble }) => {
  // Must be in place before signing in, because the tasks are loaded right after that.
  await trouble('/invoices', { status: 500, detail: 'Out of order.' });
  await page.goto('/app/');
  await signIn(page, email);
  const problem = page.getByRole('alert').filter({ hasText: 'Some tasks could not be loaded' });
  await expect(problem).toContainText('Out of order.');
  await problem.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('button', { name: 'Review Print files' })).toBeVisible();
  await expect(problem).toBeHidden();
});

test('text in a row can be selected to copy it, and a click on it still opens the row', async ({ page, email }) => {
  // Drags along the middle of the text, from one pixel inside its left edge to one pixel inside
  // its right: for a box of 120 by 20, from (1, 10) to (119, 10). The selection must equal the
  // full text, and the drag must not have opened the row, so that the click can do it.
  const selectAndOpen = async (text: Locator) => {
    const { width, height } = (await text.boundingBox()) ?? { width: 0, height: 0 };
    const y = height / 2;
    await text.dragTo(text, { sourcePosition: { x: 1, y }, targetPosition: { x: width - 1, y } });
    expect(await page.evaluate(() => String(getSelection()))).toBe(await text.textContent());
    await text.click();
  };
  await page.goto('/app/');
  await signIn(page, email);
  await selectAndOpen(page.getByRole('row', { name: 'HE-118' }).getByText('Halverd Electric').last());
  await expect(page).toHaveURL(/bill=live-\d+/);

  await page.goto('/app/money');
  await selectAndOpen(page.getByRole('table', { name: 'Invoices' }).getByText('$7,200.00'));
  await expect(page).toHaveURL(/invoice=live-\d+/);
});
