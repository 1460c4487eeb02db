import type { BrowserContext } from '@playwright/test';
import type { ApiBill } from '../../src/bills/bill-api.ts';
import type { ApiCompany } from '../../src/companies/company-api.ts';

/** A page of the workspace that has so many companies, clients and vendors alike. They may be changed: the next answer has it. */
export async function pageWithCompanies(context: BrowserContext, count: number) {
  const companies = Array.from(
    { length: count },
    (_, index): ApiCompany => ({
      id: 1_000_000 + index,
      name: `Company ${index}`,
      type: 'both',
      industry: 'Printing',
      owner_name: `Owner ${index % 7}`,
      visibility: 'public',
      active: true,
    }),
  );
  const page = await context.newPage();
  await page.route('**/api/companies', (route) => route.fulfill({ json: companies }));
  // Some of them are owed something.
  await page.route('**/api/bills', async (route) => {
    const bills: ApiBill[] = await (await route.fetch()).json();
    await route.fulfill({ json: bills.map((bill, index) => ({ ...bill, supplier_id: companies[index]?.id })) });
  });
  return { page, companies };
}
