/*
 * Runs the ledger's operations on the sample workspace, from drafting and sending through
 * collections to receipts, closing and sync. Operations return new data instead of changing their
 * input, so the tests share one `START` and chain steps by passing the data of one result into the
 * next. `done` unwraps a step that must succeed, and `refusal` reads the message of one that must
 * not, so rewording a refusal can break a test. The builders fill in valid defaults, so that a
 * test names just the fields it is about.
 */
import { describe, expect, it } from 'vitest';
import type { PlatformData } from '../state/data';
import type { ArDoc, InvoiceLine } from '../state/ledger';
import type { ActionResult } from '../state/updates';
import { invoiceArSummary } from './checks';
import { closeAndSyncInvoice, retryInvoiceSync } from './closing';
import {
  type ArCaseFields,
  openArCase,
  pauseCollections,
  proposeArCredit,
  resumeCollections,
  sendArReminder,
} from './collections';
import { createArDraft, createArDraftFromProposal, submitArDraft, updateArDraft } from './drafting';
import { findArDoc, findArProfile, newInvoiceLine } from './ledger';
import { saveArProfile } from './profile';
import { allocatePayment, recordArPayment, reverseAllocation } from './receipts';
import { sampleWorkspace } from './sample-workspace';
import { type ArSendRequest, markDeliveryOutcome, retryFailedSend, sendInvoiceSimulated } from './sending';

const START = sampleWorkspace();
/**
 * An invoice of the sample that is already issued, with an open balance of 9,200 and one delivered
 * send.
 */
const ISSUED = 'inv-293';

/**
 * Hands the message to `expect`, so an unexpected refusal shows its reason in the failure report.
 */
function done({ ok, message, data }: ActionResult) {
  expect(ok, message).toBe(true);
  return data;
}
/**
 * Gives a fixed text on success, so that a table can hold accepted and refused cases in one
 * column.
 */
const refusal = ({ ok, message }: ActionResult) => (ok ? 'not refused' : message);
const docOf = (data: PlatformData, id = ISSUED) => findArDoc(data, id) as ArDoc;

/** A draft of the main customer's shipment, with one line of its tumblers for each given change. */
function draft(...changes: Partial<InvoiceLine>[]) {
  const created = createArDraft(START, { companyId: '', workId: 'w-orvik-ar' });
  const id = created.invoiceId ?? '';
  // The second line of the new draft is the base of the test lines. The quantity of 10 is one full
  // pack and lies within the 40 that remain.
  const tumblers = docOf(created.data, id).lines[1] as InvoiceLine;
  return {
    id,
    data: done(
      updateArDraft(created.data, id, { lines: changes.map((change) => ({ ...tumblers, qty: 10, ...change })) }),
    ),
  };
}

/**
 * `request` is spread last, so it can override any default.
 */
const send = (data: PlatformData, id: string, request?: Partial<ArSendRequest>) =>
  sendInvoiceSimulated(data, id, { recipients: ['a@x.co'], subject: '', message: '', when: 'now', ...request });

/**
 * The receipt names the customer and no invoice. The default reference is fixed, so a second
 * receipt needs another one unless the test expects a refusal.
 */
const receive = (data: PlatformData, amount: number, confirmed = true, reference = 'ACH-1') =>
  recordArPayment(data, {
    companyId: 'co-orvik',
    amount,
    currency: 'USD',
    date: '',
    method: 'ACH',
    reference,
    evidence: '',
    confirmed,
  });

const openCase = (fields: Partial<ArCaseFields>) =>
  openArCase(START, ISSUED, {
    kind: 'dispute',
    owner: '',
    reviewDate: '',
    summary: 'Short',
    evidence: '',
    lineIds: [],
    amount: 200,
    ...fields,
  });

