/*
 * Follows invoice templates from the settings page to the paper a customer would get. The first
 * test edits the default template and creates an invoice from it, the second builds a template
 * from an uploaded PDF and then copies and deletes, and the third checks that two settings pages
 * do not overwrite each other's changes. The paper and the preview live in iframes, so their text
 * is read through frame locators. Each test begins with a sign-in and carries its edits forward,
 * so its steps cannot be reordered.
 */
import { makePdf } from '../../../stand-in/files/make-pdf.ts';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

test('a change of the default template is confirmed, and shows on a new invoice and its paper', async ({
  page,
  email,
}) => {
  // Takes the last match because a dialog can repeat a label of the page below it. The first Save
  // changes opens the summary, and the same call then presses the button inside it.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  await page.goto('/app/settings/templates');
  await signIn(page, email);
  await page.getByRole('button', { name: /^Standard invoice/ }).click();
  // In a JavaScript replacement string, $& stands for the matched text. A note with these
  // characters shows whether it reaches the paper unchanged.
  await page.getByLabel('Default invoice note').fill('Pay $& soon');
  await page.getByLabel('Rename Qty column').fill('Hours');
  await page.getByLabel('Footer text').fill('Registered in Oregon');
  await page.getByLabel('Tax exempt').uncheck();
  // Above the range of 0 to 100, so the save must be refused with a message and the other entries
  // kept for the next try.
  await page.getByLabel('Tax rate').fill('200');
  await press('Save changes');
  await expect(page.getByRole('status').filter({ hasText: 'Tax rate must be between 0 and 100.' })).toBeVisible();
  await page.getByLabel('Tax rate').fill('10');
  await page
    .getByLabel('Upload files')
    .setInputFiles({ name: 'terms.txt', mimeType: 'text/plain', buffer: Buffer.from('x') });
  await expect(page.getByRole('button', { name: 'Remove terms.txt' })).toBeVisible();
  await expectAccessible(page);

  // Going to another section with unsaved edits asks first. Cancel must leave every edit in place,
  // as the summary that follows is built from them.
  await press('Approvals');
  await expect(page.getByRole('alertdialog')).toContainText('Leave without saving?');
  await press('Cancel');
  await press('Save changes');
  // The array fixes the number and order of the entries, and each string must match a whole entry.
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText([
    '• Tax: 10%',
    '• Note updated',
    '• Attachment added: terms.txt.',
  ]);
  await press('Save changes');
  await expect(page.getByText('All changes saved')).toBeVisible();

  await page.getByRole('tab', { name: 'Email preview' }).click();
  await page.getByRole('radio', { name: /^Gmail · / }).click();
  await expect(page.getByText(`Invoices will be sent from ${email}`)).toBeVisible();
  await expect(page.getByText('All changes saved')).toBeVisible();

  await page
    .getByRole('link', { name: /^Receivables/ })
    .first()
    .click();
  await page.getByRole('button', { name: 'New invoice' }).first().click();
  const editor = page.getByRole('dialog');
  // A new invoice starts with the rate just saved in the default template.
  await expect(editor.getByLabel('Tax rate')).toHaveValue('10');
  await press('Customer *');
  await page.getByRole('option', { name: /Osterby/ }).click();
  await editor.getByLabel('Description').fill('Logo design');
  await editor.getByLabel('Price').fill('100');
  await press('Save draft');
  const paper = page.frameLocator('iframe[title="Invoice"]').locator('body');
  // The price of 100 plus 10 percent tax gives $110.00. Hours shows the renamed column, and the
  // other two texts come from the template's note and footer.
  for (const text of ['Hours', 'Pay $& soon', 'Registered in Oregon', '$110.00'])
    await expect(paper).toContainText(text);
});

