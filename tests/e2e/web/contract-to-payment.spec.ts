import type { Page } from '@playwright/test';
import { SAMPLE_CONTRACT, sampleContractPdf } from '../../sample-contract';
import { expectAccessible } from '../accessibility';
import { expect, signIn, test } from '../base';

const { title, client, contact } = SAMPLE_CONTRACT;
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();

test('a contract is signed, billed, approved by a second person and paid, which unlocks the next milestone', async ({
  page,
  browser,
  email,
  lastMessage,
}) => {
  test.slow();
  const contract = sampleContractPdf();
  const customerEmail = `odile-${email}`;
  const schedule = page.getByRole('region', { name: 'Payment schedule' });
  const milestones = schedule.getByRole('listitem');
  const details = page.getByRole('region', { name: 'Details' });
  const faults: unknown[] = [];
  async function anotherPerson() {
    const theirs = await (await browser.newContext()).newPage();
    theirs.on('pageerror', (fault) => faults.push(fault));
    return theirs;
  }

  const colleague = await anotherPerson();
  const theirTasks = colleague.getByRole('row').filter({ hasText: client });

  await test.step('the contract becomes a client and a project', async () => {
    await page.goto('/app/work');
    await signIn(page, email);
    await press(page, 'New project');
    await page.getByLabel('Upload contract').setInputFiles(contract);
    await expect(page.getByLabel('New client name')).toHaveValue(client);
    await press(page, 'Create project');
    await press(page, 'Skip');
    await expect(page.getByRole('heading', { name: title })).toBeVisible();
  });

  await test.step('the client signs it', async () => {
    await page.getByRole('tab', { name: /^Documents/ }).click();
    await page.getByLabel(`Select ${contract.name}`).check();
    await press(page, 'Send for e-signature');
    const layer = page.getByRole('dialog', { name: 'Send for e-signature' });
    await layer.getByRole('button', { name: 'Signature', exact: true }).first().click();
    await layer.getByLabel('Email', { exact: true }).fill(customerEmail);
    await press(page, 'Send');
    await expect(page.getByText(`Signing link sent to ${customerEmail}`)).toBeVisible();

    const customer = await anotherPerson();
    await customer.goto(await lastMessage(customerEmail));
    await press(customer, 'Add Signature');
    await press(customer, 'Type');
    await customer.keyboard.type(`${contact.name}\n`);
    await press(customer, 'Finish');
    await press(customer, 'Confirm and sign');
    await expect(customer.getByRole('heading', { name: 'Signed' })).toBeVisible();
    await customer.context().close();

    await page.reload();
    await expect(page.getByRole('list', { name: 'Documents' })).toContainText('Signed');
  });

  await test.step('the billing plan drafts an invoice for each milestone', async () => {
    await page.getByRole('tab', { name: /^Money/ }).click();
    await schedule.getByLabel('Ask for approval').check();
    await schedule.getByLabel('Who approves').click();
    await page.getByRole('option', { name: 'Finn Berg' }).click();
    await press(page, 'Confirm billing plan');
    await expect(milestones).toHaveText([
      /Research.*\$3,000\.00Draft/,
      /Design.*previous milestone is paid/,
      /Delivery/,
    ]);
    await milestones.first().getByRole('button', { name: 'Draft' }).click();
    await expect(details).toContainText('This milestone waits for approval.');
    await expect(page.getByRole('button', { name: /^(Approve|Send)$/ })).toBeHidden();
    await expectAccessible(page);
  });

  await test.step('the colleague finds the first milestone among their tasks and approves it', async () => {
    await colleague.goto('/app/');
    await signIn(colleague, `finance+${email}`);
    await expect(theirTasks).toHaveText([/Research/]);
    await theirTasks.getByRole('button').click();
    await expect(colleague.getByText('This milestone waits for your approval.')).toBeVisible();
    await press(colleague, 'Approve');
    await expect(colleague.getByRole('heading', { name: /^INV-/ })).toBeVisible();
  });

  await test.step('the invoice is sent and paid', async () => {
    const heading = page.getByRole('heading', { name: /^INV-/ });
    await expect(heading).toBeVisible();
    const number = (await heading.textContent()) ?? '';
    await expect(page.frameLocator('iframe[title="Invoice"]').locator('body')).toContainText(client);
    await press(page, 'Send');
    await expect(page.getByLabel('Subject')).toHaveValue(new RegExp(number));
    await page.getByLabel('To', { exact: true }).fill(customerEmail);
    await press(page, 'Send invoice');
    await expect(details).toContainText(`${customerEmail} — accepted`);

    await press(page, 'Record payment');
    await expect(page.getByLabel('Receipt amount')).toHaveValue('3000');
    await expectAccessible(page);
    await press(page, 'Save receipt');
    await expect(page.getByRole('alertdialog', { name: 'Next milestone unlocked' })).toContainText(
      '“Design” is a draft.',
    );
    await press(page, 'OK');
    await expect(details).toContainText('Paid · $3,000.00');
    await expectAccessible(page);
  });

  await test.step('the project shows the payment, and the next milestone waits for the colleague', async () => {
    await press(page, title);
    await expect(milestones.first()).toContainText('Paid');
    await expect(milestones.nth(1)).not.toContainText('previous milestone is paid');
    await expect(milestones.last()).toContainText('previous milestone is paid');
    await colleague.goto('/app/');
    await expect(theirTasks).toHaveText([/Design/]);
  });
  await colleague.context().close();
  expect(faults).toEqual([]);
});
