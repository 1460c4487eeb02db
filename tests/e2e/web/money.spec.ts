/*
 * These tests walk through the receivables: the status report and its schedule, deleting a draft,
 * changing access in bulk, starting a signature, and the pages a customer lands on after a card
 * payment. Where a failure matters, trouble is armed just before the step that should meet it. Row
 * counts are read from the table at run time and compared later, so the tests don't depend on how
 * many invoices the account begins with.
 */
import { readFile } from 'node:fs/promises';
import { strFromU8, unzipSync } from 'fflate';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('narrow the invoices, download their report and schedule it', async ({ page, email, trouble }) => {
  // Locators are looked up anew at each use, so these can be set up before the dialog is open and
  // still work after the reload.
  const report = page.getByRole('dialog', { name: 'Invoice status report' });
  const isScheduled = report.getByRole('checkbox', { name: 'Automatic report every' });
  const days = report.getByLabel('Days between reports');

  await page.goto('/app/money?invoices=Paid');
  await signIn(page, email);
  await page.getByRole('button', { name: 'Generate report' }).click();
  const rows = report.locator('tbody tr');
  await expect(rows.first()).toContainText('Paid');
  await expectAccessible(page);

  // The wait for the download has to exist before the click that causes it, or a fast download
  // would slip by.
  const downloading = page.waitForEvent('download');
  await report.getByRole('button', { name: 'Download Excel' }).click();
  const download = await downloading;
  expect(download.suggestedFilename()).toMatch(/^invoice-status-\d{4}-\d\d-\d\d\.xlsx$/);
  // An xlsx file is a zip archive, so the sheet can be read as plain XML. If the entry were
  // absent, the text would be empty and the match below would fail the test.
  const sheet = strFromU8(unzipSync(await readFile(await download.path()))['xl/sheet.xml'] ?? new Uint8Array());
  // Every text cell that starts and ends as "Paid" counts once, so the file must hold as many paid
  // invoices as the dialog shows rows.
  expect(sheet.match(/<t>Paid</g)).toHaveLength(await rows.count());

  // The first click meets the refusal, and the box must fall back to unchecked. The second click
  // has to succeed, so the test relies on the trouble being used up by one request.
  await trouble('PUT /invoices/status-report/schedule', { status: 403, detail: 'Not yours to change.' });
  await isScheduled.click();
  await expect(report.getByRole('alert')).toHaveText('Not yours to change.');
  await expect(isScheduled).not.toBeChecked();
  await isScheduled.click();
  // 500 is above the limit: the saved value becomes 365, and the message names that number instead
  // of the typed one.
  await days.fill('500');
  await days.blur();
  await expect(page.getByText('Schedule saved — every 365 days')).toBeVisible();

  // A reload drops what the page held in memory, so 365 must come from the saved schedule.
  await page.reload();
  await page.getByRole('button', { name: 'Generate report' }).click();
  await expect(days).toHaveValue('365');
  await rows.first().click();
  await expect(page).toHaveURL(/invoice=live-\d+/);
  await expect(report).toBeHidden();
});

test('delete a draft, then look a client up beside the invoices', async ({ page, email, trouble }) => {
  const rows = page.getByRole('table', { name: 'Invoices' }).locator('tbody tr');
  const sections = page.getByRole('navigation', { name: 'Receivables sections' });

  // A link to an invoice that is gone shows the list.
  await page.goto('/app/money?invoices=Draft&invoice=live-1');
  await signIn(page, email);
  await expect(page.getByText("That invoice isn't available in this organization")).toBeVisible();
  await page.getByRole('button', { name: 'Back to the list' }).click();
  await expect(rows.first()).toBeVisible();
  await expectAccessible(page);
  // The count is taken before the deletion, since both later checks compare with it.
  const before = await rows.count();
  // The row carries an id such as "live-12", while the API path takes just "12". It must be read
  // now, because the row is about to go.
  const id = (await rows.first().getAttribute('data-row'))?.replace('live-', '');
  // The trouble is tied to this one invoice's request. In spite of it, the page has to report the
  // deletion and show exactly one row fewer.
  await trouble(`DELETE /invoices/${id}`, 'lost');
  await rows
    .first()
    .getByRole('button', { name: /^More actions/ })
    .click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Invoice deleted')).toBeVisible();
  await expect(rows).toHaveCount(before - 1);

  await sections.getByRole('button', { name: 'Clients' }).click();
  await page.getByRole('button', { name: 'Corvane Brewing', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Corvane Brewing' })).toBeVisible();
  // The client's page takes the place of the section buttons, though the address stays under
  // /app/money. The Receivables link then has to lead back to the same list, with the same count.
  await expect(sections).toBeHidden();
  await expect(page).toHaveURL(/\/app\/money/);
  await page.getByRole('link', { name: 'Receivables' }).click();
  await expect(rows).toHaveCount(before - 1);
});

test('make the paid invoices private at once, and start sending one for signing', async ({ page, email, trouble }) => {
  const rows = page.getByRole('table', { name: 'Invoices' }).locator('tbody tr');
  // Several buttons may share a name once a dialog is open. The last one in document order is
  // taken, which is the one in a dialog that is appended after the page.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  await page.goto('/app/money?invoices=Paid');
  await signIn(page, email);
  await page.getByLabel('Select all visible invoices').check();
  const count = await rows.count();
  // One of the selected invoices is refused and the rest go through. With 4 rows selected, the
  // message reads "Updated 3. Skipped 1."
  await trouble('PUT /invoices/*/access', { status: 403, detail: 'Not yours to change.' });
  await press('Change access');
  await press('Private');
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^(Apply|Save)/ })
    .click();
  await expect(page.getByText(`Updated ${count - 1}. Skipped 1.`)).toBeVisible();
  // The skipped invoice stays selected, so the user can see which one it was and try again.
  await expect(rows.getByRole('checkbox', { checked: true })).toHaveCount(1);

  // The cell with the amount is found by its leading dollar sign, and a click on it opens the
  // invoice.
  await rows.first().getByRole('cell', { name: /^\$/ }).click();
  await page.getByRole('tab', { name: /^Files/ }).click();
  await page.getByLabel(/^Select INV-/).check();
  await press('Send for e-signature');
  await expect(page.getByRole('dialog').getByRole('img', { name: /^Page 1 of INV-/ })).toBeVisible();
});

// There is no sign-in here on purpose: the test's fresh page has no session. A plain string in
// toHaveText must match the whole text of the main area, so a sign-in form beside the message
// would fail the check.
test('a customer returns from a card payment without signing in', async ({ page }) => {
  await page.goto('/pay/complete');
  await expect(page.getByRole('main')).toHaveText('This payment was submitted.');
  await page.goto('/pay/cancel');
  await expect(page.getByRole('main')).toHaveText('This payment was canceled. The invoice is still open.');
});
