import type { Page } from '@playwright/test';
import { makePdf } from '../../../stand-in/files/make-pdf';
import { expectAccessible } from '../accessibility';
import { expect, pressEnter, signIn, test } from '../base';

const PHONE = { viewport: { width: 390, height: 720 }, isMobile: true, hasTouch: true };
const INVOICE = {
  name: 'invoice.pdf',
  mimeType: 'application/pdf',
  buffer: Buffer.from(makePdf(['Oak shelves: $1,200.00', 'Fitting: $80.50', 'Total: $1,280.50'])),
};

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function openBills(page: Page, email: string) {
  await page.goto('/app/money/?section=bills');
  await signIn(page, email);
}

test('a bill is requested, sent from a phone, sent back once, approved and paid', async ({
  page: member,
  browser,
  email,
  lastMessage,
}) => {
  test.slow();
  const vendorEmail = `joiner-${email}`;
  const vendor = await (await browser.newContext(PHONE)).newPage();

  await test.step('the member requests a bill from a new vendor', async () => {
    await openBills(member, email);
    await button(member, 'Request bill').click();
    const dialog = member.getByRole('dialog', { name: 'Request bill' });
    await dialog.getByLabel('Vendor', { exact: true }).click();
    await member.getByRole('option', { name: '+ New vendor' }).click();
    await dialog.getByLabel('Vendor name').fill('Oak & Iron');
    await dialog.getByLabel('Vendor email').fill(vendorEmail);
    await dialog.getByLabel('What is the bill for?').fill('Shelves');
    await button(member, 'Send link').click();
    await expect(dialog).toContainText('The link was emailed.');
    await button(member, 'Done').click();
  });

  await test.step('the vendor fills in the form, which survives the round trip to the bank', async () => {
    await vendor.goto(await lastMessage(vendorEmail));
    await vendor.getByLabel('Payment terms').selectOption('Net 15');
    await button(vendor, 'Send bill').tap();
    await vendor.getByLabel('Address line 1').fill('4 Mill Lane');
    await vendor.keyboard.press('Enter');
    await button(vendor, 'Send bill').tap();
    await expect(vendor.getByRole('alert')).toHaveText('Add at least one line item.');
    await expect(vendor.getByRole('alert')).toBeInViewport();
    await vendor.getByLabel('Upload to fill lines').setInputFiles(INVOICE);
    await expect(vendor.getByText('Filled 2 lines from invoice.pdf.')).toBeVisible();
    await expectAccessible(vendor);
    await vendor.getByRole('radio', { name: /^Stripe/ }).check();
    await button(vendor, 'Send bill').tap();
    await vendor.getByRole('alertdialog').getByRole('button', { name: 'Connect Stripe' }).tap();
    await button(vendor, 'Let this page expire').tap();
    await button(vendor, 'Connect the bank').tap();
    await expect(button(vendor, 'Change bank')).toBeVisible();
    await expect(vendor).not.toHaveURL(/bank=/);
    await expect(vendor.getByLabel('Amount of line 1')).toHaveValue('1200.00');
    await button(vendor, 'Send bill').tap();
    await button(vendor, 'Send email').tap();
    await expect(vendor.getByText(`was sent and emailed to ${email}.`)).toBeVisible();
  });

  await test.step('the member sees it arrive, approves it and asks for a change', async () => {
    await member
      .getByRole('row', { name: /Oak & Iron/ })
      .getByText('Needs Approval')
      .click();
    await Promise.all([member.waitForEvent('popup'), button(member, 'Open').click()]);
    await Promise.all([member.waitForEvent('download'), button(member, 'Download').click()]);
    await button(member, 'Approve').click();
    await button(member, 'Ask for change').click();
    await button(member, 'Send request').click();
    await button(member, 'Copy revise link').click();
    await expect(member.getByText(/^Vendor revise link copied$|\/bill\//)).toBeVisible();
  });

  await test.step('the vendor revises it', async () => {
    await vendor.goto(await lastMessage(vendorEmail));
    await vendor.getByLabel('Amount of line 2').fill('50,00');
    await vendor.getByLabel('Payment terms').selectOption('Net 30');
    await button(vendor, 'Send revised bill').tap();
    await button(vendor, 'Skip email').tap();
  });

  await test.step('the member pays it, once', async () => {
    const payments: string[] = [];
    member.on('request', (request) => request.url().endsWith('/pay') && payments.push(request.url()));
    await expect(member.getByRole('complementary', { name: 'Details' })).toContainText('$1,250.00');
    // The second press of an impatient double click finds "Pay" in the place of "Approve".
    await button(member, 'Approve').dblclick();
    await button(member, 'Pay').dblclick();
    const question = member.getByRole('alertdialog', { name: 'Pay $1,250.00 to Oak & Iron?' });
    expect(payments).toEqual([]);
    await question.getByRole('button', { name: 'Pay' }).click();
    await expect(member.getByText('Payment processing. Expected to clear around')).toBeVisible();
    await expect(button(member, 'Pay')).toBeHidden();
    expect(payments).toHaveLength(1);
  });
});

test('a bill that differs from its order is approved as an exception and marked paid', async ({ page, email }) => {
  await openBills(page, email);
  await page.getByRole('row').getByText('HE-118').click();
  await button(page, 'Approve').click();
  await button(page, 'Approve anyway').click();
  await expect(page.getByText('Bill approved with exception')).toBeVisible();
  await expect(button(page, 'Pay')).toBeDisabled();
  // "Approve" is gone, and the keyboard goes on where it stood.
  await expect(page.getByRole('complementary', { name: 'Details' }).locator(':focus')).toHaveCount(1);
  await button(page, 'Mark as paid').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Mark as paid' }).click();
  await expect(page.getByText('Bill marked paid.')).toBeVisible();

  await page.goto('/app/money/?bill=live-1');
  await button(page, 'Back to the list').click();
  await expect(page.getByRole('table', { name: 'Bills' })).toBeVisible();
});

test('a member logs a bill, and a failed upload creates nothing twice', async ({ page, email, trouble }) => {
  const creations: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST' && /\/(companies|own)$/.test(request.url())) creations.push(request.url());
  });
  await openBills(page, email);
  await button(page, 'Log bill').click();
  await page.getByRole('dialog').getByLabel('Vendor', { exact: true }).click();
  await page.getByRole('option', { name: '+ New vendor' }).click();
  await page.getByLabel('Vendor name').fill('Oak & Iron');
  await page.getByLabel('Choose files').setInputFiles(INVOICE);
  await trouble('POST /bill-links/*/files', { status: 422, detail: 'Too large.' });
  await button(page, 'Continue and extract').click();
  await expect(page.getByRole('alert')).toHaveText('Not attached: invoice.pdf. Too large.');
  await button(page, 'Continue and extract').click();

  await expect(page.getByLabel('Description of line 2')).toHaveValue('Fitting');
  expect(creations).toHaveLength(2);
  await pressEnter(button(page, 'Remove line').last());
  await expect(page.getByLabel('Description of line 2')).toBeHidden();
  await expect(button(page, 'Add line')).toBeFocused();
  await page.getByLabel('Payment terms').selectOption('Net 30');
  await button(page, 'Submit bill').click();
  await button(page, 'Back to bills').click();
  await expect(page.getByRole('status', { name: 'Vendor bank missing' })).toContainText('No vendor bank on file');
});
