/*
 * Covers the link between a record and its Slack channel, and what happens to the record's chat
 * when access changes. The first test links, unlinks and creates a channel on one project, then
 * makes that project private and answers the question about who stays in the chat. The second
 * meets the same offer right after a client is created. Requests are made to fail on the way, and
 * the page has to recover without a reload.
 */
import type { Page } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

/**
 * Binds the page once, so that the tests can write `press(name)`. Without a region the whole body
 * is searched, and a name found twice makes the click fail.
 */
const presser =
  (page: Page) =>
  (name: string, within = page.locator('body')) =>
    within.getByRole('button', { name, exact: true }).click();

test('link a project to a Slack channel, change its sharing and settle who stays', async ({ page, email, trouble }) => {
  test.slow();
  const press = presser(page);
  await page.goto('/app/work');
  await signIn(page, email);
  await press('Wayfinding for three hotels');

  const slack = page.getByRole('region', { name: 'Slack' });
  await slack.getByLabel('Existing Slack channel').click();
  // A list of patterns checks number and order too: exactly these three channels, in this order.
  await expect(page.getByRole('option')).toHaveText([/studio-team/, /new-business/, /print-partners/]);
  await page.getByRole('option', { name: 'print-partners' }).click();
  await press('Link', slack);
  await expect(slack.getByRole('list', { name: 'In Slack, not in Plovrin' })).toContainText('Remy Sato');
  await press('Continue…');
  await expect(slack).toContainText('will keep seeing mirrored messages');
  await expectAccessible(page);
  await press('Continue');
  await expect(slack.getByRole('link', { name: '#print-partners' })).toBeVisible();
  await press('Unlink');
  // The name alone may also fit a button that is disabled at this point, so the enabled one is
  // asked for.
  await slack.getByRole('button', { name: 'Unlink', disabled: false }).click();
  // Has to be set up before the press that sends the request. The new channel must show up
  // although the answer to the PUT is lost.
  await trouble('PUT /integrations/slack/links/work/*', 'lost');
  await press('Create Slack channel');
  await expect(slack.getByRole('link', { name: '#wayfinding-for-three-hotels' })).toBeVisible();

  await press('Manage access');
  await press('Private');
  await press('Save');
  const question = page.getByRole('dialog', { name: "Update the record's chat?" });
  await trouble('POST /chat/records/work/*/sync', { status: 422, detail: 'Not now.' });
  await press('Update chat', question);
  await expect(page.getByText("The record's chat was not updated: Not now.")).toBeVisible();

  // Saving again without a change must bring the question back, since the chat was not updated the
  // first time.
  await press('Manage access');
  await press('Save');
  // Keeping one person changes the outcome: the chat is split off as a separate conversation
  // instead of being updated in place.
  await question.getByRole('group', { name: 'Finn Berg' }).getByLabel('Keep').check();
  await expect(question).toContainText('makes this chat a separate private conversation');
  await expectAccessible(page);
  await press('Update chat', question);
  await expect(page.getByText(/^The record's chat was split off/)).toBeVisible();
});

test('a new client is offered a Slack channel, and its page shows the link at once', async ({ page, email }) => {
  const press = presser(page);
  await page.goto('/app/companies/');
  await signIn(page, email);
  await press('+ New client');
  await page.getByPlaceholder('Contact or company name').fill('Ona Ferries');
  await press('Create company');

  const offer = page.getByRole('dialog', { name: 'Link a Slack channel?' });
  await offer.getByLabel('Existing Slack channel').click();
  await page.getByRole('option', { name: 'new-business' }).click();
  await press('Link existing');
  await expect(offer.getByLabel('Invite Plovrin people into Slack')).toBeChecked();
  await press('Continue');
  await expect(page.getByRole('link', { name: '#new-business' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Start channel' })).toBeVisible();
});