describe('drafts', () => {
  it('bills what remains of an order, at the price and under the code of the customer', () => {
    const { data, invoiceId = '' } = createArDraft(START, { companyId: '', workId: 'w-orvik-ar' });
    expect(docOf(data, invoiceId).lines).toMatchObject([
      { qty: 20, customerSku: 'ORV-SWAG-26', suggestion: { decision: 'pending' } },
      { qty: 40, unitPrice: 18, suggestion: undefined },
    ]);
    // An array pattern also fixes the length, so the new draft must be the only row.
    expect(data.invoices).toMatchObject([{ id: invoiceId, amount: 5320, status: 'Draft' }]);
    expect(refusal(createArDraft(START, { companyId: '', workId: 'other' }))).toBe('That order has no billable lines.');
  });

  it('turns an opportunity into a draft under the same id', () => {
    const { data, invoiceId } = createArDraft(START, { companyId: '', opportunityId: 'inv-opp-917' });
    expect(docOf(data, invoiceId)).toMatchObject({
      invoiceId: 'inv-opp-917',
      draftRef: 'DRAFT-917',
      docStatus: 'draft',
    });
  });

  it('bills the amount of a proposal without lines, in the status that the template asks for', () => {
    const invoiceTemplate = { ...START.invoiceTemplate, newInvoiceStatus: 'ready_for_review' as const };
    const proposal = { companyId: 'co-summit', label: 'Deposit', amount: 750, lines: [] };
    // Without lines, the row takes its amount from the proposal. The template's `ready_for_review`
    // appears as 'In review' on the row.
    expect(done(createArDraftFromProposal({ ...START, invoiceTemplate }, proposal)).invoices).toMatchObject([
      { amount: 750, status: 'In review', workName: 'Deposit', paymentTerms: 'Net 15' },
    ]);
  });

  // The first two rows pin the threshold as inclusive: 499.99 passes and 500 needs approval. In
  // the last row a complete new line replaces the fields of the tumblers, and its single piece
  // already counts as above the remaining quantity.
  it.each<[Partial<InvoiceLine>, string | undefined]>([
    [{ amount: 499.99 }, undefined],
    [{ amount: 500 }, 'Invoice above auto-approve threshold'],
    [{ discountPct: 20 }, 'Discount above 15%'],
    [newInvoiceLine({ sku: 'x', qty: 1, unitPrice: 10 }), 'Quantity above remaining'],
  ])('asks for approval of line %# for its reason', (line, reason) => {
    const { data, id } = draft(line);
    const submitted = done(submitArDraft(data, id));
    // Where the table gives no reason, no approval is found and the optional chaining yields the
    // expected undefined.
    expect(submitted.approvals.find(({ objectId }) => objectId === id)?.reason).toBe(reason);
    expect(submitted.invoices[0]?.status).toBe(reason ? 'In review' : 'Approved');
  });

  // Two lines of 10 stay within the 40 that remain, so the first row fails for the duplicate. 50
  // is a whole number of packs of 10, so that row gets past the pack rule and fails on the
  // remaining quantity. A line with quantity 0 counts as no line.
  it.each<[Partial<InvoiceLine>[], string]>([
    [[{}, {}], 'TM-16 is duplicated on this invoice.'],
    [[{ qty: 15 }], 'TM-16 quantity 15 is not a multiple of pack size 10.'],
    [[{ qty: 50 }], 'TM-16: only 40 remaining billable, not 50.'],
    [[{ sku: ' ' }], 'Each line needs a SKU.'],
    [[{ sourceLineId: '', sku: '', description: ' ' }], 'Each line needs a description or SKU.'],
    [[{ qty: 0 }], 'Add at least one line item.'],
  ])('refuses to submit %j', (lines, why) => {
    const { data, id } = draft(...lines);
    expect(refusal(submitArDraft(data, id))).toBe(why);
  });

  it('keeps an approval until the pricing changes, and never changes an issued invoice', () => {
    const { data, id } = draft({});
    const approved = done(submitArDraft(data, id));
    // Both edits start from `approved`, so the second is judged without the first.
    const change = (fields: Partial<InvoiceLine>) =>
      done(updateArDraft(approved, id, { lines: docOf(approved, id).lines.map((line) => ({ ...line, ...fields })) }));
    expect(send(change({ description: 'Mug' }), id).ok).toBe(true);
    expect(refusal(send(change({ unitPrice: 19 }), id))).toBe('Current version is not approved.');
    expect(refusal(updateArDraft(START, ISSUED, { lines: [] }))).toMatch(/^Issued invoices keep/);
  });

  it('needs a complete profile, which is replaced in its place', () => {
    expect(refusal(submitArDraft(START, 'inv-4471'))).toBe('Customer AR setup is incomplete: Billing contact.');
    const profile = findArProfile(START, 'co-summit');
    // If the sample lost this profile, `saved` would be plain `START` and the submission at the
    // end would be refused as above.
    const saved = profile ? done(saveArProfile(START, { ...profile, billingContactId: 'ct-3' })) : START;
    // The middle position shows that the profile was replaced where it stood and not appended.
    expect(saved.ar?.profiles.map((each) => each.billingContactId)).toEqual(['ct-1', 'ct-3', 'ct-4']);
    expect(submitArDraft(saved, 'inv-4471').ok).toBe(true);
  });
});

