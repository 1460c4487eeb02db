/*
 * Builds the two accounts of an invoice's life: a dated timeline and a row of five progress steps.
 * The timeline collects entries from the record's dates, its approval decisions, its activity and
 * its confirmed payments, then sorts them once at the end. The progress row turns the status into
 * a step number and marks each step as passed, current or ahead of it. Both read the record afresh
 * on each call and store nothing.
 */
import type { InvoiceRecord } from '../invoice-record';
import { approvalSentTo, isOpen, isProcessing, needsCustomerAction } from './invoice-facts';

type InvoiceTimelineEntry = {
  key: string;
  label: string;
  when?: string | null;
  detail?: string;
  actor?: string;
  via?: string | null;
};

/**
 * A decision that isn't listed reads as 'Approved'. A Map finds only its own entries, whereas a
 * plain object would also answer to names such as '__proto__'.
 */
const DECISIONS = new Map<string, string>([
  ['changes_requested', 'Sent back for changes'],
  ['rejected', 'Rejected'],
]);

function amountText(amount: number, currency: string) {
  try {
    // toLocaleString throws a RangeError when the currency isn't a well-formed code. The catch
    // keeps one such invoice from breaking the whole timeline.
    return amount.toLocaleString(undefined, { style: 'currency', currency });
  } catch {
    return `${amount.toFixed(2)} ${currency}`;
  }
}

function paymentEntries({ payments, currency, status, total, stripe_accounts }: InvoiceRecord): InvoiceTimelineEntry[] {
  // Sums are kept in whole minor units, so that fractions such as 0.1 + 0.2 can't make a full
  // payment look short. The yen has no smaller unit.
  const unit = currency === 'JPY' ? 1 : 100;
  const minor = (amount: number) => Math.round(amount * unit);
  const text = (amount: number) => amountText(amount, currency || 'USD');
  const place = stripe_accounts?.length ? ' in Stripe.' : '.';
  const confirmed = (payments ?? []).filter((payment) => payment.confirmed);
  let sum = 0;
  let isPaid = false;
  return confirmed.map(({ id, amount, needs_refund, created_at }) => {
    // What was still owed before this payment, so it must be read before the sum grows. It stops
    // at 0 once the total is covered, and a later payment is then extra in full.
    const open = Math.max(0, minor(total) - sum);
    sum += minor(amount);
    // True for one payment at most: the first to bring the sum up to the total. isPaid keeps later
    // ones from being called "Paid" too.
    const isLast = !isPaid && status === 'paid' && sum >= minor(total);
    isPaid ||= isLast;
    const entry = { key: `pay-${id}`, when: created_at };
    if (!needs_refund) return { ...entry, label: `${isLast ? 'Paid' : 'Payment received'} · ${text(amount)}` };
    // Comes before the sum about the extra, because on a voided invoice the whole payment goes
    // back.
    if (status === 'voided') return { ...entry, label: `Payment received on a voided invoice. Refund it${place}` };
    // With a total of 1000 and 900 already paid, 10000 cents are open. A payment of 300 is 30000
    // cents, so the extra is 20000, shown as $200.00.
    const extra = text((minor(amount) - open) / unit);
    const label = `Payment received · ${text(amount)}, which is ${extra} more than the balance. Refund the extra${place}`;
    return { ...entry, label };
  });
}

