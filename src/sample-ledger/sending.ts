/*
 * Simulates sending invoices and records how the delivery went. The first send issues the
 * document: it takes a number from the template and freezes the terms, and later sends keep both.
 * `sends` holds the newest entry first, so a new send goes to the front, while a retry or an
 * outcome rewrites the first entry. `delivery` repeats the status of that entry and has to change
 * with it, because the next send is judged by both.
 */
import type { PlatformData } from '../state/data';
import type { ArDoc, ArSend } from '../state/ledger';
import type { ActionResult } from '../state/updates';
import { sendBlockers } from './checks';
import { findArDoc, type LedgerData, makeArId } from './ledger';
import {
  appendArAudit,
  arTimeLabel,
  canManageInvoices,
  failResult,
  notPermitted,
  okResult,
  onArDoc,
  saveArDoc,
} from './operation';
import { hydrateReceivables } from './sample-workspace';

export type ArSendRequest = Pick<ArSend, 'recipients' | 'subject' | 'message'> & {
  when: 'now' | 'schedule';
  scheduleFor?: string;
  resend?: boolean;
};

export const DELIVERY_OUTCOMES = ['delivered', 'bounced', 'failed', 'unknown'] as const;

/**
 * Looks at the whole history, not just at the newest send.
 */
const hasSend = ({ sends }: ArDoc, ...statuses: ArSend['status'][]) =>
  sends.some(({ status }) => statuses.includes(status));

function sendRefusal(data: PlatformData, doc: ArDoc, { when, resend }: ArSendRequest): string | undefined {
  const [blocker] = sendBlockers(data, doc);
  if (blocker) return blocker;
  if (hasSend(doc, 'sending', 'queued')) return 'A send is already in progress. Wait before retrying.';
  const isUndelivered = ['failed', 'bounced', 'unknown'].includes(doc.delivery);
  // An explicit resend, a scheduled send, a send after a failed, bounced or unknown delivery, and
  // a first send may pass. What remains is a plain second send of an accepted document, which
  // would be a duplicate.
  if (resend || when !== 'now' || isUndelivered || !hasSend(doc, 'accepted', 'delivered')) return undefined;
  return 'This document was already accepted. Use Resend to deliver the same issued invoice again.';
}

/** Takes the template's first number that no document has, and moves the template past it. */
function takeNumber(data: LedgerData): [issuedNumber: string, data: LedgerData] {
  const { numberPrefix } = data.invoiceTemplate;
  // Documents without a number add undefined, which equals no candidate. Lower case makes INV-293
  // and inv-293 the same number.
  const used = new Set(data.ar.docs.map(({ issuedNumber }) => issuedNumber?.toLowerCase()));
  let number = data.invoiceTemplate.nextNumber;
  // With the prefix 'inv-', next number 293 and INV-293 in use, this stops at 294 and the template
  // continues at 295.
  while (used.has(`${numberPrefix}${number}`.toLowerCase())) number += 1;
  return [
    `${numberPrefix}${number}`,
    { ...data, invoiceTemplate: { ...data.invoiceTemplate, nextNumber: number + 1 } },
  ];
}

export function sendInvoiceSimulated(given: PlatformData, invoiceId: string, request: ArSendRequest): ActionResult {
  if (!canManageInvoices(given)) return notPermitted(given, 'send invoices');
  return onArDoc(given, invoiceId, (data, doc) => {
    const refusal = sendRefusal(data, doc, request);
    if (refusal) return failResult(data, refusal);

    const { recipients, subject, message, scheduleFor: scheduledFor } = request;
    const isScheduled = request.when === 'schedule';
    const status = isScheduled ? 'queued' : 'accepted';
    // The number is taken at the first send, even a scheduled one. `numbered` carries the advanced
    // template, so the steps below must build on it and not on `data`, or the number would be
    // offered again.
    const [issuedNumber, numbered] = doc.issuedNumber ? [doc.issuedNumber, data] : takeNumber(data);
    // The snapshot is kept once it exists, so a resend doesn't replace the terms, PO and currency
    // of the first issue.
    const issued: ArDoc = {
      ...doc,
      docStatus: 'issued',
      issuedNumber,
      delivery: status,
      collection: 'active',
      sends: [
        { id: makeArId(), at: arTimeLabel(), status, recipients, subject, message, scheduledFor, simulated: true },
        ...doc.sends,
      ],
      issuedSnapshot: doc.issuedSnapshot ?? { terms: doc.terms, customerPo: doc.customerPo, currency: doc.currency },
    };
    const sent = saveArDoc(numbered, issued, {
      label: isScheduled ? 'Send scheduled (simulated)' : 'Provider accepted (simulated)',
      detail: `${issuedNumber} · ${recipients.join(', ')}. Due date unchanged.`,
      simulated: true,
    });
    return okResult(
      appendArAudit(sent, {
        action: 'Simulated invoice send',
        objectType: 'invoice',
        objectLabel: issuedNumber,
        after: status,
      }),
      isScheduled
        ? 'Scheduled. This is a simulated send.'
        : `Simulated provider acceptance for ${issuedNumber}. Not proof of delivery.`,
    );
  });
}

export const retryFailedSend = (given: PlatformData, invoiceId: string) =>
  onArDoc(given, invoiceId, (data, doc) => {
    const [newest, ...older] = doc.sends;
    if (!newest) return failResult(data, 'No send to retry.');
    // A queued send gets past this check, so a retry also carries out a scheduled one.
    if (['accepted', 'delivered', 'sending'].includes(newest.status)) {
      return failResult(data, 'Last send succeeded or is in progress. Retry will not create a duplicate.');
    }
    // Rewrites the entry instead of adding one: its id, recipients and text stay, while its status
    // and time are new.
    const retried: ArDoc = {
      ...doc,
      delivery: 'accepted',
      sends: [{ ...newest, status: 'accepted', at: arTimeLabel() }, ...older],
    };
    return okResult(
      saveArDoc(data, retried, {
        label: 'Retried failed send (simulated)',
        detail: 'Same invoice number and due date.',
        simulated: true,
      }),
      'Retry recorded against the same issued invoice. No second document was created.',
    );
  });

/**
 * Sets the outcome of the newest send by hand. After 'failed', 'bounced' or 'unknown' the invoice
 * can be retried or sent anew without `resend`.
 */
export function markDeliveryOutcome(
  given: PlatformData,
  invoiceId: string,
  outcome: (typeof DELIVERY_OUTCOMES)[number],
): ActionResult {
  const data = hydrateReceivables(given);
  const doc = findArDoc(data, invoiceId);
  // An unknown invoice gives an empty list here, so it ends in the same refusal as one that was
  // never sent.
  const [newest, ...older] = doc?.sends ?? [];
  if (!doc || !newest) return failResult(data, 'Nothing to update.');
  const marked = { ...doc, delivery: outcome, sends: [{ ...newest, status: outcome }, ...older] };
  return okResult(
    saveArDoc(data, marked, { label: `Delivery marked ${outcome} (simulated)`, simulated: true }),
    `Simulated outcome: ${outcome}.`,
  );
}
