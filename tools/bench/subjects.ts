// What the bench measures. A new page, section, list, interaction or screen is one more entry here.
import type { Page } from '@playwright/test';
import type { ContentPage } from './content-page.ts';
import type { Interaction } from './interaction.ts';
import type { Opening } from './left-behind.ts';
import { billLink, reviewLink, signingLink } from './links.ts';
import { companyList, invoiceList, type List } from './lists.ts';
import { type FormStep, opens } from './many-companies.ts';
import type { FirstView, Section } from './sizes.ts';

/**
 * These selectors must stay plain CSS. `sectionScript` hands a section's `view` to
 * `document.querySelector` inside the page, which throws on Playwright's own syntax, such as
 * `text=`.
 */
const TASK_ROW = 'section[aria-label="Priority tasks"] tbody tr';
/**
 * Rows with `aria-hidden` are left out, or `first` below could pick one of them instead of a row
 * with a company.
 */
const COMPANY_ROW = 'table[aria-label="Companies"] tbody tr:not([aria-hidden])';
const INVOICE_ROW = 'table[aria-label="Invoices"] tbody tr:not([aria-hidden])';
const DOCUMENT_ROW = 'table[aria-label="Documents"] tbody tr';
const PROJECT_ROW = 'table[aria-label="Projects"] tbody tr';
const BILL_ROW = 'table[aria-label="Bills"] tbody tr';
const EXPENSE_ROW = 'table[aria-label="Expense reports"] tbody tr';
const CONVERSATION = '[aria-label="Conversations"] li';
const SETTINGS_NAV = 'nav[aria-label="Settings sections"]';
/**
 * The starting address for interactions whose opener is found by `moneyLink`, which the home need
 * not show.
 */
const BILLS = '/app/money/?section=bills';

/**
 * Returns a function because the entries below are made before any page exists. `exact` keeps a
 * name from matching a longer one that contains it.
 */
const sidebarLink = (name: string) => (page: Page) =>
  page.getByRole('complementary').getByRole('link', { name, exact: true });
// The link's name ends with the count of unread messages.
const chatLink = (page: Page) => page.getByRole('complementary').getByRole('link', { name: /^Chat/ });
/**
 * Playwright refuses to act on a locator that matches several elements, so a selector for rows has
 * to be narrowed to one.
 */
const first = (selector: string) => (page: Page) => page.locator(selector).first();
/**
 * Looks for a button inside the main area, so it can't hit a link of the sidebar.
 */
const moneyLink = (name: string) => (page: Page) => page.getByRole('main').getByRole('button', { name, exact: true });
const companies = first(COMPANY_ROW);
const invoices = first(INVOICE_ROW);
const firstCompany = (page: Page) => companies(page).getByRole('button').first();
const commentField = (page: Page) => page.getByRole('textbox', { name: 'New comment' });
const details = (page: Page) => page.getByRole('tablist', { name: 'Details' });
const bell = (page: Page) => page.getByRole('complementary').getByRole('button', { name: 'Notifications' });
/**
 * Found by its label while no owner is chosen. Once an owner is picked, the label may no longer
 * match, so an interaction must leave the filter at "All".
 */
const ownerFilter = (page: Page) => page.getByRole('button', { name: 'Owner: All' });
const dialog = (page: Page) => page.getByRole('dialog');
const pressEscape = (page: Page) => page.keyboard.press('Escape');
const goBack = (page: Page) => page.goBack();

/** Their names stand in tools/first-load/pages.ts too, which has the budgets for script. */
export const PAGES: FirstView[] = [
  { name: 'sign-in', as: 'visitor', path: '/login/', view: 'input[type=password]' },
  { name: 'home', as: 'member', path: '/app/', view: TASK_ROW, roundTrips: 5 },
  { name: 'signing, its frame', as: 'visitor', path: signingLink, view: 'main h1' },
  { name: 'signing, with its body', as: 'visitor', path: signingLink, view: '[data-field-id]', roundTrips: 3 },
  { name: 'review, with its body', as: 'visitor', path: reviewLink, view: 'main h1', roundTrips: 3 },
  { name: 'bill, with its body', as: 'visitor', path: billLink, view: 'main form', roundTrips: 3 },
];

