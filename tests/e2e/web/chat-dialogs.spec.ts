import type { Locator, Page } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

test.use({ viewport: { width: 1440, height: 900 }, contextOptions: { reducedMotion: 'reduce' } });

const button = (within: Page | Locator, name: string) => within.getByRole('button', { name, exact: true });
const railOf = (page: Page) => page.getByRole('navigation', { name: 'Conversations' });
const paneOf = (page: Page) => page.getByRole('region', { name: /^Conversation / });

test.beforeEach(async ({ page, email }) => {
  await page.goto('/app/chat');
  await signIn(page, email);
});

test('make a channel, add people, then archive and delete it', async ({ page, trouble }) => {
  const dialog = page.getByRole('dialog');
  await button(page, 'New channel').click();
  await dialog.getByLabel('Name').fill('launch');
  await dialog.getByRole('checkbox', { name: 'Finn Berg' }).check();
  await expectAccessible(page);
  await trouble('POST /chat/channels', 'lost');
  await button(dialog, 'Create channel').dblclick();
  await button(dialog, 'Skip').click();
  await expect(button(railOf(page), 'launch')).toHaveCount(1);

  await button(page, '2 members').click();
  await button(page, 'Manage members').click();
  await dialog.getByRole('checkbox', { name: 'Vic Moreau' }).check();
  await trouble('POST /chat/conversations/*/members', { status: 422, detail: 'Not now.' });
  await button(dialog, 'Add people').click();
  await expect(dialog.getByRole('alert')).toHaveText('Not now.');
  await button(dialog, 'Add people').click();
  await expect(dialog.getByRole('heading', { name: '3 members' })).toBeVisible();
  await expectAccessible(page);

  await button(dialog, 'Archive channel').click();
  await button(dialog, 'Archive').click();
  await expect(button(dialog, 'Add people')).toBeHidden();
  await expect(page.getByText('This channel is archived.')).toBeVisible();
  await button(dialog, 'Delete channel').click();
  await button(dialog, 'Delete for everyone').click();
  await expect(page.getByText('Pick a conversation')).toBeVisible();
  await expect(dialog).toBeHidden();
  await expect(button(railOf(page), 'launch')).toBeHidden();
});

test('save, pin, forward, find and delete a message', async ({ page, trouble }) => {
  const dialog = page.getByRole('dialog');
  const message = paneOf(page).getByRole('article').last();
  async function pressInMenu(key: string) {
    await message.hover();
    await button(message, 'More actions').click();
    await expect(page.getByRole('menuitem', { name: 'Delete message' })).toBeInViewport();
    await page.getByRole('menu').press(key);
  }
  await button(railOf(page), 'general').click();
  await page.getByRole('textbox', { name: 'Message' }).fill('The zebra print is approved.');
  await page.keyboard.press('Enter');
  await expect(message).toContainText('zebra');
  await pressInMenu('s');
  await pressInMenu('p');
  await expect(message).toContainText('Pinned');

  await message.hover();
  await button(message, 'Forward').click();
  await button(dialog, 'billing').click();
  await expectAccessible(page);
  await trouble('POST /chat/conversations/*/messages', 'lost');
  await button(dialog, 'Forward').click();
  await expect(page.getByText('Forwarded to #billing.').first()).toBeVisible();

  const field = page.getByLabel('Jump to or search');
  await field.fill('zebra');
  await pressEnter(field);
  await expect(page.getByRole('heading', { name: 'Messages (2)' })).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('complementary', { name: 'Search' }).getByRole('button', { name: 'Forwarded from' }).click();
  await expect(paneOf(page)).toHaveAccessibleName('Conversation billing');
  await expect(field).toBeFocused();

  await button(railOf(page), 'Saved').click();
  await dialog.getByRole('button', { name: 'zebra' }).click();
  await expect(paneOf(page)).toHaveAccessibleName('Conversation general');
  await pressInMenu('Backspace');
  await button(dialog, 'Delete').click();
  await expect(message).toContainText('This message was deleted.');
});

test('hide a direct message and bring it back, with the focus following from pane to pane', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 800 });
  const row = railOf(page).getByRole('button', { name: 'Bea Lindt' });
  await pressEnter(row);
  await expect(paneOf(page).getByRole('textbox').last()).toBeFocused();
  await pressEnter(button(page, 'Details'));
  await pressEnter(button(page.getByRole('region', { name: 'Details' }), 'Close details'));
  await expect(button(page, 'Details')).toBeFocused();

  await page.keyboard.press('Enter');
  await pressEnter(button(page, 'Hide from my list'));
  await expect(railOf(page)).toBeFocused();
  await expect(row).toBeHidden();
  await pressEnter(button(railOf(page), 'Hidden'));
  await pressEnter(button(page, 'Unhide'));
  await expect(paneOf(page)).toHaveAccessibleName('Conversation Bea Lindt');
  await pressEnter(button(page, 'Back to conversations'));
  await expect(row).toBeVisible();
});
