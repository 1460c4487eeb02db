import type { LibraryDocument } from '../../../src/files/stored-file';
import { expect, test } from '../base';
import { enter } from '../two-windows';

test('a year typed with two digits is stored as the one that was meant', async ({ page, email, browser }) => {
  const year = new Date().getFullYear() + 2;
  const lastDay = `${year}-12-31`;
  const typeLastDay = () => page.keyboard.type(`1231${year % 100}`);
  const api = await enter(page, email);
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await test.step('an invoice', async () => {
    await page.goto('/app/money');
    await button('New invoice').first().click();
    const editor = page.getByRole('dialog');
    await editor.getByRole('button', { name: 'Customer *' }).click();
    await page.getByLabel('Search customers').fill('oster');
    await page.keyboard.press('Enter');
    await editor.getByLabel('Description').fill('Logo design');
    await editor.getByLabel('Due date').focus();
    await typeLastDay();
    await button('Save draft').click();
    await expect(page.getByText('Draft saved')).toBeVisible();
    const invoices: { due_date: string }[] = await api('GET', '/invoices');
    expect(invoices.map(({ due_date }) => due_date)).toContain(lastDay);
  });

  await test.step('a retainer', async () => {
    await page.goto('/app/work');
    await page.getByRole('searchbox').last().fill('Shop sign and bags');
    await page.getByRole('row').getByText('Shop sign and bags').click();
    await button('Edit').click();
    const dialog = page.getByRole('dialog', { name: 'Edit work' });
    await dialog.getByRole('button', { name: 'Fees', exact: true }).click();
    await dialog.getByRole('button', { name: 'Add retainer' }).click();
    await dialog.getByLabel('Payment 1 amount').fill('2500');
    await dialog.getByLabel('Has end date').check();
    await dialog.getByLabel('Payment 1 end date').focus();
    await typeLastDay();
    await page.keyboard.press('Enter');
    await expect(dialog).toBeHidden();
    const works: { name: string; payment: unknown }[] = await api('GET', '/works');
    const { payment } = works.find(({ name }) => name === 'Shop sign and bags') ?? {};
    expect(payment).toMatchObject({ items: [{ amount: 2500, endDate: lastDay }] });
  });

  await test.step('a signing page', async () => {
    const library: LibraryDocument[] = await api('GET', '/files/library');
    const pending = library.find(({ signature_status }) => signature_status === 'pending');
    const { signers } = await api('POST', `/signature-requests/${pending?.signature_batch_id}/resend`, {});
    const signer = await (await browser.newContext()).newPage();
    await signer.goto(signers[0].signing_url);
    await signer.getByLabel('Date', { exact: true }).focus();
    await signer.keyboard.type(`1231${year % 100}`);
    await signer.getByRole('button', { name: 'Next empty field' }).click();
    await signer.keyboard.press('Enter');
    await signer.getByRole('button', { name: 'Type', exact: true }).click();
    await signer.keyboard.type('Noor Haddad\n');
    await signer.getByRole('button', { name: 'Finish', exact: true }).click();
    await signer.getByRole('button', { name: 'Confirm and sign' }).click();
    await expect(signer.getByRole('heading', { name: /^(Signed|You're done)$/ })).toBeVisible();
    const stored = await signer.request.get(signers[0].signing_url.replace('/sign/', '/api/sign/'));
    expect(await stored.text()).toContain(`"value":"${lastDay}"`);
  });
});

test('a due date whose typing ends as no date is the one from before', async ({ page, email }) => {
  const api = await enter(page, email);
  const dueDate = page.getByLabel('Due date');
  /** Changes the month of a 31st to November. On the way, the browser gives a day of January. */
  async function typeNovember(date: string) {
    await dueDate.fill(date);
    await dueDate.blur();
    await dueDate.focus();
    await page.keyboard.type('11');
    await expect(dueDate).toHaveValue('');
    await dueDate.blur();
    await expect(dueDate).toHaveValue(date);
  }

  await page.goto('/app/money');
  await page.getByRole('button', { name: 'New invoice' }).first().click();
  await page.getByRole('button', { name: 'Customer *' }).click();
  await page.getByRole('option', { name: /Osterby/ }).click();
  await page.getByLabel('Description').fill('Logo design');
  await typeNovember('2031-12-31');
  await page.getByRole('button', { name: 'Save draft' }).click();
  await expect(page.getByText('Draft saved')).toBeVisible();
  const invoices: { due_date: string }[] = await api('GET', '/invoices');
  expect(invoices.map(({ due_date }) => due_date)).toContain('2031-12-31');

  await page.goto('/app/settings/templates');
  await page.getByRole('button', { name: /^Standard invoice/ }).click();
  await typeNovember('2026-10-31');
  await expect(page.getByLabel('Custom due days')).toHaveValue('42');
});
