/*
 * Judges whether an invoice may be sent or chased, and sums up where its money stands. The checks
 * only read the data and answer in sentences: sending gets a list of every problem, reminders get
 * one reason, and an empty list or undefined means that nothing is in the way. invoiceArSummary
 * runs both sides on one document and puts the answers beside its amounts, with the full send
 * check for approved and issued documents and the line check alone for the others.
 */
import type { PlatformData } from '../state/data';
import type { ArCase, ArDoc, ArLedger, ArProfile, InvoiceLine } from '../state/ledger';
import {
  agingBucket,
  findArDoc,
  findArProfile,
  heldCase,
  invoiceTotal,
  openBalance,
  remainingBillableQty,
  sumOfAmounts,
  toCents,
} from './ledger';

/**
 * The order here is the order of the labels in the answer. Without a profile, every label is
 * listed.
 */
const SETUP = [
  ['billingContactId', 'Billing contact'],
  ['terms', 'Payment terms'],
  ['currency', 'Currency'],
  ['owner', 'Internal owner'],
] as const;

/** What a customer's profile still needs before an invoice can be submitted or sent. */
export const missingArSetup = (profile?: ArProfile): string[] =>
  SETUP.filter(([field]) => !profile?.[field]).map(([, label]) => label);

/**
 * Blanks alone don't count as a name.
 */
const isNamed = ({ sku, description }: InvoiceLine) => Boolean(sku.trim() || description.trim());

/**
 * Collects all problems instead of stopping at the first. A line with a source draws on an ordered
 * quantity and must pass every check below; a line without one needs only a name.
 */
export function validateInvoiceLines(data: PlatformData, doc: ArDoc): string[] {
  const problems: string[] = [];
  const drawn = new Set<string>();
  // Lines with a quantity of 0 stay on the document unchecked. If there are no others, the last
  // check reports the invoice as empty.
  const billed = doc.lines.filter(({ qty }) => qty > 0);
  for (const line of billed) {
    const { sourceLineId, sku, qty, packSize } = line;
    if (!sourceLineId) {
      if (!isNamed(line)) problems.push('Each line needs a description or SKU.');
      continue;
    }
    if (!sku.trim()) problems.push('Each line needs a SKU.');
    // Each line is compared with the remaining quantity on its own, so two lines of 6 could both
    // pass where 10 remain. Refusing a second line on the same source prevents that.
    if (drawn.has(sourceLineId)) problems.push(`${sku} is duplicated on this invoice.`);
    drawn.add(sourceLineId);
    // With a pack size of 12, a quantity of 30 leaves 6 over and is reported, while 36 passes.
    // Sizes of 1 or less skip the division, since a remainder by 0 is NaN and would count as a
    // problem.
    if (packSize > 1 && qty % packSize !== 0) {
      problems.push(`${sku} quantity ${qty} is not a multiple of pack size ${packSize}.`);
    }
    const remaining = remainingBillableQty(data, sourceLineId, doc.invoiceId);
    if (qty > remaining) problems.push(`${sku}: only ${remaining} remaining billable, not ${qty}.`);
  }
  if (!billed.some((line) => isNamed(line) || line.unitPrice > 0)) problems.push('Add at least one line item.');
  return problems;
}

/** Everything that keeps an invoice from being sent. A refused send reports the first entry. */
export function sendBlockers(data: PlatformData, doc: ArDoc): string[] {
  const blockers: string[] = [];
  if (missingArSetup(findArProfile(data, doc.companyId)).length > 0) blockers.push('Customer AR setup is incomplete.');
  // An approval covers one version only: approved version 2 doesn't cover version 3.
  if (doc.approvedVersion !== doc.version) blockers.push('Current version is not approved.');
  return [...blockers, ...validateInvoiceLines(data, doc)];
}

function holdReason({ kind, promiseDate, summary }: ArCase): string {
  if (kind === 'dispute') return 'Open dispute pauses the entire invoice, including undisputed balance.';
  if (kind === 'promise') return `Promise to pay is active until ${promiseDate}.`;
  if (kind === 'already_paid') return 'Customer payment claim is not confirmed funds.';
  return kind === 'reply' ? 'Unresolved reply must be handled first.' : summary;
}

/** Why no reminder may go out for a document; undefined if one may. */
export function reminderBlockReason(ledger: ArLedger, doc: ArDoc): string | undefined {
  // The first match wins, so the order decides which reason is shown. The case comes before the
  // pause because a case with a hold also pauses the document, and its own reason says more.
  if (doc.closure === 'closed') return 'Invoice is closed. Reminders stay off.';
  const held = heldCase(ledger, doc.invoiceId);
  if (held) return holdReason(held);
  if (doc.collection === 'paused') return doc.pauseReason || 'Collections are paused.';
  if (doc.collection === 'stopped') return 'Collections are stopped.';
  if (doc.paymentFreshness === 'stale') return 'Payment data is stale. Refresh before reminding.';
  // A payment names a company but no invoice, so one pending receipt silences reminders for all of
  // that customer's invoices.
  if (ledger.payments.some(({ companyId, status }) => companyId === doc.companyId && status === 'pending')) {
    return 'A pending receipt is not confirmed. Reminders are suppressed.';
  }
  return openBalance(ledger, doc) <= 0 ? 'No balance remains.' : undefined;
}

export type ArSummary = {
  doc: ArDoc;
  total: number;
  balance: number;
  disputed: number;
  undisputed: number;
  aging: ReturnType<typeof agingBucket>;
  blockers: string[];
  reminderBlock: string | undefined;
};

export function invoiceArSummary(data: PlatformData, invoiceId: string): ArSummary | undefined {
  const { ar } = data;
  const doc = findArDoc(data, invoiceId);
  if (!ar || !doc) return undefined;
  const balance = openBalance(ar, doc);
  const disputes = ar.cases.filter(
    (each) => each.invoiceId === invoiceId && each.kind === 'dispute' && each.status !== 'resolved',
  );
  // Disputes can add up to more than is still owed. With a balance of 500 and disputes of 800, 500
  // is disputed and 0 undisputed, never a negative amount.
  const disputed = Math.min(balance, sumOfAmounts(disputes));
  const isSendable = doc.docStatus === 'issued' || doc.docStatus === 'approved';
  return {
    doc,
    total: invoiceTotal(doc),
    balance,
    disputed,
    undisputed: toCents(balance - disputed),
    aging: agingBucket(doc, balance),
    blockers: isSendable ? sendBlockers(data, doc) : validateInvoiceLines(data, doc),
    reminderBlock: reminderBlockReason(ar, doc),
  };
}
