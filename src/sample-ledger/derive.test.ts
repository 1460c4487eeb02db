import { expect, it } from 'vitest';
import type { PlatformInvoice } from '../state/invoice';
import type { ArCase, ArDoc, ArLedger, InvoiceLine } from '../state/ledger';
import { PLATFORM_SEED } from '../state/sample/seed';
import { deriveReceivables } from './derive';
import { agingBucket, invoiceTotal, newArDoc, openBalance } from './ledger';
import { SAMPLE_LEDGER } from './sample-ledger';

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

type Receipt = { amount: number; status?: 'confirmed' | 'pending'; reversed?: boolean };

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

const credit = (amount: number, applied: boolean) => ({
  id: 'c',
  invoiceId: 'inv-1',
  lineId: 'l',
  amount,
  reason: '',
  status: 'pending' as const,
  applied,
});

it.each<[string, Partial<ArDoc>, Receipt[], number, number]>([
  ['a draft owes its total whatever was paid', { docStatus: 'draft' }, [{ amount: 4000 }], 0, 9200],
  ['credits and receipts count once issued', {}, [{ amount: 4000 }], 200, 5000],
  [
    'pending and reversed receipts do not count',
    {},
    [
      { amount: 1, status: 'pending' },
      { amount: 2, reversed: true },
    ],
    0,
    9200,
  ],
  ['more than the total leaves nothing', {}, [{ amount: 9000 }, { amount: 900 }], 0, 0],
])('%s', (_, fields, receipts, credited, balance) => {
  const doc = invoice(fields);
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
  expect(agingBucket(invoice({ dueDate }), 0)).toBe('Not due');
  expect(agingBucket(invoice({ dueDate, closure: 'closed' }), 1)).toBe('Not due');
});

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
const failedSync = { closure: 'closed', sync: 'failed' } as const;

it.each<[string, Partial<ArDoc>, Receipt[], ArCase[], string | undefined]>([
  ['Needs Invoice', { docStatus: 'opportunity' }, [], [], undefined],
  ['In review', { docStatus: 'in_review', ...late }, [], [], undefined],
  ['Void', { docStatus: 'voided', ...late }, [], [], undefined],
  ['Sent', {}, [], [], undefined],
  ['Due Soon', { dueDate: 'Sep 25' }, [], [], undefined],
  ['Overdue', late, [], [], 'ar:inv-1:due'],
  ['Overdue', { ...late, collection: 'paused' }, [], [], undefined],
  ['Overdue', late, [], [dispute], 'ar:inv-1:case'],
  ['Overdue', late, [], [{ ...dispute, status: 'resolved' }], 'ar:inv-1:due'],
  ['Partially Paid', late, [{ amount: 200 }], [], 'ar:inv-1:due'],
  ['Closed', late, [{ amount: 9200 }], [], undefined],
  ['Closed', { ...late, ...failedSync }, [], [dispute], 'ar:inv-1:sync'],
  ['Closed', { ...late, closure: 'closed' }, [], [dispute], undefined],
])('shows %s for %j after receipts %j', (status, fields, receipts, cases, item) => {
  const ar = ledger(invoice(fields), receipts, { cases });
  const { invoices, attention } = deriveReceivables({ ...PLATFORM_SEED, attention: [], invoices: [row], ar });
  expect(invoices[0]?.status).toBe(status);
  expect(attention.map(({ id }) => id)).toEqual(item ? [item] : []);
});

it('rewrites the rows of its documents only, and puts new attention items before the others', () => {
  const foreign = { ...row, id: 'other' };
  const [first, ...rest] = PLATFORM_SEED.attention;
  const stale = first ? [{ ...first, id: 'ar:gone:due' }] : [];
  const ar = { ...ledger(invoice({ ...late, customerPo: 'PO-900' })), profiles: [] };
  const { invoices, attention } = deriveReceivables({
    ...PLATFORM_SEED,
    invoices: [foreign, row],
    attention: [...stale, ...rest],
    ar: { ...ar, docs: [...ar.docs, invoice({ invoiceId: 'without-a-row' })] },
  });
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
  expect(attention.slice(1)).toEqual(rest);
});
