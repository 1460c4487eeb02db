/*
 * Records customer payments, allocates them to invoices and takes allocations back. A receipt
 * first enters the ledger without touching an invoice, and allocations later tie parts of it to
 * invoices. No balance is written here: reversing an allocation just marks it, and marked ones
 * stop counting. Each operation checks the permission before it loads the ledger, and a later
 * refusal returns the loaded data without the change.
 */
import type { PlatformData } from '../state/data';
import type { ArAllocation, ArDoc, ArPayment } from '../state/ledger';
import { type ActionResult, currentUserName } from '../state/updates';
import { type ArCaseFields, addArCase } from './collections';
import { dollars, findArDoc, type LedgerData, makeArId, openBalance, sumOfAmounts } from './ledger';
import {
  appendArAudit,
  arTimeLabel,
  canManageInvoices,
  changeLedger,
  failResult,
  notPermitted,
  okResult,
  saveArDoc,
} from './operation';
import { hydrateReceivables } from './sample-workspace';

/** By how much an allocation may exceed its receipt or its invoice's balance. */
const TOLERANCE = 0.001;

export type ArReceiptInput = Omit<ArPayment, 'id' | 'status' | 'simulated'> & { confirmed: boolean };

/**
 * Ignores case and outer spaces, so ' ach-1 ' and 'ACH-1' are one reference.
 */
const referenceKey = ({ reference }: Pick<ArPayment, 'reference'>) => reference.trim().toLowerCase();

/** Records a receipt. It settles nothing until it is allocated. */
export function recordArPayment(given: PlatformData, { confirmed, ...receipt }: ArReceiptInput): ActionResult {
  if (!canManageInvoices(given)) return notPermitted(given, 'record payments');
  const data = hydrateReceivables(given);
  // Failed receipts don't count, so a payment can be recorded again under the reference of a
  // failed one. Two empty references do clash.
  if (data.ar.payments.some((each) => each.status !== 'failed' && referenceKey(each) === referenceKey(receipt))) {
    return failResult(data, 'A receipt with this reference already exists.');
  }
  // The negated form refuses NaN too, which `amount <= 0` would let pass.
  if (!(receipt.amount > 0)) return failResult(data, 'Amount must be positive.');
  const payment: ArPayment = {
    id: makeArId(),
    ...receipt,
    status: confirmed ? 'confirmed' : 'pending',
    simulated: true,
  };
  const recorded = appendArAudit(changeLedger(data, { payments: [payment, ...data.ar.payments] }), {
    action: 'Recorded payment (simulated)',
    objectType: 'payment',
    objectLabel: payment.reference,
    after: payment.status,
  });
  const message = confirmed
    ? 'Confirmed funds recorded. Not allocated yet.'
    : 'Pending receipt saved. It does not settle any invoice.';
  // The id lets the caller go straight on to `allocatePayment`.
  return { ...okResult(recorded, message), paymentId: payment.id };
}

/** Allocates parts of a confirmed receipt to invoices. One refused part refuses them all. */
export function allocatePayment(
  given: PlatformData,
  paymentId: string,
  parts: Pick<ArAllocation, 'invoiceId' | 'amount'>[],
): ActionResult {
  if (!canManageInvoices(given)) return notPermitted(given, 'allocate payments');
  const data = hydrateReceivables(given);
  const payment = data.ar.payments.find(({ id }) => id === paymentId);
  if (!payment) return failResult(data, 'Payment not found.');
  if (payment.status !== 'confirmed') return failResult(data, 'Pending or failed funds cannot be allocated.');
  // Reversed allocations no longer use up the receipt, so their money can be allocated again.
  const earlier = data.ar.allocations.filter((each) => each.paymentId === paymentId && !each.reversed);
  // Earlier and new parts count together: with 4,000 of 10,000 allocated, another 6,000.0005
  // passes and 6,000.002 does not.
  if (sumOfAmounts([...earlier, ...parts]) > payment.amount + TOLERANCE)
    return failResult(data, 'That would over-allocate this receipt.');

  const added = parts.map((part) => ({ id: makeArId(), paymentId, ...part, reversed: false }));
  let allocated = changeLedger(data, { allocations: [...added, ...data.ar.allocations] });
  // `allocated` is a working copy. A refused part returns `data`, which drops what the parts
  // before it added.
  for (const { invoiceId, amount } of parts) {
    // Looked up in `allocated`, so that a second part for the same invoice keeps the activity
    // entry of the first.
    const doc = findArDoc(allocated, invoiceId);
    if (!doc) return failResult(data, 'Invoice not found.');
    // A negative part can get past the check of the total, because it lowers the sum.
    if (!(amount > 0)) return failResult(data, 'Allocation must be positive.');
    if (amount > openBalance(data.ar, doc) + TOLERANCE) return failResult(data, 'Allocation exceeds the open balance.');
    allocated = saveArDoc(allocated, doc, {
      label: 'Payment allocated (simulated)',
      detail: `${dollars(amount)} from ${payment.reference}`,
      simulated: true,
    });
  }
  return okResult(allocated, 'Allocation saved. Unapplied funds stay on the receipt.');
}

/**
 * Reopens a closed invoice, marks a synced one as in conflict and leaves other states as they are.
 * The case it adds covers the reversed amount and holds collections.
 */
function holdForReview(data: LedgerData, doc: ArDoc, { id, amount }: ArAllocation) {
  const reopened: ArDoc = {
    ...doc,
    closure: doc.closure === 'closed' ? 'reopened' : doc.closure,
    sync: doc.sync === 'synced' ? 'conflict' : doc.sync,
  };
  // For a deduction, the summary is what people read as the reason why reminders are blocked.
  const review: ArCaseFields = {
    kind: 'deduction',
    owner: currentUserName(data),
    reviewDate: arTimeLabel(),
    summary: 'Payment reversal needs review',
    evidence: `Reversed allocation ${id}`,
    lineIds: [],
    amount,
  };
  return addArCase(data, reopened, review, {
    label: 'Allocation reversed',
    detail: 'Balance restored. Collections stay on review hold.',
  });
}

/**
 * Marks the allocation instead of removing it. A second call with the same id is refused, because
 * the search skips reversed entries.
 */
export function reverseAllocation(given: PlatformData, allocationId: string): ActionResult {
  if (!canManageInvoices(given)) return notPermitted(given, 'reverse allocations');
  const data = hydrateReceivables(given);
  const allocation = data.ar.allocations.find(({ id, reversed }) => id === allocationId && !reversed);
  if (!allocation) return failResult(data, 'Allocation not found.');
  const reversed = changeLedger(data, {
    allocations: data.ar.allocations.map((each) => (each === allocation ? { ...each, reversed: true } : each)),
  });
  // If the ledger has no such invoice, the allocation is still reversed, but no case is opened.
  const doc = findArDoc(data, allocation.invoiceId);
  return okResult(
    doc ? holdForReview(reversed, doc, allocation) : reversed,
    'Reversal restored the balance and opened a review hold. History is preserved.',
  );
}
