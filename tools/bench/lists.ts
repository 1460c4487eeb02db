import type { Locator, Page } from '@playwright/test';
import type { ApiBill } from '../../src/bills/bill-list.ts';
import type { ApiCompany } from '../../src/companies/company-list.ts';
import type { InvoiceRecord } from '../../src/invoices/invoice-record.ts';

/** A list of records in the workspace, which the bench fills with as many rows as it needs. */
export type List = {
  name: string;
  /** Where `changeByHand` finds its control. */
  path: string;
  /** Opens the list from the home screen. */
  opener: (page: Page) => Locator;
  /** The CSS selector of the list's rows. */
  row: string;
  /** Answers the page's requests with `count` records. Returns a function that puts a text into one of the first rows. */
  serve: (page: Page, count: number) => Promise<(text: string) => void>;
  /** Changes one row as a person does, and waits for the server's fresh list. */
  changeByHand: (page: Page) => Promise<void>;
  /** The `subject_type` of a notice that makes the workspace load the list again. */
  subject: string;
};

/** Every company is client and vendor alike, so that both lists have the same rows. */
export const companyList: Pick<List, 'serve' | 'changeByHand' | 'subject'> = {
  subject: 'company',
  async serve(page, count) {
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
    await page.route('**/api/companies', (route) => route.fulfill({ json: companies }));
    await page.route(/\/api\/companies\/\d+$/, (route) => {
      const company = companies.find(({ id }) => route.request().url().endsWith(`/${id}`));
      return route.fulfill({ json: Object.assign(company ?? {}, route.request().postDataJSON()) });
    });
    // The demo bills go to the first companies, so that some rows show an amount.
    await page.route('**/api/bills', async (route) => {
      const bills: ApiBill[] = await (await route.fetch()).json();
      await route.fulfill({ json: bills.map((bill, index) => ({ ...bill, supplier_id: companies[index]?.id })) });
    });
    return (text) => {
      if (companies[1]) companies[1].name += ` ${text}`;
    };
  },
  async changeByHand(page) {
    const fresh = page.waitForResponse('**/api/companies');
    await page.getByRole('checkbox', { name: 'Contractor: Company 3' }).first().check();
    await fresh;
  },
};

/** All invoices are from today, so that the list's date filter lets them through. */
export const invoiceList: Pick<List, 'serve' | 'changeByHand' | 'subject'> = {
  subject: 'invoice',
  async serve(page, count) {
    const now = new Date().toISOString();
    const invoices = Array.from(
      { length: count },
      (_, index): InvoiceRecord => ({
        id: 1_000_000 + index,
        number: `INV-${index}`,
        status: 'paid',
        company_id: index % 150,
        company_name: `Company ${index % 150}`,
        terms: 'net_30',
        currency: 'USD',
        due_date: new Date(Date.now() - Math.floor((index * 120) / count) * 86_400_000).toISOString().slice(0, 10),
        lines: [],
        billing_event_label: `Milestone ${index}`,
        subtotal: index,
        discount_amount: 0,
        tax_amount: 0,
        total: index,
        balance: 0,
        created_at: now,
        updated_at: now,
        owner_name: `Owner ${index % 7}`,
        visibility: 'public',
      }),
    );
    await page.route('**/api/invoices', (route) => route.fulfill({ json: invoices }));
    return (text) => {
      if (invoices[1]) invoices[1].billing_event_label += ` ${text}`;
    };
  },
  // An invoice can't be edited in its row, so the change is its tick.
  changeByHand: (page) => page.getByRole('checkbox', { name: 'Select INV-3', exact: true }).check(),
};