export const CONTENT_PAGES: ContentPage[] = [
  { name: 'an article', path: '/solutions/contract-to-invoice/' },
  { name: 'the landing page', path: '/' },
  { name: 'a legal document', path: '/legal/terms/' },
  { name: 'the prices', path: '/pricing/' },
  { name: 'the features', path: '/product/features/' },
];

/**
 * `view` must not match anything on the home or on the screen that `via` opens. The observer in
 * `sizes.ts` marks the first match and then stops, and script requested after that mark is not
 * counted. If the home already matched, the total would be 0 kB. For Expenses and Vendors, the
 * script of the bills screen counts too, because the timings are cleared before `via` is pressed.
 */
export const SECTIONS: Section[] = [
  { name: 'Clients', opener: sidebarLink('Clients'), view: COMPANY_ROW },
  { name: 'Documents', opener: sidebarLink('Documents'), view: DOCUMENT_ROW },
  { name: 'Money', opener: sidebarLink('Receivables'), view: INVOICE_ROW },
  { name: 'Settings', opener: sidebarLink('Settings'), view: SETTINGS_NAV },
  { name: 'Projects', opener: sidebarLink('Projects'), view: PROJECT_ROW },
  { name: 'Bills', opener: sidebarLink('Payables'), view: BILL_ROW },
  { name: 'Expenses', via: sidebarLink('Payables'), opener: moneyLink('Expenses'), view: EXPENSE_ROW },
  { name: 'Vendors', via: sidebarLink('Payables'), opener: moneyLink('Vendors'), view: COMPANY_ROW },
  { name: 'Chat', opener: chatLink, view: CONVERSATION },
];

/**
 * What the two lists don't state here comes from the spread objects. They stand last, so a field
 * of theirs would replace one of the same name written before them.
 */
export const LISTS: List[] = [
  {
    name: 'companies',
    path: '/app/companies/?ctype=vendors',
    opener: sidebarLink('Clients'),
    row: COMPANY_ROW,
    ...companyList,
  },
  { name: 'invoices', path: '/app/money/', opener: sidebarLink('Receivables'), row: INVOICE_ROW, ...invoiceList },
];

/**
 * Takes a selector and turns it into a locator for the first match. Since `close` goes back in the
 * history, the opener has to add an entry to it; an entry that differs overrides `close` after the
 * spread. The path must be a screen that shows the opener and not yet the view: "Today" starts
 * from the companies because the home already shows the tasks.
 */
const section = (name: string, opener: Interaction['opener'], view: string, path = '/app/'): Interaction => ({
  kind: 'section',
  name,
  path,
  opener,
  shown: first(view),
  close: goBack,
});

/**
 * Takes `shown` as a function, not as a selector, because the comment field and the details are
 * found by role and name.
 */
const record = (
  name: string,
  path: string,
  opener: Interaction['opener'],
  shown: Interaction['shown'],
): Interaction => ({
  kind: 'record',
  name,
  path,
  opener,
  shown,
  close: goBack,
});

/**
 * Each opener has to be present at its `path` without any step before it, as there is no `via`
 * here. That is why Expenses and Vendors start from the bills.
 */
