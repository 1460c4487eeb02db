/*
 * Exercises the organization settings from the owner's side and, where it matters, from a
 * teammate's: sign-up, invitations, the permission matrix, approval steps and the 1099 downloads.
 * The helpers take the page as an argument because the first test works with two signed-in people
 * at once. Changes are made in one section and then checked where they should have an effect, such
 * as the teammate's menu, the audit log or the rules table. Several tests arrange a failing
 * request before signing in, so that it hits the first load of the section.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { expectAccessible } from '../accessibility';
import { expect, greeting, signIn, test } from '../base';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
/**
 * Limited to the settings navigation, because a section name can also occur on a button elsewhere
 * on the page.
 */
const openSection = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Settings sections' }).getByRole('button', { name }).click();
/**
 * Finds one box of the matrix by its row and by a title that ends in the role: for Business, the
 * title has to end in " for Business". The role goes into the pattern as it is, so it must not
 * contain characters with a meaning in regular expressions.
 */
const cell = (page: Page, permission: string, role: string) =>
  page.getByRole('row', { name: permission }).getByTitle(new RegExp(` for ${role}$`));

test('set up an organization, invite a teammate who signs in, and narrow their role', async ({
  page,
  browser,
  email,
  lastMessage,
}) => {
  // Triples the time limit, as this test goes through two sign-ups, two mails and two sessions.
  test.slow();
  const password = 'correct horse';
  await page.goto('/app/');
  await press(page, 'Create an account');
  await page.getByLabel('Your name').fill('Kim');
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByLabel('Confirm password').fill(password);
  await press(page, 'Create account');
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible();
  await page.goto(await lastMessage(email));
  await signIn(page, email, password);

  await page.getByLabel('Company website').fill('orvik.example');
  await press(page, 'Extract from website');
  await page.getByLabel('Company name').fill('Orvik Studio');
  await press(page, 'Save & continue');
  await expect(page.getByText('Organization ready')).toBeVisible();
  await expect(greeting(page, 'Kim')).toBeFocused();
  await expect(page.getByRole('complementary')).toContainText('Orvik Studio');
  await page.goto('/app/settings/organization');
  // Neither field was typed in this test. The phone has to be there already, and a street that is
  // not known has to stay empty.
  await expect(page.getByLabel('Phone')).toHaveValue('(207) 555-0101');
  await expect(page.getByLabel('Street')).toHaveValue('');

  // Built from the owner's address, so it differs from it and still varies with each address the
  // fixture hands out.
  const teammate = `ben-${email}`;
  await page.goto('/app/settings/users');
  await press(page, 'Invite');
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Role' })).toHaveText('Business');
  // No field is clicked first: the typing works only if the dialog puts the focus in the email
  // field when it opens. Tab then leads to the name, the line break submits the form, and Enter
  // closes the result and returns the focus to the Invite button.
  await page.keyboard.type(teammate);
  await page.keyboard.press('Tab');
  await page.keyboard.type('Ben Ito\n');
  await expect(page.getByRole('dialog', { name: 'Invited' })).toContainText(`We've emailed ${teammate} a link`);
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Invite', exact: true })).toBeFocused();
  await expect(page.getByRole('listitem').filter({ hasText: teammate })).toContainText('Invited');
  await expectAccessible(page);

  // browser.newPage opens a separate context with its own cookies, so Ben can sign in while the
  // owner stays signed in on the other page. The test closes it itself at the end.
  const ben = await browser.newPage();
  await ben.goto(await lastMessage(teammate));
  await expect(ben.getByRole('heading', { name: 'Join Orvik Studio' })).toBeVisible();
  await ben.getByLabel('Password').fill('his own secret');
  await press(ben, 'Choose password');
  await signIn(ben, teammate, 'his own secret');
  await expect(greeting(ben, 'Ben')).toBeVisible();
  const chat = ben.getByRole('complementary').getByRole('link', { name: 'Chat' });
  await expect(chat).toBeVisible();

  await openSection(page, 'Roles');
  // Ben was invited with the preselected Business role, so switching this box off takes the chat
  // away from him.
  await cell(page, 'Use chat', 'Business').click();
  await press(page, 'Save roles');
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await expectAccessible(page);
  await ben.reload();
  // The greeting is awaited first because a link also counts as hidden on a page that has not been
  // drawn yet.
  await expect(greeting(ben, 'Ben')).toBeVisible();
  await expect(chat).toBeHidden();
  await ben.close();

  await openSection(page, 'Audit Log');
  // The newest event comes first. The gaps in the pattern allow other entries in between but keep
  // the order.
  await expect(page.getByRole('list', { name: 'Events' })).toContainText(
    /Permissions changed.*Business.*Invitation accepted.*Member invited.*Organization changed/,
  );
});

