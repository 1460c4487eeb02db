// The types of the simulated receivables, which replace the server's invoices in the sample workspace.

export type ArProfile = {
  companyId: string;
  /** Empty if there is no billing contact. */
  billingContactId: string;
  terms: string;
  currency: string;
  poRequired: boolean;
  reminderDays: number[];
  owner: string;
  prices: { sku: string; price: number; discountPct: number }[];
  aliases: { sku: string; customerSku: string }[];
};

export type ArSourceLine = {
  id: string;
  sku: string;
  description: string;
  variant: string;
  unit: string;
  packSize: number;
  orderedQty: number;
  deliveredQty: number;
  returnedQty: number;
  listPrice: number;
};

/** A billable order or shipment of a work. */
export type ArSource = {
  id: string;
  workId: string;
  companyId: string;
  label: string;
  /** Which quantities may be billed. */
  basis: 'delivered' | 'ordered';
  lines: ArSourceLine[];
};

export type InvoiceLine = {
  id: string;
  /** Empty if the line does not come from a source line. */
  sourceLineId: string;
  sku: string;
  customerSku: string;
  description: string;
  variant: string;
  unit: string;
  packSize: number;
  orderedQty: number;
  deliveredQty: number;
  qty: number;
  unitPrice: number;
  discountPct: number;
  /** Without a rate of its own, a line takes the invoice's. */
  taxPct?: number;
  /** When set, overrides quantity times price less discount. */
  amount?: number;
  suggestion?: { text: string; evidence: string; decision: 'pending' };
};

export type ArSend = {
  id: string;
  at: string;
  status: 'queued' | 'sending' | 'accepted' | 'delivered' | 'failed' | 'bounced' | 'unknown';
  recipients: string[];
  subject: string;
  message: string;
  scheduledFor?: string;
  simulated: true;
};

export type ArActivity = {
  id: string;
  at: string;
  actor: string;
  label: string;
  detail?: string;
  simulated: boolean;
};

export type ArAttachment = { id: string; name: string; size: number; documentId?: string; fromTemplate?: boolean };

export type ArDoc = {
  invoiceId: string;
  companyId: string;
  workId: string;
  draftRef: string;
  /** Assigned when the invoice is first sent, and never changed. */
  issuedNumber?: string;
  docStatus:
    | 'opportunity'
    | 'draft'
    | 'in_review'
    | 'changes_requested'
    | 'rejected'
    | 'approved'
    | 'issued'
    | 'voided';
  version: number;
  approvedVersion: number | null;
  dueDate: string;
  terms: string;
  currency: string;
  customerPo: string;
  lines: InvoiceLine[];
  delivery: 'none' | 'queued' | 'accepted' | 'delivered' | 'bounced' | 'failed' | 'unknown';
  sends: ArSend[];
  collection: 'active' | 'paused' | 'stopped';
  pauseReason?: string;
  pauseReview?: string;
  nextFollowUp?: string;
  closure: 'open' | 'closed' | 'reopened';
  closureReason?: string;
  sync: 'not_configured' | 'failed' | 'synced' | 'conflict';
  syncAttempts: number;
  syncError?: string;
  syncExternalId?: string;
  paymentFreshness: 'fresh' | 'stale';
  activity: ArActivity[];
  attachments: ArAttachment[];
  issuedSnapshot?: { terms: string; customerPo: string; currency: string };
};

export type ArPayment = {
  id: string;
  companyId: string;
  amount: number;
  currency: string;
  date: string;
  method: string;
  reference: string;
  evidence: string;
  /** Only a confirmed receipt settles anything. */
  status: 'confirmed' | 'pending' | 'failed';
  simulated: true;
};

export type ArAllocation = { id: string; paymentId: string; invoiceId: string; amount: number; reversed: boolean };

export type ArCredit = {
  id: string;
  invoiceId: string;
  lineId: string;
  amount: number;
  reason: string;
  status: 'pending';
  applied: boolean;
};

/** An exception on a document. */
export type ArCase = {
  id: string;
  invoiceId: string;
  kind: 'dispute' | 'promise' | 'already_paid' | 'reply' | 'deduction' | 'document' | 'credit';
  status: 'open' | 'resolved';
  /** Whether collections pause while the case is unresolved. */
  hold: boolean;
  owner: string;
  reviewDate: string;
  summary: string;
  evidence: string;
  lineIds: string[];
  amount: number;
  promiseDate?: string;
};

/** Each list has its newest entry first. */
export type ArLedger = {
  hydrated: boolean;
  profiles: ArProfile[];
  sources: ArSource[];
  docs: ArDoc[];
  payments: ArPayment[];
  allocations: ArAllocation[];
  credits: ArCredit[];
  cases: ArCase[];
};