/** What has happened to an invoice: the newest first, and undated lines last. */
export function invoiceTimeline(invoice: InvoiceRecord): InvoiceTimelineEntry[] {
  const actor = (invoice.creator_name || invoice.owner_name)?.trim();
  const decisions = invoice.approval_decisions ?? [];
  const entries: InvoiceTimelineEntry[] = [{ key: 'created', label: 'Draft created', when: invoice.created_at, actor }];
  if (invoice.edited_at) entries.push({ key: 'edited', label: 'Edited', when: invoice.edited_at, actor });
  if (invoice.submitted_at) {
    const sentTo = approvalSentTo(invoice).join(', ');
    const label = sentTo ? `Submitted to ${sentTo}` : 'Submitted for approval';
    entries.push({ key: 'submitted', label, when: invoice.submitted_at, actor });
  }
  for (const { id, decision, decided_at, decided_by, comment, via } of decisions) {
    const label = DECISIONS.get(decision) ?? 'Approved';
    const actor = decided_by?.trim();
    entries.push({ key: `decision-${id}`, label, when: decided_at, detail: comment?.trim(), actor, via });
  }
  if (invoice.issued_at) {
    // When an approval is on record it has its own line, so this one says "Issued". Otherwise the
    // issue is itself the approval, and the creator or owner is named for it.
    const approval = decisions.findLast(({ decision }) => decision === 'approved');
    const label = approval ? 'Issued' : 'Approved';
    entries.push({ key: 'issued', label, when: invoice.issued_at, actor: approval?.decided_by?.trim() || actor });
  }
  for (const { id, label, created_at, detail, actor, via } of invoice.activity ?? []) {
    entries.push({ key: `activity-${id}`, label, when: created_at, detail: detail?.trim(), actor: actor?.trim(), via });
  }
  entries.push(...paymentEntries(invoice));
  // Checked first because both flags can be set at once, and the customer's action is what holds
  // the payment up. Without a date, the entry sorts to the end.
  if (needsCustomerAction(invoice)) entries.push({ key: 'waiting', label: 'Payment needs customer action.' });
  else if (isProcessing(invoice)) entries.push({ key: 'waiting', label: 'Payment processing.' });
  // Compares the dates as text, which needs them in one ISO format. A missing date counts as '',
  // the smallest, and so comes last. Equal dates give 0, and the stable sort leaves them in the
  // order they were added.
  return entries.sort((a, b) => Number((b.when ?? '') > (a.when ?? '')) - Number((b.when ?? '') < (a.when ?? '')));
}

/**
 * The number is an index into the steps of invoiceProgress, so the two must change together.
 */
function currentStep(invoice: InvoiceRecord) {
  if (invoice.status === 'paid') return 4;
  // Must precede the isOpen check, since an invoice being processed is open as well and would stop
  // at 2.
  if (isProcessing(invoice)) return 3;
  if (isOpen(invoice) || invoice.status === 'voided' || invoice.status === 'approved') return 2;
  return invoice.status === 'in_review' ? 1 : 0;
}

type ProgressStep = {
  label: string;
  state: 'passed' | 'current' | 'ahead';
  /** When the step was reached. */
  at?: string | null;
  /** The day on which a payment under way is expected. */
  expectedOn?: string | null;
};

/** The five steps from draft to paid. */
export function invoiceProgress(invoice: InvoiceRecord): ProgressStep[] {
  const current = currentStep(invoice);
  const firstPayment = (isConfirmed: boolean) =>
    invoice.payments?.find(({ confirmed }) => confirmed === isConfirmed)?.created_at;
  // "Paid" falls back to the issue date for a paid invoice that lists no confirmed payment.
  // "Processing" prefers the first unconfirmed payment.
  const steps = [
    { label: 'Draft', at: invoice.created_at },
    { label: 'Approval', at: invoice.submitted_at },
    { label: 'Issued', at: invoice.issued_at },
    { label: 'Processing', at: firstPayment(false) ?? firstPayment(true) },
    {
      label: 'Paid',
      at: invoice.payments?.findLast(({ confirmed }) => confirmed)?.created_at ?? invoice.issued_at,
      expectedOn: isProcessing(invoice) ? invoice.stripe_payment_expected_on : null,
    },
  ];
  // Dates of steps ahead are cleared, or an unpaid invoice would show its issue date under "Paid".
  // expectedOn is kept, as it concerns a step still to come.
  return steps.map((step, at) =>
    at > current ? { ...step, state: 'ahead', at: null } : { ...step, state: at < current ? 'passed' : 'current' },
  );
}
