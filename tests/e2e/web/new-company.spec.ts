/*
 * Both tests begin a new client from a contract, one by uploading a PDF and one by picking a file
 * from the mailbox. The first compares the form, and then the created records, with the values of
 * the sample contract, so the sample and the expectations can't drift apart. Along the way they
 * check where the keyboard focus stands, since the dialog changes its content while the contract
 * is read.
 */
import { SAMPLE_CONTRACT, sampleContractPdf } from '../../sample-contract';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

const { client, contact, milestones } = SAMPLE_CONTRACT;

test('a contract with three milestones becomes a client, a contact, a project and a plan', async ({
  page,
  email,
  trouble,
}) => {
  await page.goto('/app/companies/');
  await signIn(page, email);
  await page.getByRole('button', { name: '+ New client' }).click();
  const dialog = page.getByRole('dialog', { name: 'New client' });
  const name = dialog.getByPlaceholder('Contact or company name');
  await expect(name).toBeFocused();
  await dialog.getByLabel('Upload contract').setInputFiles(sampleContractPdf());
  await expect(name).toHaveValue(client);
  // One amount field for each of the contract's three milestones shows that the reading is
  // complete.
  await expect(dialog.getByRole('list', { name: 'Blocks' }).getByLabel('Amount')).toHaveCount(3);
  await expectAccessible(page);
  // The upload button gave way to the reading; the keyboard goes on in the form, not in the preview.
  await page.keyboard.press('Tab');
  await expect(dialog.getByRole('button', { name: 'Client', exact: true })).toBeFocused();

  // A refused company brings the dialog back with all that was read and typed.
  await dialog.getByLabel('Industry').fill('Ferries');
  await trouble('POST /companies', { status: 422, detail: 'Not today.' });
  await dialog.getByRole('button', { name: 'Create company' }).click();
  // The question about the payment days comes before the request is sent, so the refusal shows up
  // only after the answer. The second attempt below must not ask again, or the test would stall.
  await page.getByRole('button', { name: 'Use 30 days' }).click();
  await expect(dialog.getByRole('alert')).toHaveText('Not today.');
  await expect(dialog.getByLabel('Industry')).toHaveValue('Ferries');
  await dialog.getByRole('button', { name: 'Create company' }).click();

  await expect(page.getByText(`Created ${client} with a billing plan`, { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Skip', exact: true }).click();
  await expect(page.getByRole('heading', { name: `${client} SOW` })).toBeVisible();
  // A label may appear in several places on the page, and a locator that matches more than one
  // element would fail, hence first().
  for (const { label } of milestones) await expect(page.getByText(label).first()).toBeVisible();

  await page.goto('/app/companies/');
  await page.getByRole('button', { name: client, exact: true }).click();
  // A list of patterns checks number and order as well: exactly two contacts, the address for
  // payables first and the person named in the contract second.
  await expect(page.getByRole('list', { name: 'Contacts' }).getByRole('listitem')).toHaveText([
    /ap@wrenfield.example/,
    new RegExp(contact.name),
  ]);
  await expect(page.getByText('7 Slipway Road').first()).toBeVisible();
});

test('a contract from the mailbox leaves the focus in the dialog, and shows without a PDF viewer', async ({
  page,
  email,
}) => {
  // The property is set on navigator itself and hides the browser's own value. It has to be in
  // place before the app loads, and then the preview is a text box instead of an embedded PDF.
  await page.addInitScript(() => Object.defineProperty(navigator, 'pdfViewerEnabled', { value: false }));
  await page.goto('/app/companies/');
  await signIn(page, email);
  // Each click waits for its button to appear, so the four names must stand in the order in which
  // the screens follow one another.
  for (const name of ['+ New client', 'Read from email', 'Our agreement', 'Extract 1 file']) {
    await page.getByRole('button', { name }).click();
  }
  const dialog = page.getByRole('dialog', { name: 'New client' });
  await expect(dialog.getByRole('textbox', { name: 'Contract preview' })).toHaveValue(/Quillon Coffee/);
  // Had the focused button been removed without a successor, the focus would have dropped to the
  // page body and this count would be 0.
  await expect(dialog.locator(':focus')).toHaveCount(1);
});