test('a template is made from a PDF, loses a region, and is copied and deleted', async ({ page, email }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  await page.goto('/app/settings/templates');
  await signIn(page, email);
  await press('+ New template');
  const buffer = Buffer.from(makePdf(['Harbor Studio']));
  // The template takes its name from the file: Harbor_monthly.PDF is listed later as Harbor
  // monthly, without the extension, even in capitals, and with a blank for the underscore.
  await page
    .getByLabel('Upload file')
    .setInputFiles({ name: 'Harbor_monthly.PDF', mimeType: 'application/pdf', buffer });
  await press('Create from file');
  const preview = page.frameLocator('iframe[title="Template preview"]').locator('body');
  await expect(preview).toContainText('Harbor Studio');
  // A plain click, because uncheck would fail when the box does not change, and here the page is
  // expected to refuse.
  await page.getByRole('checkbox', { name: 'Bill to' }).click();
  await expect(page.getByText('That region includes a required field')).toBeVisible();
  await page.getByRole('checkbox', { name: 'Discount', exact: true }).uncheck();
  await press('Save changes');
  await expect(page.getByText('Template saved')).toBeVisible();

  // Lets the real answer through but adds a very tall paragraph to the paper, so that after the
  // reload the preview has more to show than fits on a screen. Passing response along keeps its
  // status and headers.
  await page.route(/\/api\/invoice-templates\/\d+$/, async (route) => {
    const response = await route.fetch();
    const template = await response.json();
    await route.fulfill({
      response,
      json: { ...template, paper_html: `${template.paper_html}<p style="height:150em">` },
    });
  });
  await page.reload();
  await expect(preview).toContainText('Harbor Studio');
  await expect(preview).not.toContainText('Discount');
  // Measures how much of the paper is cut off inside the frame: a paper of 2400 pixels in a frame
  // of 600 gives 1800. Zero means the frame has grown to the full height; it is polled because
  // that can happen after the load.
  const hiddenHeight = () =>
    preview.evaluate(({ ownerDocument: { documentElement: root } }) => root.scrollHeight - root.clientHeight);
  await expect.poll(hiddenHeight, 'The keyboard scrolls the page, not the frame').toBe(0);

  // The exact name matters here, since Actions for Harbor monthly is also the beginning of the
  // button name for its copy.
  const choose = async (name: string, item: string) => {
    await press(`Actions for ${name}`);
    await page.getByRole('menuitem', { name: item }).click();
  };
  await press('← Templates');
  await expect(page.getByRole('button', { name: /^Harbor monthly/ })).toBeFocused();
  await choose('Harbor monthly', 'Duplicate');
  await press('Duplicate');
  await expect(preview).toContainText('Harbor Studio');
  await press('← Templates');
  // The copy becomes the default while the original is still there, and only then is the original
  // deleted.
  await choose('Harbor monthly copy', 'Set as default');
  await expect(page.getByRole('row', { name: /Harbor monthly copy/ })).toContainText('Default');
  await choose('Harbor monthly', 'Delete');
  await press('Delete');
  // One template was created, one copied and one deleted, so the list has grown by one from two.
  await expect(page.getByText('3 results')).toBeVisible();
});

test('the default template is read again when it opens, so a save keeps a pay link that was switched off', async ({
  page,
  email,
  trouble,
}) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  // The lookahead skips the switch for the invoice email, whose name begins with the same words.
  const payLink = page.getByRole('switch', { name: /^Pay link on the invoice(?! email)/ });
  async function openPayLinks() {
    await press('Payment methods');
    await page.getByRole('tab', { name: 'Receive invoice payments' }).click();
    // Waits until the switch can be used, so that its state is not read or changed too early.
    await expect(payLink).toBeEnabled();
  }
  await page.goto('/app/settings/templates');
  await signIn(page, email);
  await openPayLinks();
  await expect(payLink).toBeChecked();
  // The wait for the answer starts together with the click. Leaving the page before the answer
  // could let the editor read the old setting.
  await Promise.all([page.waitForResponse('**/api/invoice-template'), payLink.click()]);

  await press('Templates');
  await trouble('GET /invoice-template', { status: 409, detail: 'Not now.' });
  await page.getByRole('button', { name: /^Standard invoice/ }).click();
  await expect(page.getByText('The template could not be read.')).toBeVisible();
  // Without a freshly read template there is nothing that may be saved, so the button must be
  // absent until a retry succeeds.
  await expect(page.getByRole('button', { name: 'Save changes' })).toBeHidden();
  await press('Try again');
  await page.getByLabel('Footer text').fill('Registered in Oregon');
  await press('Save changes');
  await expect(page.getByText('All changes saved')).toBeVisible();
  await openPayLinks();
  // Only the footer was edited. Had the editor saved a copy read before the switch was turned off,
  // the pay link would be on again.
  await expect(payLink).not.toBeChecked();
});