export const INTERACTIONS: Interaction[] = [
  {
    kind: 'menu',
    name: 'the owner filter',
    path: '/app/companies/',
    opener: ownerFilter,
    shown: (page) => page.getByRole('menu'),
    close: pressEscape,
  },
  record('a company', '/app/companies/', firstCompany, commentField),
  record('an invoice', '/app/money/', first(`${INVOICE_ROW} td:has(> [title])`), details),
  record('a project', '/app/work/', first(`${PROJECT_ROW} th button`), commentField),
  record('a bill', BILLS, first(`${BILL_ROW} td.text-right`), details),
  section('Money', sidebarLink('Receivables'), INVOICE_ROW),
  section('Bills', sidebarLink('Payables'), BILL_ROW),
  section('Expenses', moneyLink('Expenses'), EXPENSE_ROW, BILLS),
  // The vendors share the address of the bills, so Back would leave Money.
  {
    ...section('Vendors', moneyLink('Vendors'), COMPANY_ROW, BILLS),
    // Stands after the spread, so that it replaces the `goBack` that `section` has set.
    close: (page) => moneyLink('Bills')(page).click(),
  },
  section('Clients', sidebarLink('Clients'), COMPANY_ROW),
  section('Projects', sidebarLink('Projects'), PROJECT_ROW),
  section('Documents', sidebarLink('Documents'), DOCUMENT_ROW),
  section('Chat', chatLink, CONVERSATION),
  section('Settings', sidebarLink('Settings'), SETTINGS_NAV),
  section('Today', sidebarLink('Today'), TASK_ROW, '/app/companies/'),
];

/**
 * A name given as a string also matches longer names that contain it, so `first` settles on one
 * button.
 */
const newInvoice = (page: Page) => page.getByRole('button', { name: 'New invoice' }).first();
const newProject = (page: Page) => page.getByRole('button', { name: 'New project' }).first();
const option = (page: Page) => page.getByRole('option').first();

/** What is done in a form that offers all companies must cost as little for a large customer as for a small one. */
export const FORM_STEPS: FormStep[] = [
  {
    name: 'the customers of an invoice',
    path: '/app/money/',
    // The click resolves before the form is ready. The wait lasts until "Save draft" can be
    // pressed, since `disabled: false` matches only an enabled button.
    async prepare(page) {
      await newInvoice(page).click();
      await page.getByRole('button', { name: 'Save draft', disabled: false }).waitFor();
    },
    take: opens((page) => page.getByRole('button', { name: 'Customer *' }), option),
  },
  { name: 'New project', path: '/app/work/', take: opens(newProject, dialog) },
  {
    name: 'the clients of a new project',
    path: '/app/work/',
    prepare: (page) => newProject(page).click(),
    take: opens((page) => page.getByRole('button', { name: 'Primary client' }), option),
  },
  {
    name: 'a key in the title of a new project',
    path: '/app/work/',
    // A key goes to whatever has the focus, so the title must have it before `take` runs. `focus`
    // also waits for the field to appear.
    async prepare(page) {
      await newProject(page).click();
      await page.getByLabel('Title', { exact: true }).focus();
    },
    // There is no control to hover over and nothing to wait for: `timeKey` returns the main
    // thread's work from the press until the page rests again.
    take: (_, { timeKey }) => timeKey('a'),
  },
];

/**
 * Here `open` performs the whole action itself, so it can take several steps. `close` has to lead
 * back to where `open` finds its control again.
 */
export const OPENINGS: Opening[] = [
  {
    name: 'the invoices',
    path: '/app/',
    open: (page) => sidebarLink('Receivables')(page).click(),
    shown: invoices,
    close: goBack,
  },
  {
    name: 'the clients',
    path: '/app/',
    open: (page) => sidebarLink('Clients')(page).click(),
    shown: companies,
    close: goBack,
  },
  {
    name: "a company's page",
    path: '/app/companies/',
    open: (page) => firstCompany(page).click(),
    shown: commentField,
    close: goBack,
  },
  {
    name: 'the search',
    path: '/app/',
    // `fill` waits for the search field and replaces its text, so a query left from an earlier
    // opening doesn't grow to "aa".
    async open(page) {
      await page.keyboard.press('Control+k');
      await page.getByRole('combobox', { name: 'Search' }).fill('a');
    },
    // Waits for a result rather than for the search field, so the opening includes finding
    // something.
    shown: (page) => page.getByRole('option').first(),
    close: pressEscape,
  },
  { name: 'the notifications', path: '/app/', open: (page) => bell(page).click(), shown: dialog, close: pressEscape },
];

/** The files in which the bench changes a line: one that most chunks import, and one screen. Each costs a build. */
export const CHANGED_FILES = ['src/lib/requests/api.ts', 'src/company-screens/CompanyList.tsx'];