test('give a new role to a teammate, pass on a link whose mail failed, and remove them', async ({
  page,
  email,
  trouble,
}) => {
  await page.goto('/app/settings/roles');
  // Set up before signing in, since the matrix is requested as soon as the section opens.
  await trouble('GET /roles/permission-matrix', { status: 500 });
  await signIn(page, email);
  // With the matrix not loaded, a click on a box must not produce anything that could be saved
  // over the real permissions.
  await cell(page, 'Use chat', 'Vendor').click();
  await expect(page.getByRole('button', { name: 'Save roles' })).toBeDisabled();
  await press(page, 'Try again');
  await press(page, '+ Add role');
  // The blanks are ignored, which leaves the name of a role that already exists, so creating it is
  // refused.
  await page.getByLabel('New role name').fill(' Finance ');
  await expect(page.getByRole('button', { name: 'Create role' })).toBeDisabled();
  await page.getByLabel('New role name').fill('Auditor');
  await page.keyboard.press('Enter');
  await cell(page, 'View bills', 'Auditor').click();
  // Save is pressed only once, yet Saved must appear: the page has to get over the lost request
  // without help.
  await trouble('PUT /roles/permission-matrix', 'lost');
  await press(page, 'Save roles');
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  // This second click is deliberately left unsaved. It makes the page ask before leaving, and the
  // last check of the test then expects the saved yes, not the discarded change.
  await cell(page, 'View bills', 'Auditor').click();

  await openSection(page, 'Users');
  await press(page, 'Leave');
  await press(page, 'Invite');
  await page.getByLabel('Email').fill(`${email}.invalid`);
  await page.getByLabel('Name (optional)').fill('Ben');
  await page.getByRole('dialog').getByRole('button', { name: 'Invite' }).click();
  // When the mail fails, the invitation still stands, and the dialog shows its link so that the
  // owner can pass it on.
  await expect(page.getByRole('dialog')).toContainText(/could not be sent.*\/invite\//);
  await press(page, 'Done');
  await press(page, 'Role of Ben');
  await expectAccessible(page);
  await page.getByRole('option', { name: 'Auditor' }).click();
  await press(page, 'Change role');
  // The search also covers roles, as nothing in the name Ben matches "audit". The list with one
  // pattern requires exactly one person, and the search stays in place so that the removal empties
  // the result.
  await page.getByLabel('Search people').fill('audit');
  await expect(page.getByRole('list', { name: 'People' }).getByRole('listitem')).toHaveText([/Ben.*Auditor/]);
  await press(page, 'Remove');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Remove' }).click();
  await expect(page.getByText('No teammates match that search.')).toBeVisible();

  await openSection(page, 'Roles');
  await expect(cell(page, 'View bills', 'Auditor')).toHaveText('yes');
});

test('change who approves invoices, and download the 1099 worksheet', async ({ page, email, trouble }) => {
  await page.goto('/app/settings/approvals/rule-invoice');
  await trouble('GET /approval-chains/invoice', { status: 500 });
  await signIn(page, email);
  await press(page, 'Try again');
  await press(page, 'Approver for step 3');
  await page.getByRole('option', { name: 'Ada Novak' }).click();
  await page.getByLabel('Amount from which step 3 takes part').fill('1000');
  await press(page, 'Save process');
  // Only the $1,000 was entered here; the $5,000 belongs to a step that was already there and must
  // be kept.
  await expect(page.getByText('Every invoice · more approvers from $1,000, $5,000')).toBeVisible();
  await expectAccessible(page);
  await press(page, '← Back to approval rules');
  await expect(page.locator(':focus')).toContainText('Approval rules');
  await expect(page.getByRole('row', { name: 'Invoice approval' })).toContainText('Finn Berg → Ada Novak');

  await openSection(page, '1099s');
  const download = page.waitForEvent('download');
  await press(page, 'Download CSV');
  // The year is taken in UTC, which matters around New Year, when the local year can differ.
  expect((await download).suggestedFilename()).toBe(`1099-nec-${new Date().getUTCFullYear()}.csv`);
  const pdf = page.waitForEvent('download');
  await press(page, 'Download PDF');
  // path() waits until the download is complete. Reading as latin1 turns each byte into one
  // character, so binary content cannot disturb the check of the leading PDF signature.
  expect(await readFile(await (await pdf).path(), 'latin1')).toMatch(/^%PDF-/);
});

test('read the matrix without the right to change it', async ({ page, email }) => {
  await page.goto('/app/settings/roles');
  // The prefix on the address decides the role: the page then speaks of the Finance role.
  await signIn(page, `finance+${email}`);
  await expect(page.getByText('which your Finance role does not have')).toBeVisible();
  // Waiting for the loading text to go makes sure that the disabled button belongs to the loaded
  // matrix.
  await expect(page.getByText('Loading permission matrix…')).toBeHidden();
  await expect(page.getByRole('row', { name: 'Use chat' }).getByRole('button').first()).toBeDisabled();
  await expectAccessible(page);
});
