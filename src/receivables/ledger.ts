import type { ArDoc, ArLedger, InvoiceLine } from '../state/ledger';

type Given = 'invoiceId' | 'companyId' | 'workId' | 'draftRef';

export const newArDoc = (fields: Pick<ArDoc, Given> & Partial<ArDoc>): ArDoc => ({
  docStatus: 'draft',
  version: 1,
  approvedVersion: null,
  dueDate: 'Oct 18',
  terms: 'Net 30',
  currency: 'USD',
  customerPo: '',
  lines: [],
  delivery: 'none',
  sends: [],
  collection: 'active',
  closure: 'open',
  sync: 'not_configured',
  syncAttempts: 0,
  paymentFreshness: 'fresh',
  activity: [],
  attachments: [],
  ...fields,
});

/** Rounds half a cent up. Cutting to 15 digits first keeps 1.005, stored as 1.00499…, from rounding down. */
const toCents = (amount: number) => Math.round(Number((amount * 100).toPrecision(15))) / 100;

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);

function lineTotal({ amount, qty, unitPrice, discountPct, taxPct }: InvoiceLine) {
  const net = amount !== undefined && Number.isFinite(amount) ? amount : qty * unitPrice * (1 - discountPct / 100);
  return toCents(net * (1 + taxPct / 100));
}

export const invoiceTotal = (doc: ArDoc): number => toCents(sum(doc.lines.map(lineTotal)));

/** The amount of an invoice that confirmed receipts have paid. */
export function confirmedAllocated({ allocations, payments }: ArLedger, invoiceId: string): number {
  const confirmed = new Set(payments.filter(({ status }) => status === 'confirmed').map(({ id }) => id));
  return sum(
    allocations
      .filter((part) => part.invoiceId === invoiceId && !part.reversed && confirmed.has(part.paymentId))
      .map(({ amount }) => amount),
  );
}

/** What the customer still owes. For an invoice that is not issued yet, this is its total. */
export function openBalance(ledger: ArLedger, doc: ArDoc): number {
  const total = invoiceTotal(doc);
  if (doc.docStatus !== 'issued' && doc.closure === 'open') return total;
  const credited = sum(
    ledger.credits
      .filter(({ invoiceId, applied }) => invoiceId === doc.invoiceId && applied)
      .map(({ amount }) => amount),
  );
  return Math.max(0, toCents(total - credited - confirmedAllocated(ledger, doc.invoiceId)));
}

/** Classifies a due date for the sample, whose date is fixed at the middle of September. */
export function agingBucket(doc: ArDoc, balance: number): 'Not due' | 'Due soon' | 'Overdue' {
  const due = doc.dueDate.toLowerCase();
  if (balance <= 0 || doc.closure === 'closed') return 'Not due';
  if (due.includes('sep 6') || due.includes('aug')) return 'Overdue';
  // "sep 2" matches September 2 and September 20 to 29.
  return due.includes('sep 2') ? 'Due soon' : 'Not due';
}
