/*
 * Checks the filtering, sorting and status report of the invoice list against small made-up
 * invoices. The filter cases and the report totals share ROWS, so a change to one of its amounts,
 * balances or dates shifts the expected ids and sums of several cases. Orders are compared as ids
 * joined by spaces, which keeps a failure readable. The download case replaces the global fetch
 * and reads the request body that was about to go out.
 */
import { expect, it, vi } from 'vitest';
import { type DateRange, emptyDateFilters, presetRange } from '../../kit/list/filters/date-range';
import { localToday } from '../../lib/formats/now';
import type { InvoiceStatus, PlatformInvoice } from '../../state/invoice';
import { filterInvoices, INVOICE_STATUS_FILTERS, type InvoiceFilters, sortInvoices } from './invoice-filters';
import {
  countedInvoices,
  downloadStatusReport,
  type InvoiceReportFilters,
  intervalOf,
  scheduledFilters,
} from './report-api';
import { reportSummary } from './report-summary';

/**
 * The given fields are spread last, so they win over the defaults. Status and balance have no
 * default, so a case that depends on them must set them.
 */
const invoice = (id: string, fields: Partial<PlatformInvoice>): PlatformInvoice => ({
  id,
  number: '',
  companyId: '',
  companyName: 'Acme',
  workId: '',
  workName: '—',
  amount: 100,
  dueDate: '—',
  lastActivity: '',
  paymentTerms: '',
  ...fields,
});
const ANY = { from: '', to: '' };
const idsOf = (rows: PlatformInvoice[]) => rows.map(({ id }) => id).join(' ');

const ALL: InvoiceFilters = { statuses: [], clients: [], dates: emptyDateFilters(), search: '' };
/**
 * "clearing" is Sent with a payment under way, so it belongs under Processing and not Sent. "paid"
 * carries the same flag to prove that the Paid status outweighs it. The company name of "review"
 * is a single space, which has to be found as "(Blank)".
 */
const ROWS = [
  invoice('review', { status: 'In review', companyName: ' ' }),
  invoice('sent', { status: 'Sent', dueDate: '2026-03-09', sentDate: '2026-02-07', balance: 40, owner: 'Ilse' }),
  invoice('clearing', { status: 'Sent', dueDate: '2026-03-10', balance: 100, paymentProcessing: true }),
  invoice('paid', { status: 'Paid', dueDate: '2026-01-01', balance: 0, paymentProcessing: true }),
  invoice('void', { status: 'Void', dueDate: '2026-01-02', balance: 0 }),
];

// The last day of a range counts: "sent", due on 2026-03-09, passes, while "clearing", due a day
// later, does not. "review" has a dash for its due date and drops out of a due range. The search
// has spaces around it and another case than the owner "Ilse", and still finds that row.
it.each<[Partial<InvoiceFilters>, string]>([
  [{ statuses: ['Sent'] }, 'sent'],
  [{ statuses: ['Processing'] }, 'clearing'],
  [{ statuses: ['Draft', 'Paid'] }, 'review paid'],
  [{ clients: ['(Blank)'] }, 'review'],
  [{ search: ' ilse ' }, 'sent'],
  [{ dates: { ...emptyDateFilters(), due: { from: '', to: '2026-03-09' } } }, 'sent paid void'],
  [{ dates: { ...emptyDateFilters(), document: { from: '2026-02-01', to: '2026-02-28' } } }, 'sent'],
])('the filters %j leave %s', (filters, ids) => {
  expect(idsOf(filterInvoices(ROWS, { ...ALL, ...filters }))).toBe(ids);
});

it.each<InvoiceStatus>([
  'Draft',
  'Scheduled',
  'In review',
  'Changes requested',
  'Rejected',
  'Approved',
  'Sent',
  'Partially Paid',
  'Paid',
  'Void',
  'Closed',
])('an invoice with the status "%s" is found under one filter', (status) => {
  const rows = [invoice('one', { status })];
  // Tries each filter alone on the one row. Two hits would show the invoice under two filters, and
  // none would hide it as soon as any status is chosen.
  const finding = INVOICE_STATUS_FILTERS.filter((one) => filterInvoices(rows, { ...ALL, statuses: [one] }).length > 0);
  expect(finding).toHaveLength(1);
});

// "loose" comes first because its empty workId sorts before "live-1". Within "live-1", schedule 4
// goes before 5, and "unplaced" ends schedule 4 because it has no position. "other" is last
// although its schedule is 3, since the work is compared before the schedule.
it('drafts alone stand in billing order, whichever way the due date is sorted', () => {
  const drafts = [
    invoice('unplaced', { workId: 'live-1', billingScheduleId: 4, dueDate: '2026-01-03' }),
    invoice('second', { workId: 'live-1', billingScheduleId: 4, billingEventPosition: 1, dueDate: '2026-01-02' }),
    invoice('loose', {}),
    invoice('first', { workId: 'live-1', billingScheduleId: 4, billingEventPosition: 0, dueDate: '2026-01-01' }),
    invoice('other', { workId: 'live-2', billingScheduleId: 3, billingEventPosition: 0, dueDate: '2026-01-05' }),
    invoice('later', { workId: 'live-1', billingScheduleId: 5, billingEventPosition: 0, dueDate: '2026-01-04' }),
  ];
  const columns = [{ key: 'due', label: 'Due', value: ({ dueDate }: PlatformInvoice) => dueDate }];
  for (const dir of ['asc', 'desc'] as const) {
    expect(idsOf(sortInvoices(drafts, { key: 'due', dir }, ['Draft'], columns))).toBe(
      'loose first second unplaced later other',
    );
  }
  // A second status ends the special order, so the rows follow their due dates, with the dash of
  // "loose" last.
  expect(idsOf(sortInvoices(drafts, { key: 'due', dir: 'asc' }, ['Draft', 'Sent'], columns))).toBe(
    'first second unplaced later other loose',
  );
});

