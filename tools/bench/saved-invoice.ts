import type { Measure } from './measure.ts';

const name = 'a new invoice against the list of all';
const LONGEST_WAIT = 10_000;

/** Whether a saved invoice opens while the list of all invoices, which is long in coming, still loads. */
export const savedInvoice: Measure = {
  name,
  async run({ member }) {
    const page = await member.newPage();
    await page.goto('/app/money', { waitUntil: 'networkidle' });
    await page.getByRole('button', { name: 'New invoice' }).first().click();
    await page.getByRole('button', { name: 'Save draft', disabled: false }).waitFor();
    await page.getByRole('button', { name: 'Customer *' }).click();
    await page.getByRole('option').first().click();
    await page.getByLabel('Price').fill('40');
    // The list is never answered. The invoice itself is posted to the same address.
    await page.route('**/api/invoices', (route) => route.request().method() === 'POST' && route.continue());
    await page.getByRole('button', { name: 'Save draft' }).click();
    const details = page.getByRole('tablist', { name: 'Details' });
    const isWithin = await details.waitFor({ timeout: LONGEST_WAIT }).then(
      () => true,
      () => false,
    );
    return [{ what: `${name}: opens`, measured: isWithin ? 'before' : 'after', budget: 'before', isWithin }];
  },
};
