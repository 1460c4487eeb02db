/*
 * Drives the vendors page in a browser, once filling a vendor's document checklist and once
 * creating, inviting and editing a vendor by keyboard. Each test signs in with its `email`
 * fixture, and its steps must keep their order, because the page carries the state from one to the
 * next. The counts near the end of the first test add up what the earlier steps uploaded, deleted
 * and made again. That test also listens to the page's requests, so it checks the route that a
 * file takes as well as what the screen says.
 */
import { makePdf } from '../../../stand-in/files/make-pdf.ts';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

const pdf = (name: string) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from(makePdf([name])) });

test("a vendor's checklist is filled, and its W-9 never goes straight to the storage", async ({ page, email }) => {
  await page.goto('/app/vendors/');
  await signIn(page, email);
  const vendor = page.getByRole('row').filter({ hasText: 'Dunmere Hosting' });
  await vendor.getByRole('checkbox', { name: /^Contractor/ }).check();
  await vendor.getByRole('button', { name: '1 of 4' }).click();
  await expect(page.getByText('2 of 2 required documents missing')).toBeVisible();

  const uploads: string[] = [];
  // The listener must be there before the first upload. It keeps just the last part of an address
  // that ends in `upload-` and a word, and a request without a match adds nothing.
  page.on('request', (request) => uploads.push(...(request.url().match(/upload-\w+$/) ?? [])));
  const slot = (name: string) => page.getByRole('listitem', { name });
  await page.getByLabel('File for W-9').setInputFiles(pdf('Tax form.pdf'));
  // The two labels stand side by side in the text with no space between them. Waiting for them
  // also makes sure that the upload was sent before `uploads` is compared, as that comparison does
  // not retry.
  await expect(slot('W-9')).toContainText('SensitiveOn file');
  expect(uploads).toEqual(['upload-sensitive']);

  await page.getByLabel('Upload', { exact: true }).setInputFiles(pdf('Cover note.pdf'));
  // This file came in through the general upload, so it fills no slot until it is told which
  // document it counts toward.
  await page.getByLabel('Counts toward for Cover note.pdf').click();
  await page.getByRole('option', { name: 'Certificate of insurance' }).click();
  await expect(slot('Certificate of insurance')).toContainText('On file');
  await expect(page.getByText('All required documents on file')).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Documents 3' })).toBeVisible();
  await expectAccessible(page);

  await slot('Certificate of insurance').getByRole('button', { name: 'Open' }).click();
  await expect(page.getByRole('heading', { name: 'Cover note.pdf' })).toBeVisible();
  await page.getByRole('button', { name: 'Dunmere Hosting' }).first().click();
  await page.getByRole('button', { name: 'More actions for Tax form.pdf' }).click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Delete' }).click();
  await slot('W-9').getByRole('button', { name: 'Start from template' }).click();
  // The template makes a file of another name than the deleted `Tax form.pdf`, so this row can
  // only be the new one.
  await expect(page.getByRole('row').filter({ hasText: 'W-9.pdf' })).toContainText('Sensitive');

  await page.getByRole('button', { name: 'Contacts' }).click();
  // One item was done at the start, and the W-9 and the certificate make three. Deleting the W-9
  // and starting it again leaves the sum as it was.
  await expect(vendor.getByRole('button', { name: '3 of 4' })).toBeVisible();
});

test('a vendor is created, invited and taken off the monthly reminder by keyboard', async ({ page, email }) => {
  await page.goto('/app/vendors/');
  await signIn(page, email);
  await pressEnter(page.getByRole('button', { name: '+ New vendor' }));
  const dialog = page.getByRole('dialog', { name: 'New vendor' });
  await dialog.getByPlaceholder('Contact or company name').fill('Ona Print');
  await dialog.getByLabel('Ask for a bill every month').press('Space');
  await pressEnter(dialog.getByRole('button', { name: 'Create company' }));
  // The first try leaves out the email on purpose: the dialog has to stay open with its message,
  // so that the second try can go on from there.
  await expect(dialog.getByRole('alert')).toContainText("Add the vendor's email.");
  await dialog.getByLabel('Email', { exact: true }).fill(`ona-${email}`);
  await pressEnter(dialog.getByRole('button', { name: 'Create company' }));
  await pressEnter(page.getByRole('button', { name: 'Skip', exact: true }));
  await expect(page.getByRole('dialog')).toBeHidden();

  // The locator matches only an enabled button, since Enter on a disabled one would do nothing.
  await pressEnter(page.getByRole('button', { name: 'Invite to the team', disabled: false }));
  await expect(page.getByText('Invited · Vendor')).toBeVisible();
  await pressEnter(page.getByRole('tab', { name: 'Money' }));
  const reminder = page.getByLabel('Ask every month');
  await expect(reminder).toBeChecked();
  await reminder.press('Space');
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  // Saving must not take the focus away, or a keyboard user would have to find the box again.
  await expect(reminder).toBeFocused();
  await expectAccessible(page);
});