// Billed is 100 + 100 + 100 + 50 = 350, without "review" and "void". Outstanding is 40 + 100 + 50
// = 190. Only "sent" is overdue, because "clearing" is due on the very day of the report.
// Confirmed is the 60 already paid on "sent" plus the 100 of "paid".
it('the report counts an open invoice as overdue after its due date, and a part payment as confirmed', () => {
  const unsent = invoice('unsent', { status: 'Approved', isIssued: true, amount: 50, dueDate: '2026-03-12' });
  expect(
    reportSummary([...ROWS, unsent], '2026-03-10').map(({ label, amount, detail }) => [label, amount, detail]),
  ).toEqual([
    ['Total billed', 350, '4 invoices'],
    ['Outstanding', 190, 'Issued and unpaid'],
    ['Overdue', 40, '1 past due'],
    ['Confirmed payments', 160, 'Payments recorded'],
  ]);
});

it('a downloaded report has no last invoice date where that is today, but keeps all other ends', async () => {
  // The unused parameters give the mock its argument types, so that the body can be read from its
  // last call.
  const fetch = vi.fn(async (_: string, _ask: RequestInit) => new Response(null, { status: 500 }));
  vi.stubGlobal('fetch', fetch);
  const filtersSent = async (due: DateRange, document: DateRange) => {
    const filters = { ...ALL, dates: { due, document } };
    // The status 500 makes the download reject before a file is saved on the device. By then the
    // request has been recorded, which is all that this case needs.
    await expect(downloadStatusReport('xlsx', filters, async () => 'token')).rejects.toThrow();
    return JSON.parse(`${fetch.mock.lastCall?.[1].body}`).filters;
  };
  const untilToday = { from: '2026-01-05', to: localToday() };
  const lastMonth = presetRange('last_month') ?? ANY;
  // Keys that are undefined vanish in JSON.stringify, so the missing document_to shows that it was
  // dropped. The due range also ends today but keeps its end, because only the document range is
  // treated this way.
  expect(await filtersSent(untilToday, untilToday)).toEqual({
    statuses: [],
    clients: [],
    due_from: '2026-01-05',
    due_to: localToday(),
    document_from: '2026-01-05',
  });
  expect(await filtersSent(ANY, lastMonth)).toMatchObject({ document_to: lastMonth.to });
  vi.unstubAllGlobals();
});

// A preset loses its end so that later reports go on to count new invoices, while days picked by
// hand keep theirs. With no range at all the text is empty.
it.each<[string, DateRange, Partial<InvoiceReportFilters>, string]>([
  ['a preset', presetRange('last_month') ?? ANY, { document_to: undefined }, '^Counts invoices from .* on\\.$'],
  ['days', { from: '2026-01-05', to: '2026-01-09' }, { document_to: '2026-01-09' }, 'from Jan 5, 2026 to Jan 9, 2026'],
  ['no day', ANY, { document_from: undefined }, '^$'],
])('an automatic report of %s says which invoices it counts', (_, document, expected, text) => {
  const chosen: Omit<InvoiceFilters, 'dates'> = { statuses: ['Sent'], clients: ['Acme'], search: 'logo' };
  const filters = scheduledFilters({ ...chosen, dates: { due: ANY, document } });
  expect(filters).toMatchObject({ ...chosen, ...expected });
  expect(countedInvoices(filters)).toMatch(new RegExp(text));
});

it('an automatic report names the days on which its invoices are due', () => {
  const document = { from: '2026-09-27', to: '' };
  const counted = (due: DateRange) => countedInvoices(scheduledFilters({ ...ALL, dates: { document, due } }));
  expect(counted({ from: '', to: '2026-12-31' })).toBe('Counts invoices from Sep 27, 2026 on, due to Dec 31, 2026.');
  expect(counted({ from: '2026-10-01', to: '' })).toMatch(/, due from Oct 1, 2026 on\.$/);
});

// With 3200 billed and a balance of -50, the customer has paid 3250. Nothing is outstanding, and
// the extra 50 must not raise the total billed.
it('the report bills what an invoice asks for, also when the customer has paid more', () => {
  const overpaid = invoice('overpaid', { status: 'Paid', amount: 3200, balance: -50 });
  expect(reportSummary([overpaid], '2026-03-10').map(({ amount }) => amount)).toEqual([3200, 0, 0, 3250]);
});

it('the interval of a schedule stays within what the server takes', () => {
  // 500 and -5 are pulled to the nearest limit. 0 and undefined both count as not given and become
  // 30, and 7.4 is rounded to 7.
  expect([500, -5, 0, undefined, 7.4].map((days) => intervalOf(days))).toEqual([365, 1, 30, 30, 7]);
});
