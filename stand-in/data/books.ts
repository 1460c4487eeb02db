// What stands in an organization's QuickBooks, and the records that importing it makes.
import type {
  QuickBooksAccountKind,
  QuickBooksAccountToClassify,
  QuickBooksImportResult,
} from '../../src/connections/quickbooks-api.ts';
import { day } from '../demo-data/days.ts';
import type { Business, Company, Owned } from './business.ts';
import { addExpense, writeForm } from './expenses.ts';
import { kept } from './kept.ts';
import type { Person } from './people.ts';

/**
 * The papers below name their companies exactly as here, because `importPapers` finds a company by
 * its name.
 */
const COMPANIES = { customers: ['Harbor Lights Cafe', 'Tidewater Dental'], vendors: ['Kestrel Press', 'Coast Rail'] };
const INVOICES = [
  { number: 'QB-2041', company: 'Harbor Lights Cafe', amount: 1250, description: 'Menu design' },
  { number: 'QB-2042', company: 'Tidewater Dental', amount: 780, description: 'Window lettering' },
];
export const ACCOUNTS = [
  {
    quickbooks_account_id: '64',
    name: 'Printing',
    account_type: 'Cost of Goods Sold',
    samples: [{ number: 'KP-311', vendor: 'Kestrel Press', amount: 420, description: 'Posters' }],
  },
  {
    quickbooks_account_id: '81',
    name: 'Travel',
    account_type: 'Expense',
    samples: [{ number: 'CR-17', vendor: 'Coast Rail', amount: 86, description: 'Client visit' }],
  },
] satisfies QuickBooksAccountToClassify[];
/**
 * Each sample becomes a bill that knows its account: KP-311 turns into a bill of 420 with account
 * '64', and its vendor's name moves to `company`, the field that `importPapers` reads.
 */
const BILLS = ACCOUNTS.flatMap(({ quickbooks_account_id: account, samples }) =>
  samples.map(({ vendor, ...bill }) => ({ ...bill, company: vendor, account })),
);

/** The records that are in the books too, each as its kind and id. */
export const linkedOf = kept((_: Business) => new Set<string>());
/** The numbers of the invoices and bills that have been imported. */
const importedOf = kept((_: Business) => new Set<string>());

/**
 * Whoever runs the import owns what it makes, and all members may see it as far as its visibility
 * goes.
 */
const newRecord = ({ nextId }: Business, by: Person): Owned => ({
  id: nextId(),
  owners: [by],
  guests: [],
  visibility: 'public',
});

export function importCompanies(business: Business, by: Person, kind: keyof typeof COMPANIES): QuickBooksImportResult {
  // Names that the business already has are not added again. If one of the two customers exists,
  // the result is one created and one linked, and a second run gives none created and two linked.
  const names = COMPANIES[kind].filter((name) => !business.companies.some((company) => company.name === name));
  for (const name of names) {
    const record = newRecord(business, by);
    business.companies.push({ ...record, name, type: kind === 'vendors' ? 'supplier' : 'customer' });
    // The key is the plural kind, a space and the id, such as 'vendors 12'. A lookup has to build
    // it in the same way.
    linkedOf(business).add(`${kind} ${record.id}`);
  }
  return { created: names.length, linked: COMPANIES[kind].length - names.length, skipped: 0, failed: 0 };
}

/** Adds each paper once, and skips those whose company has not been imported. */
function importPapers<Paper extends { number: string; company: string }>(
  business: Business,
  kind: 'invoices' | 'bills',
  papers: Paper[],
  add: (paper: Paper, company: Company) => void,
): QuickBooksImportResult {
  const imported = importedOf(business);
  // What an earlier run brought in is left alone and shows up as `linked` in the result.
  const fresh = papers.filter(({ number }) => !imported.has(number));
  const skips = [];
  for (const paper of fresh) {
    const company = business.companies.find(({ name }) => name === paper.company);
    if (company) {
      add(paper, company);
      // Only a paper that was added is remembered. A skipped one stays fresh, so it comes in at
      // the next run once its company is there.
      imported.add(paper.number);
    } else skips.push({ number: paper.number, detail: `${paper.company} is not linked.` });
  }
  // With two invoices and one known company, the first run gives one created and one skipped.
  // After the other company is imported, the next run gives one created and one linked. The
  // skipped papers are listed under `skipped_invoices` or `skipped_bills`, depending on the kind.
  return {
    created: fresh.length - skips.length,
    linked: papers.length - fresh.length,
    failed: 0,
    skipped: skips.length,
    [`skipped_${kind}`]: skips,
  };
}

export const importInvoices = (business: Business, by: Person) =>
  importPapers(business, 'invoices', INVOICES, ({ number, amount, description }, { id: company_id }) => {
    const record = newRecord(business, by);
    const now = new Date().toISOString();
    // Imported invoices go to the front of the list, while bills are added at its end. They arrive
    // as issued, with `issued_at` set to the time of the import.
    business.invoices.unshift({
      ...record,
      number,
      company_id,
      status: 'issued',
      terms: 'net_30',
      currency: 'USD',
      due_date: day(30),
      lines: [
        {
          id: business.nextId(),
          sku: '',
          description,
          qty: 1,
          unit_price: amount,
          amount,
          discount_pct: 0,
          tax_pct: 0,
        },
      ],
      payments: [],
      approvedBy: [],
      created_at: now,
      updated_at: now,
      issued_at: now,
      last_activity: 'Imported',
      last_activity_at: now,
    });
    linkedOf(business).add(`invoices ${record.id}`);
  });

/** `kinds` tells by account whether a bill becomes a bill or an expense report. */
export const importBills = (business: Business, by: Person, kinds: Record<string, QuickBooksAccountKind>) =>
  importPapers(business, 'bills', BILLS, ({ number, amount, description, account }, vendor) => {
    const record = newRecord(business, by);
    // An account that `kinds` does not mention gives a bill, since only 'expense_report' is tested
    // for. The result counts expense reports as created bills too.
    if (kinds[account] === 'expense_report') {
      const expense = addExpense(business, record, by);
      // The bill becomes the single receipt of the report, with its number as the file name. This
      // comes before `writeForm`, which is handed the expense with the receipt in place.
      expense.review = {
        mileage: [],
        manual_entries: [],
        receipts: [
          {
            id: business.nextId(),
            filename: number,
            merchant: vendor.name,
            description,
            category: 'Other',
            transaction_date: day(-2),
            amount,
            amount_usd: amount,
            include: true,
          },
        ],
      };
      writeForm(business, expense);
      // The report skips the approval steps and keeps the bill's number as its tie to the books.
      // The return below keeps it from being stored as a bill as well.
      Object.assign(expense, { status: 'approved', qbo_bill_id: number });
      return;
    }
    // The importer is the approver, and the bill needs no approval before it can be paid.
    business.bills.push({
      ...record,
      number,
      qbo_bill_id: number,
      supplier_id: vendor.id,
      status: 'Ready to Pay',
      approver: by,
      description,
      activity: [],
      created_at: new Date().toISOString(),
      due_date: day(30),
      lines: [{ id: business.nextId(), description, amount }],
    });
    linkedOf(business).add(`bills ${record.id}`);
  });
