import type { PlatformData } from '../state/data';
import type { ArDoc, ArLedger, InvoiceLine } from '../state/ledger';
import { user } from '../state/sample/people';
import { fullName } from '../state/sharing';

/** The workspace's data once the ledger is loaded. */
export type LedgerData = PlatformData & { ar: ArLedger };

/** The owner of a customer whose profile names none, and the approver of every invoice. */
export const DEFAULT_AR_OWNER = fullName(user);

export const makeArId = () =>
  `ar-${Array.from({ length: 7 }, () => Math.floor(Math.random() * 36).toString(36)).join('')}`;

export const findArProfile = ({ ar }: Pick<PlatformData, 'ar'>, companyId: string) =>
  ar?.profiles.find((profile) => profile.companyId === companyId);

export const findArDoc = ({ ar }: Pick<PlatformData, 'ar'>, invoiceId: string) =>
  ar?.docs.find((doc) => doc.invoiceId === invoiceId);

export const arOwner = (data: Pick<PlatformData, 'ar'>, doc: ArDoc) =>
  findArProfile(data, doc.companyId)?.owner || DEFAULT_AR_OWNER;

/** The issued number, or the draft reference until there is one. */
export const arReference = (doc: ArDoc) => doc.issuedNumber ?? doc.draftRef;

/** The newest unresolved case that pauses the collections of an invoice. */
export const heldCase = ({ cases }: ArLedger, invoiceId: string) =>
  cases.find((each) => each.invoiceId === invoiceId && each.hold && each.status !== 'resolved');

/** An amount as the ledger's own texts give it: "$4,000", "$12.5". */
export const dollars = (amount: number) => `$${amount.toLocaleString('en-US')}`;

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

type NewLine = Pick<InvoiceLine, 'sku' | 'qty'> &
  Partial<Pick<InvoiceLine, 'description' | 'unitPrice' | 'discountPct' | 'customerSku'>>;

/** A line that is not drawn from an order or shipment. */
export function newInvoiceLine({
  qty,
  description = '',
  unitPrice = 0,
  discountPct = 0,
  customerSku = '',
  ...given
}: NewLine): InvoiceLine {
  const sku = given.sku.trim().toUpperCase();
  return {
    id: makeArId(),
    sourceLineId: '',
    sku,
    customerSku,
    description: description.trim() || sku,
    variant: '',
    unit: 'ea',
    packSize: 1,
    orderedQty: 0,
    deliveredQty: 0,
    qty,
    unitPrice,
    discountPct,
  };
}

/** Rounds half a cent up. Cutting to 15 digits first keeps 1.005, stored as 1.00499…, from rounding down. */
export const toCents = (amount: number) => Math.round(Number((amount * 100).toPrecision(15))) / 100;

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);

export const sumOfAmounts = (records: { amount: number }[]) => sum(records.map(({ amount }) => amount));

function lineTotal({ amount, qty, unitPrice, discountPct, taxPct = 0 }: InvoiceLine) {
  const net = amount !== undefined && Number.isFinite(amount) ? amount : qty * unitPrice * (1 - discountPct / 100);
  return toCents(net * (1 + taxPct / 100));
}

export const invoiceTotal = (doc: ArDoc): number => toCents(sum(doc.lines.map(lineTotal)));

/** The amount of an invoice that confirmed receipts have paid. */
export function confirmedAllocated({ allocations, payments }: ArLedger, invoiceId: string): number {
  const confirmed = new Set(payments.filter(({ status }) => status === 'confirmed').map(({ id }) => id));
  return sumOfAmounts(
    allocations.filter((part) => part.invoiceId === invoiceId && !part.reversed && confirmed.has(part.paymentId)),
  );
}

/** What the customer still owes. For an invoice that is not issued yet, this is its total. */
export function openBalance(ledger: ArLedger, doc: ArDoc): number {
  const total = invoiceTotal(doc);
  if (doc.docStatus !== 'issued' && doc.closure === 'open') return total;
  const credited = sumOfAmounts(
    ledger.credits.filter(({ invoiceId, applied }) => invoiceId === doc.invoiceId && applied),
  );
  return Math.max(0, toCents(total - credited - confirmedAllocated(ledger, doc.invoiceId)));
}

/** How much of a source line no issued invoice has billed yet. `exceptInvoiceId` is left out of the count. */
export function remainingBillableQty({ ar }: PlatformData, sourceLineId: string, exceptInvoiceId?: string): number {
  const source = ar?.sources.find(({ lines }) => lines.some(({ id }) => id === sourceLineId));
  const line = source?.lines.find(({ id }) => id === sourceLineId);
  if (!ar || !source || !line) return 0;
  const billed = ar.docs
    .filter((doc) => doc.docStatus === 'issued' && doc.invoiceId !== exceptInvoiceId)
    .flatMap((doc) => doc.lines.filter((each) => each.sourceLineId === sourceLineId).map(({ qty }) => qty));
  return Math.max(0, (source.basis === 'delivered' ? line.deliveredQty : line.orderedQty) - sum(billed));
}

/** Classifies a due date for the sample, whose date is fixed at the middle of September. */
export function agingBucket(doc: ArDoc, balance: number): 'Not due' | 'Due soon' | 'Overdue' {
  const due = doc.dueDate.toLowerCase();
  if (balance <= 0 || doc.closure === 'closed') return 'Not due';
  if (due.includes('sep 6') || due.includes('aug')) return 'Overdue';
  // "sep 2" matches September 2 and September 20 to 29.
  return due.includes('sep 2') ? 'Due soon' : 'Not due';
}