describe('sending', () => {
  it('gives one free number, once', () => {
    const { data, id } = draft({});
    // Offers a number that a document of the sample already has. 293 is skipped, the invoice gets
    // 294 and the template moves on to 295.
    const invoiceTemplate = { ...data.invoiceTemplate, numberPrefix: 'inv-', nextNumber: 293 };
    const sent = done(send(done(submitArDraft({ ...data, invoiceTemplate }, id)), id));
    expect(refusal(send(sent, id))).toMatch(/already accepted/);
    // Read from the inside out: a resend is accepted, its outcome is marked failed, and the failed
    // delivery then allows a send without `resend`.
    const again = done(send(done(markDeliveryOutcome(done(send(sent, id, { resend: true })), id, 'failed')), id));
    expect(docOf(again, id)).toMatchObject({
      issuedNumber: 'inv-294',
      sends: [{ status: 'accepted' }, { status: 'failed' }, { status: 'accepted' }],
    });
    // Still 295 after three sends, because the later ones reuse the issued number.
    expect(again.invoiceTemplate.nextNumber).toBe(295);
  });

  it('waits for a scheduled send until it is retried', () => {
    const scheduled = done(send(START, ISSUED, { when: 'schedule' }));
    // `resend` overrides an earlier acceptance, but not a send that is still queued.
    expect(refusal(send(scheduled, ISSUED, { resend: true }))).toMatch(/already in progress/);
    const retried = done(retryFailedSend(scheduled, ISSUED));
    // The queued entry became accepted in place. A third entry here would mean a duplicate send.
    expect(docOf(retried).sends.map(({ status }) => status)).toEqual(['accepted', 'delivered']);
    expect(refusal(retryFailedSend(retried, ISSUED))).toMatch(/will not create a duplicate/);
  });
});

describe('collections', () => {
  // The kind of case decides the wording: a promise quotes its date, and a deduction shows the
  // summary of the case.
  it.each<[Partial<ArCaseFields>, string]>([
    [{}, 'Open dispute pauses the entire invoice, including undisputed balance.'],
    [{ kind: 'promise', promiseDate: 'Sep 30' }, 'Promise to pay is active until Sep 30.'],
    [{ kind: 'already_paid' }, 'Customer payment claim is not confirmed funds.'],
    [{ kind: 'deduction' }, 'Short'],
  ])('stops reminders and resuming for %j', (fields, why) => {
    const data = done(openCase(fields));
    expect(refusal(sendArReminder(data, ISSUED, ''))).toBe(why);
    expect(refusal(resumeCollections(data, ISSUED))).toBe(`Cannot resume: ${why}`);
  });

  it('reminds despite a case without a hold, and after a pause has ended', () => {
    // With `hold: false` the case leaves reminders open, so the refusal comes from the pause
    // alone.
    const paused = done(pauseCollections(done(openCase({ hold: false })), ISSUED, 'Holiday', 'Sep 26'));
    expect(refusal(sendArReminder(paused, ISSUED, ''))).toBe('Holiday');
    const reminded = done(sendArReminder(done(resumeCollections(paused, ISSUED)), ISSUED, ''));
    // Resuming lifts the pause but keeps its review date.
    expect(docOf(reminded)).toMatchObject({ nextFollowUp: 'in 7 days', pauseReview: 'Sep 26' });
  });

  it('leaves the balance alone for a dispute and for a proposed credit', () => {
    const data = done(proposeArCredit(done(openCase({})), ISSUED, { lineId: '', amount: 300, reason: 'Damaged' }));
    // A dispute splits the balance instead of lowering it: 9,200 less 200 leaves 9,000 undisputed.
    // The proposed 300 shows up in the approval request and in none of these figures.
    expect(invoiceArSummary(data, ISSUED)).toMatchObject({ balance: 9200, disputed: 200, undisputed: 9000 });
    expect(data.approvals[0]).toMatchObject({ objectType: 'exception', objectLabel: 'Credit INV-293', amount: 300 });
    // NaN fails every comparison, so a check written as `amount <= 0` would let it through.
    expect(refusal(proposeArCredit(START, ISSUED, { lineId: '', amount: Number.NaN, reason: '' }))).toBe(
      'Credit amount must be positive.',
    );
    expect(refusal(openCase({ amount: Number.NaN }))).toBe('Enter an amount of 0 or more.');
  });
});

