/*
 * Works out invoice rows and attention items from the ledger's documents. deriveReceivables pairs
 * each document with the row of the same id, rewrites that row, and then lets findingOf name at
 * most one thing to attend to. Status and attention follow separate rules, so a paused overdue
 * invoice still reads Overdue but asks for nothing. The result depends only on the data passed in,
 * and running it again replaces the earlier items.
 */
import type { AttentionItem, PlatformData } from '../state/data';
import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';
import type { ArDoc, ArLedger } from '../state/ledger';
import { agingBucket, arOwner, arReference, confirmedAllocated, dollars, heldCase, openBalance } from './ledger';

/**
 * The type demands an entry for each status except issued, so a new one doesn't compile until it
 * is given a label.
 */
const STATUS_UNLESS_ISSUED: Record<Exclude<ArDoc['docStatus'], 'issued'>, InvoiceStatus> = {
  opportunity: 'Needs Invoice',
  draft: 'Draft',
  in_review: 'In review',
  changes_requested: 'Changes requested',
  rejected: 'Rejected',
  approved: 'Approved',
  voided: 'Void',
};

const STATUS_BY_AGE: Record<ReturnType<typeof agingBucket>, InvoiceStatus> = {
  Overdue: 'Overdue',
  'Due soon': 'Due Soon',
  'Not due': 'Sent',
};

function rowStatus(ledger: ArLedger, doc: ArDoc, balance: number): InvoiceStatus {
  if (doc.docStatus !== 'issued') return STATUS_UNLESS_ISSUED[doc.docStatus];
  // Comes after the check for unissued documents, so a draft with nothing on it stays a draft
  // instead of reading Closed.
  if (doc.closure === 'closed' || balance <= 0) return 'Closed';
  // Any confirmed payment outranks age: a late invoice with 200 of 9200 paid reads Partially Paid,
  // not Overdue.
  if (confirmedAllocated(ledger, doc.invoiceId) > 0) return 'Partially Paid';
  return STATUS_BY_AGE[agingBucket(doc, balance)];
}

/**
 * The amount is what is still open, not the total. Where the document has no activity or customer
 * order number, the row keeps its own.
 */
function deriveRow(ledger: ArLedger, doc: ArDoc, row: PlatformInvoice): PlatformInvoice {
  const balance = openBalance(ledger, doc);
  return {
    ...row,
    number: arReference(doc),
    amount: balance,
    currency: doc.currency,
    dueDate: doc.dueDate,
    paymentTerms: doc.terms,
    status: rowStatus(ledger, doc, balance),
    lastActivity: doc.activity[0]?.label ?? row.lastActivity,
    relatedPo: doc.customerPo || row.relatedPo,
  };
}

type Finding = Pick<AttentionItem, 'event' | 'aiExplanation' | 'recommendedAction' | 'severity'> & {
  kind: 'sync' | 'case' | 'due';
};

/**
 * The order sets the priority: closure first, then an open case, then lateness.
 */
function findingOf(ledger: ArLedger, doc: ArDoc): Finding | undefined {
  const balance = openBalance(ledger, doc);
  const number = arReference(doc);
  const owner = arOwner({ ar: ledger }, doc);

  // Returns either way, so a case left open on a closed invoice no longer asks for attention.
  if (doc.closure === 'closed') {
    if (doc.sync !== 'failed') return undefined;
    return {
      kind: 'sync',
      event: `${number} closed · sync failed · ${owner}`,
      aiExplanation: `Balance ${balance}. Age: closed. Accounting sync failed and collections stay stopped.`,
      recommendedAction: 'Retry accounting sync',
      severity: 'warning',
    };
  }

  const held = heldCase(ledger, doc.invoiceId);
  if (held) {
    return {
      kind: 'case',
      event: `${number} · ${held.kind} · ${dollars(held.amount)} · ${owner}`,
      aiExplanation: `${held.summary} Review ${held.reviewDate}.`,
      recommendedAction: 'Resolve exception',
      severity: 'urgent',
    };
  }

  // A reminder is suggested only for an issued, overdue invoice whose collection is active, so
  // paused and stopped ones stay quiet.
  if (doc.docStatus !== 'issued' || doc.collection !== 'active' || agingBucket(doc, balance) !== 'Overdue') return;
  return {
    kind: 'due',
    event: `${number} overdue · ${dollars(balance)} · ${owner}`,
    aiExplanation: 'No blocking hold. Next action is a contextual reminder.',
    recommendedAction: 'Send reminder',
    severity: 'urgent',
  };
}

function attentionItems(ledger: ArLedger, doc: ArDoc, row: PlatformInvoice): AttentionItem[] {
  const finding = findingOf(ledger, doc);
  if (!finding) return [];
  // `kind` goes into the id, as in ar:inv-1:due, and is kept out of the item itself. The same
  // finding gets the same id on each run.
  const { kind, ...texts } = finding;
  return [
    {
      id: `ar:${doc.invoiceId}:${kind}`,
      filter: ['my-todo', 'all'],
      workId: doc.workId,
      companyId: doc.companyId,
      workName: row.workName,
      companyName: row.companyName,
      primaryAction: 'Open invoice',
      secondaryAction: 'Ask Plovrin',
      ...texts,
    },
  ];
}

/** Brings the invoice rows and the ledger's own attention items ("ar:") in line with the ledger. */
export function deriveReceivables(data: PlatformData): PlatformData {
  const { ar } = data;
  if (!ar) return data;
  const docs = new Map(ar.docs.map((doc) => [doc.invoiceId, doc]));
  const invoices = data.invoices.map((row) => {
    const doc = docs.get(row.id);
    // Rows that the ledger has no document for pass through untouched.
    return doc ? deriveRow(ar, doc, row) : row;
  });
  const rows = new Map(invoices.map((row) => [row.id, row]));
  const found = ar.docs.flatMap((doc) => {
    const row = rows.get(doc.invoiceId);
    // An item takes its work and company names from the row, so a document without a row gets
    // none.
    return row ? attentionItems(ar, doc, row) : [];
  });
  // Dropping the old "ar:" items keeps repeated runs from piling up duplicates and clears findings
  // that no longer hold.
  return { ...data, invoices, attention: [...found, ...data.attention.filter(({ id }) => !id.startsWith('ar:'))] };
}
