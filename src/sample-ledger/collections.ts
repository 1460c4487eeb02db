/*
 * Records what happens while an invoice is being collected: cases, reminders, pauses and proposed
 * credits. Each action gets the current data and document from onArDoc, and either refuses with a
 * message or returns new data with the change. The actions meet in reminderBlockReason: a case
 * with a hold or a pause gives it a reason, and that reason stops both sendArReminder and
 * resumeCollections. Reminders are only logged as simulated.
 */
import type { PlatformData } from '../state/data';
import type { ArCase, ArCredit, ArDoc } from '../state/ledger';
import { type ActionResult, currentUserName } from '../state/updates';
import { reminderBlockReason } from './checks';
import { arReference, findArProfile, type LedgerData, makeArId } from './ledger';
import {
  canManageInvoices,
  changeLedger,
  failResult,
  fileApproval,
  type NewActivity,
  notPermitted,
  okResult,
  onArDoc,
  replaceArDoc,
  saveArDoc,
} from './operation';

/**
 * The caller can't set the id, invoice or status, which addArCase fills in. A hold that is left
 * out counts as true.
 */
export type ArCaseFields = Omit<ArCase, 'id' | 'invoiceId' | 'status' | 'hold'> & { hold?: boolean };

/** Files a case and logs `activity` on its document. A case with a hold pauses the whole invoice. */
export function addArCase(
  data: LedgerData,
  doc: ArDoc,
  { hold = true, ...fields }: ArCaseFields,
  activity: NewActivity,
): LedgerData {
  const opened: ArCase = { id: makeArId(), invoiceId: doc.invoiceId, status: 'open', hold, ...fields };
  // The case's summary replaces any earlier pause reason. Without a hold, the document keeps its
  // collection state.
  const held: ArDoc = hold ? { ...doc, collection: 'paused', pauseReason: fields.summary } : doc;
  // The document is saved on top of the ledger that already has the case. Starting both changes
  // from `data` would lose one of them. New cases go first in the list.
  return saveArDoc(changeLedger(data, { cases: [opened, ...data.ar.cases] }), held, activity);
}

/**
 * Kinds without an entry get the general message in openArCase.
 */
const CASE_MESSAGES: Partial<Record<ArCase['kind'], string>> = {
  already_paid: 'Claim recorded. It does not settle the invoice — match it in Record payment.',
  credit: 'Return linked. The credit still needs approval before AR changes.',
};

export const openArCase = (given: PlatformData, invoiceId: string, fields: ArCaseFields) =>
  onArDoc(given, invoiceId, (data, doc) => {
    // Written as a negated comparison so that NaN is refused as well; `amount < 0` would let it
    // through. 0 is allowed, for cases that aren't about a sum.
    if (!(fields.amount >= 0)) return failResult(data, 'Enter an amount of 0 or more.');
    return okResult(
      addArCase(data, doc, fields, { label: `Exception opened: ${fields.kind}`, detail: fields.evidence }),
      CASE_MESSAGES[fields.kind] ?? 'Exception recorded. Other holds stay in place.',
    );
  });

export function sendArReminder(given: PlatformData, invoiceId: string, message: string): ActionResult {
  if (!canManageInvoices(given)) return notPermitted(given, 'send reminders');
  return onArDoc(given, invoiceId, (data, doc) => {
    // Checked again at the moment of sending, so a hold that arrived after a screen was drawn
    // still counts.
    const block = reminderBlockReason(data.ar, doc);
    if (block) return failResult(data, block);
    // Only the first interval is used. A customer without a profile, or with an empty list, gets
    // 7, which is stored as the text "in 7 days".
    const days = findArProfile(data, doc.companyId)?.reminderDays[0] ?? 7;
    const reminded: ArDoc = { ...doc, nextFollowUp: `in ${days} days` };
    return okResult(
      saveArDoc(data, reminded, { label: 'Reminder sent (simulated)', detail: message, simulated: true }),
      'Simulated reminder recorded. Next follow-up scheduled. No backlog will be sent later.',
    );
  });
}

export const pauseCollections = (given: PlatformData, invoiceId: string, pauseReason: string, pauseReview: string) =>
  onArDoc(given, invoiceId, (data, doc) => {
    // Both texts must hold more than blanks. The review date isn't parsed.
    if (!pauseReason.trim() || !pauseReview.trim()) return failResult(data, 'Pause needs a reason and review date.');
    const paused: ArDoc = { ...doc, collection: 'paused', pauseReason, pauseReview };
    return okResult(
      saveArDoc(data, paused, { label: 'Collections paused', detail: pauseReason }),
      'Paused. Resume will recheck every hold and will not send missed reminders.',
    );
  });

export const resumeCollections = (given: PlatformData, invoiceId: string) =>
  onArDoc(given, invoiceId, (data, doc) => {
    // The block is tested on the resumed copy. On the document as it stands, the pause itself
    // would be a reason and nothing could ever be resumed. Open cases, stale payment data, pending
    // receipts and a settled balance still refuse, and then nothing is saved.
    const resumed: ArDoc = { ...doc, collection: 'active', pauseReason: undefined, nextFollowUp: 'next policy date' };
    const block = reminderBlockReason(data.ar, resumed);
    if (block) return failResult(data, `Cannot resume: ${block}`);
    return okResult(
      saveArDoc(data, resumed, { label: 'Collections resumed', detail: 'Missed reminders were not sent.' }),
      'Resumed. No backlog of missed reminders was sent.',
    );
  });

/**
 * Clears the stale state that blocks reminders and resuming. Unlike the other actions, it hands
 * over no activity to log.
 */
export const refreshPaymentFeed = (given: PlatformData, invoiceId: string) =>
  onArDoc(given, invoiceId, (data, doc) =>
    okResult(replaceArDoc(data, { ...doc, paymentFreshness: 'fresh' }), 'Payment feed marked fresh (simulated).'),
  );

type ProposedCredit = Pick<ArCredit, 'lineId' | 'amount' | 'reason'>;

/** Files a credit for approval. The balance stays as it is until the credit is applied. */
export function proposeArCredit(given: PlatformData, invoiceId: string, proposed: ProposedCredit): ActionResult {
  const { lineId, amount, reason } = proposed;
  if (!canManageInvoices(given)) return notPermitted(given, 'propose credits');
  return onArDoc(given, invoiceId, (data, doc) => {
    // Refuses 0 and NaN too, since a credit of nothing would have nothing to approve.
    if (!(amount > 0)) return failResult(data, 'Credit amount must be positive.');
    // The credit and its approval share this id, which is how the approval points back to the
    // credit.
    const id = makeArId();
    // `applied: false` is what keeps the credit out of the balance.
    const credited = changeLedger(data, {
      credits: [{ id, invoiceId, lineId, amount, reason, status: 'pending', applied: false }, ...data.ar.credits],
    });
    const filed = fileApproval(credited, doc, currentUserName(data), {
      objectType: 'exception',
      objectId: id,
      objectLabel: `Credit ${arReference(doc)}`,
      amount,
      reason,
      aiSummary: 'Credit note linked to original SKU line. Applies once after approval.',
    });
    // The three steps build on each other: credit, approval, then activity. The document goes in
    // unchanged, only to have the activity logged on it.
    return okResult(
      saveArDoc(filed, doc, { label: 'Credit submitted for approval', detail: reason }),
      'Credit is waiting in Approvals. It will not change AR until approved.',
    );
  });
}
