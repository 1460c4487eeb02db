/*
 * Tests the ledger's sums and aging, and then what deriveReceivables makes of them. Small builders
 * supply a line, an invoice, a ledger and a row, and each test overrides only the fields it is
 * about. Most expectations rest on the same invoice total of 9200. The tables go from the single
 * calculations up to row status and attention items, and the last test covers how several rows and
 * items are merged.
 */
import { expect, it } from 'vitest';
import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';
import type { ArCase, ArDoc, ArLedger, InvoiceLine } from '../state/ledger';
import { PLATFORM_SEED } from '../state/sample/seed';
import { deriveReceivables } from './derive';
import { agingBucket, invoiceTotal, newArDoc, openBalance } from './ledger';
import { SAMPLE_LEDGER } from './sample-ledger';

/**
 * Price, discount and tax are 0 by default, so a total contains only what a test puts in.
 */
const line = (fields: Partial<InvoiceLine>): InvoiceLine => ({
  id: 'l',
  sourceLineId: '',
  sku: 'SK-26',
  customerSku: '',
  description: 'Kit',
  variant: '',
  unit: 'ea',
  packSize: 1,
  orderedQty: 0,
  deliveredQty: 0,
  qty: 1,
  unitPrice: 0,
  discountPct: 0,
  taxPct: 0,
  ...fields,
});

/**
 * One line of 40 at 230 makes the total of 9200. Fields not set here, such as the currency and the
 * terms, come from newArDoc.
 */
const invoice = (fields: Partial<ArDoc> = {}): ArDoc =>
  newArDoc({
    invoiceId: 'inv-1',
    companyId: 'co-orvik',
    workId: 'w-orvik-ar',
    draftRef: 'DRAFT-1',
    issuedNumber: 'INV-1',
    docStatus: 'issued',
    lines: [line({ qty: 40, unitPrice: 230 })],
    ...fields,
  });

/**
 * The number, amount, due date and order differ from the document's on purpose, so a value that
 * wasn't rewritten shows up in a comparison.
 */
const row: PlatformInvoice = {
  id: 'inv-1',
  number: 'old',
  companyId: 'co-orvik',
  companyName: 'Orvik North America',
  workId: 'w-orvik-ar',
  workName: 'Spring Swag',
  amount: 1,
  dueDate: '—',
  lastActivity: 'Draft started',
  paymentTerms: '',
  relatedPo: 'PO-OLD',
};

/**
 * Each receipt becomes a payment and an allocation of its full amount to the invoice.
 */
type Receipt = { amount: number; status?: 'confirmed' | 'pending'; reversed?: boolean };

/**
 * Payment and allocation are tied by their position: the first receipt gives pay-0 and an
 * allocation that names pay-0. `fields` comes last, so a test can replace any of the lists.
 */
const ledger = (doc: ArDoc, receipts: Receipt[] = [], fields: Partial<ArLedger> = {}): ArLedger => ({
  ...SAMPLE_LEDGER,
  docs: [doc],
  payments: receipts.map(({ amount, status = 'confirmed' }, index) => ({
    id: `pay-${index}`,
    companyId: doc.companyId,
    amount,
    currency: 'USD',
    date: 'Sep 19',
    method: 'ACH',
    reference: '',
    evidence: '',
    status,
    simulated: true,
  })),
  allocations: receipts.map(({ amount, reversed = false }, index) => ({
    id: `part-${index}`,
    paymentId: `pay-${index}`,
    invoiceId: doc.invoiceId,
    amount,
    reversed,
  })),
  ...fields,
});

// Row one: 3 × 10 less 10% is 27, and 8.25% tax makes 29.2275, rounded to 29.23. In row two the
// line's own amount of 100 wins over 7 × 50. The next two catch binary fractions: 1.005 is stored
// slightly too low to round up by itself, and 0.1 + 0.2 isn't exactly 0.3.
it.each([
  [[{ qty: 3, unitPrice: 10, discountPct: 10, taxPct: 8.25 }], 29.23],
  [[{ qty: 7, unitPrice: 50, amount: 100, taxPct: 10 }], 110],
  [[{ qty: 1, unitPrice: 1.005 }], 1.01],
  [
    [
      { qty: 1, unitPrice: 0.1 },
      { qty: 1, unitPrice: 0.2 },
    ],
    0.3,
  ],
  [[], 0],
])('totals %j', (lines, total) => {
  expect(invoiceTotal(invoice({ lines: lines.map(line) }))).toBe(total);
});

/**
 * The status is pending even for an applied credit, so these tests show that the balance goes by
 * `applied` alone.
 */
const credit = (amount: number, applied: boolean) => ({
  id: 'c',
  invoiceId: 'inv-1',
  lineId: 'l',
  amount,
  reason: '',
  status: 'pending' as const,
  applied,
});

type Balanced = { rule: string; doc?: Partial<ArDoc>; receipts: Receipt[]; credited?: number; balance: number };
// The second row is 9200 − 4000 − 200 = 5000. In the last, receipts of 9900 exceed the total, and
// the balance stops at 0 instead of going to −700.
it.each<Balanced>([
  {
    rule: 'a draft owes its total whatever was paid',
    doc: { docStatus: 'draft' },
    receipts: [{ amount: 4000 }],
    balance: 9200,
  },
  {
    rule: 'credits and receipts count once issued',
    receipts: [{ amount: 4000 }],
    credited: 200,
    balance: 5000,
  },
  {
    rule: 'pending and reversed receipts do not count',
    receipts: [
      { amount: 1, status: 'pending' },
      { amount: 2, reversed: true },
    ],
    balance: 9200,
  },
  {
    rule: 'more than the total leaves nothing',
    receipts: [{ amount: 9000 }, { amount: 900 }],
    balance: 0,
  },
])('$rule', ({ doc: fields, receipts, credited = 0, balance }) => {
  const doc = invoice(fields);
  // Every row also has an unapplied credit of 50. If it counted, the 5000 would come out as 4950.
  const credits = [credit(credited, true), credit(50, false)];
  expect(openBalance(ledger(doc, receipts, { credits }), doc)).toBe(balance);
});