describe('receipts', () => {
  it('settles nothing with pending funds, and takes a reference once', () => {
    const { data, paymentId = '' } = receive(START, 100, false);
    // An empty list of parts is enough, since the status of the funds is checked before the parts.
    expect(refusal(allocatePayment(data, paymentId, []))).toBe('Pending or failed funds cannot be allocated.');
    expect(refusal(sendArReminder(data, ISSUED, ''))).toMatch(/^A pending receipt/);
    expect(refusal(receive(data, 100, true, ' ach-1 '))).toBe('A receipt with this reference already exists.');
  });

  // With a tolerance of 0.001, a total of 10,000.0005 fits the receipt and 10,000.002 does not.
  // 9,300 fits the receipt but not the balance of 9,200. In the last row the first part is valid
  // by itself, so the unchanged balance shows that it was dropped with the second.
  it.each([
    [4000, 6000.0005, 'not refused', 5200],
    [4000, 6000.002, 'That would over-allocate this receipt.', 9200],
    [9300, 1, 'Allocation exceeds the open balance.', 9200],
    [4000, -1, 'Allocation must be positive.', 9200],
  ])('allocates %d and %d of 10,000 wholly or not at all', (first, second, why, balance) => {
    const { data, paymentId = '' } = receive(START, 10_000);
    const result = allocatePayment(data, paymentId, [
      { invoiceId: ISSUED, amount: first },
      { invoiceId: 'inv-297', amount: second },
    ]);
    expect([refusal(result), invoiceArSummary(result.data, ISSUED)?.balance]).toEqual([why, balance]);
  });

  it('closes a paid invoice, syncs it on the second try, and reopens it on a reversal', () => {
    const { data, paymentId = '' } = receive(START, 9200);
    const pay = (before: PlatformData, amount: number) =>
      done(allocatePayment(before, paymentId, [{ invoiceId: ISSUED, amount }]));
    // Leaves one cent open, which is enough to keep the invoice from closing.
    const nearly = pay(data, 9199.99);
    expect(refusal(closeAndSyncInvoice(nearly, ISSUED))).toBe('Balance is not zero.');
    const closed = done(closeAndSyncInvoice(pay(nearly, 0.01), ISSUED));
    // The closure stands although the first sync fails. The external id arrives with the retry.
    expect(docOf(closed)).toMatchObject({ closure: 'closed', sync: 'failed', syncExternalId: undefined });
    const synced = done(retryInvoiceSync(closed, ISSUED));
    expect(refusal(retryInvoiceSync(synced, ISSUED))).toMatch(/^Already synced/);
    // New allocations go to the front of the list, so index 1 is the 9,199.99 and index 0 the
    // final cent.
    const allocationId = synced.ar?.allocations[1]?.id ?? '';
    const reversed = done(reverseAllocation(synced, allocationId));
    expect(invoiceArSummary(reversed, ISSUED)).toMatchObject({
      balance: 9199.99,
      reminderBlock: 'Payment reversal needs review',
      doc: { closure: 'reopened', sync: 'conflict', syncExternalId: 'QB-inv-293' },
    });
    expect(refusal(reverseAllocation(reversed, allocationId))).toBe('Allocation not found.');
    // The reversal freed the money on the receipt, so it can be allocated again. The balance is
    // zero now, and the review case is what prevents closing.
    expect(refusal(closeAndSyncInvoice(pay(reversed, 9199.99), ISSUED))).toBe('Resolve open holds before closing.');
  });
});

it('lets no vendor send, remind or move money', () => {
  const data = { ...START, user: { ...START.user, role: 'Vendor' } };
  // The empty payment and allocation ids would give a 'not found' message if the permission were
  // not checked first.
  for (const result of [
    send(data, ISSUED),
    sendArReminder(data, ISSUED, ''),
    receive(data, 1),
    allocatePayment(data, '', []),
    reverseAllocation(data, ''),
    closeAndSyncInvoice(data, ISSUED),
    retryInvoiceSync(data, ISSUED),
    proposeArCredit(data, ISSUED, { lineId: '', amount: 1, reason: '' }),
  ]) {
    expect(refusal(result)).toMatch(/^You don't have permission to /);
  }
});
