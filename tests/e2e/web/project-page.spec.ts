/*
 * Follows a project through its whole life, from an e-mail to its deletion, and then checks what
 * the pages say when lists cannot be loaded. The first test is one long chain: each part works on
 * what the part before it left behind, such as the two extracted files or the comment just posted.
 * Faults come from the `trouble` fixture or from a route, and each is followed by a second attempt
 * that has to succeed.
 */
import { sampleContractPdf } from '../../sample-contract.ts';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('a project made from an e-mail gets documents and comments, is made private and deleted', async ({
  page,
  email,
  trouble,
}) => {
  test.slow();
  // `exact` has no effect when the name is a regular expression, so patterns such as /^Edit/ still
  // match longer names.
  const press = (name: string | RegExp, within = page.locator('body')) =>
    within.getByRole('button', { name, exact: true }).click();
  // Accepts a confirmation of either role. The click fails if more than one "Delete" button is
  // found in them.
  const confirmDelete = () => press('Delete', page.getByRole('alertdialog').or(page.getByRole('dialog')));
  await page.goto('/app/work');
  await signIn(page, email);
  await press('New project');
  await press('Read from email');
  await expect(page.getByRole('dialog', { name: 'Read from email' })).toBeVisible();
  await page.keyboard.press('Escape');
  await press('Read from email');
  await press(/^Our agreement/);
  await press('Extract 2 files');
  await expect(page.getByLabel('Title', { exact: true })).toHaveValue('Brand and packaging');
  await expect(page.getByText('Milestone fees add up to $15,000.00.')).toBeVisible();
  await press('Create project');
  await press('Skip');

  await page.getByRole('tab', { name: 'Documents 2' }).click();
  const added = sampleContractPdf();
  await page.getByLabel('Upload documents').setInputFiles(added);
  await expect(page.getByText('Document uploaded')).toBeVisible();
  await page.getByLabel(`Select ${added.name}`).check();
  await press('Send for e-signature');
  const signature = page.getByRole('dialog', { name: 'Send for e-signature' });
  await expect(signature.getByRole('button', { name: 'Place fields' })).toBeVisible();
  await press('Back', signature);
  await press(`More actions for ${added.name}`);
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await confirmDelete();
  // The two extracted files plus the upload made three, so a count of 2 shows that the deletion
  // went through. With the selected file gone, sending must be disabled too.
  await expect(page.getByRole('tab', { name: 'Documents 2' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Send for e-signature' })).toBeDisabled();

  const comments = page.getByRole('region', { name: 'Comments' });
  await comments.getByLabel('New comment').fill('Kickoff on Monday');
  await trouble('POST /works/*/comments', { status: 422, detail: 'Not now.' });
  await press('Comment', comments);
  await expect(page.getByText('Not now.')).toBeVisible();
  // The text is not filled in again: the draft has to survive the refused request for this second
  // press to post it.
  await press('Comment', comments);
  await press(/^Edit/, comments);
  await comments.getByLabel('Edit comment').fill('Kickoff on Tuesday');
  await press('Save', comments);
  await expect(comments.getByRole('listitem')).toContainText(['Kickoff on Tuesday']);
  await press(/^Delete/, comments);
  await confirmDelete();
  await expect(comments).toContainText('No comments yet.');

  await press('Manage access');
  await press('Private');
  await press('Save');
  await expect(page.getByText('Your role:')).toBeVisible();
  // The role line must come back after a reload, which rules out that it was only held in the
  // page's memory.
  await page.reload();
  await expect(page.getByText('Your role:')).toBeVisible();

  await press('Edit');
  await press('Add retainer');
  await expect(page.getByRole('button', { name: 'Payment 4 frequency' })).toHaveText('Monthly');
  await expectAccessible(page);
  await press('Cancel');

  await press('Delete');
  await confirmDelete();
  await expect(page.getByRole('table', { name: 'Projects' })).toBeVisible();
  // A missing row also counts as hidden, so the table is awaited first. Otherwise this could pass
  // before the list is there.
  await expect(page.getByRole('row', { name: 'Brand and packaging' })).toBeHidden();
});

test('failed lists of invoices and bills are told, and never read as empty', async ({ page, email }) => {
  // Matches the lists with or without a query, but not a single record: /api/bills?page=2 is
  // caught, /api/bills/7 is not.
  await page.route(/\/api\/(invoices|bills)(\?|$)/, (route) =>
    route.fulfill({ status: 422, json: { detail: 'Out of order.' } }),
  );
  await page.goto('/app/work');
  await signIn(page, email);
  await expect(page.getByText('Statuses may be wrong without the invoices. Out of order.')).toBeVisible();
  await page.getByText('Berth map', { exact: true }).click();
  await expect(page.getByRole('region', { name: 'Bills' })).toBeVisible();
  await expect(page.getByText(/^No (bills|invoices) yet/)).toHaveCount(0);
  // The routes have to go before "Try again" is pressed, or the retry would get the same 422.
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText('No bills yet.')).toBeVisible();
});