it.each([
  ['Aug 30', 'Overdue'],
  ['Sep 6, 2026', 'Overdue'],
  ['Sep 2', 'Due soon'],
  ['Sep 25, 2026', 'Due soon'],
  ['Sep 3', 'Not due'],
  ['Sep 16', 'Not due'],
  ['Oct 18', 'Not due'],
])('%s is %s', (dueDate, bucket) => {
  expect(agingBucket(invoice({ dueDate }), 1)).toBe(bucket);
  // A due date matters only while money is owed on an open invoice. Without a balance, or once
  // closed, even a past date is not due.
  expect(agingBucket(invoice({ dueDate }), 0)).toBe('Not due');
  expect(agingBucket(invoice({ dueDate, closure: 'closed' }), 1)).toBe('Not due');
});

/**
 * The amount matches the summary: ten of the 40 kits at 230 each.
 */
const dispute: ArCase = {
  id: 'case-1',
  invoiceId: 'inv-1',
  kind: 'dispute',
  status: 'open',
  hold: true,
  owner: 'Dara Linwood',
  reviewDate: 'Sep 22',
  summary: 'Ten kits arrived damaged.',
  evidence: '',
  lineIds: [],
  amount: 2300,
};
const late = { dueDate: 'Sep 6' };
/**
 * `as const` keeps the literal types; as plain strings, the values wouldn't fit the document's
 * fields.
 */
const failedSync = { closure: 'closed', sync: 'failed' } as const;

type Derived = {
  doc: Partial<ArDoc>;
  /** What has been paid of its 9200. */
  paid?: number;
  filed?: ArCase;
  status: InvoiceStatus;
  /** The id of the item that asks for attention, if one does. */
  item?: string;
};
// Status and attention item are decided apart. A pause leaves the late invoice Overdue but takes
// its item away, and an open dispute swaps the due item for a case item. A payment of 200 hides
// the lateness in the status, not in the item. After closing, only a failed sync still asks for
// attention, even with a dispute on file.
it.each<Derived>([
  { doc: { docStatus: 'opportunity' }, status: 'Needs Invoice' },
  { doc: { docStatus: 'in_review', ...late }, status: 'In review' },
  { doc: { docStatus: 'voided', ...late }, status: 'Void' },
  { doc: {}, status: 'Sent' },
  { doc: { dueDate: 'Sep 25' }, status: 'Due Soon' },
  { doc: late, status: 'Overdue', item: 'ar:inv-1:due' },
  { doc: { ...late, collection: 'paused' }, status: 'Overdue' },
  { doc: late, filed: dispute, status: 'Overdue', item: 'ar:inv-1:case' },
  { doc: late, filed: { ...dispute, status: 'resolved' }, status: 'Overdue', item: 'ar:inv-1:due' },
  { doc: late, paid: 200, status: 'Partially Paid', item: 'ar:inv-1:due' },
  { doc: late, paid: 9200, status: 'Closed' },
  { doc: { ...late, ...failedSync }, filed: dispute, status: 'Closed', item: 'ar:inv-1:sync' },
  { doc: { ...late, closure: 'closed' }, filed: dispute, status: 'Closed' },
])('shows $status and the item $item for $doc', ({ doc, paid, filed, status, item }) => {
  const receipts = paid ? [{ amount: paid }] : [];
  // The cases are replaced even when none is filed, so that those of the sample ledger can't get
  // in.
  const ar = ledger(invoice(doc), receipts, { cases: filed ? [filed] : [] });
  const { invoices, attention } = deriveReceivables({ ...PLATFORM_SEED, attention: [], invoices: [row], ar });
  expect(invoices[0]?.status).toBe(status);
  // A row without an item expects an empty list, so an unwanted item fails the test as well.
  expect(attention.map(({ id }) => id)).toEqual(item ? [item] : []);
});

it('rewrites the rows of its documents only, and puts new attention items before the others', () => {
  const foreign = { ...row, id: 'other' };
  const [first, ...rest] = PLATFORM_SEED.attention;
  // Looks like the ledger's own item from an earlier run, for an invoice that no longer exists. It
  // must disappear from the result.
  const stale = first ? [{ ...first, id: 'ar:gone:due' }] : [];
  // Without profiles, the owner named in the expected event is the one arOwner gives for a
  // customer who has none.
  const ar = { ...ledger(invoice({ ...late, customerPo: 'PO-900' })), profiles: [] };
  const { invoices, attention } = deriveReceivables({
    ...PLATFORM_SEED,
    invoices: [foreign, row],
    attention: [...stale, ...rest],
    ar: { ...ar, docs: [...ar.docs, invoice({ invoiceId: 'without-a-row' })] },
  });
  // The foreign row returns unchanged, and the document without a row adds none. The last activity
  // stays the row's own, because the document has no activity yet.
  expect(invoices).toEqual([
    foreign,
    {
      ...row,
      number: 'INV-1',
      amount: 9200,
      currency: 'USD',
      dueDate: 'Sep 6',
      paymentTerms: 'Net 30',
      status: 'Overdue',
      relatedPo: 'PO-900',
    },
  ]);
  expect(attention[0]).toMatchObject({
    event: 'INV-1 overdue · $9,200 · Nadia Verholt',
    workName: 'Spring Swag',
    companyName: 'Orvik North America',
  });
  // The other items keep their order behind the new one.
  expect(attention.slice(1)).toEqual(rest);
});
