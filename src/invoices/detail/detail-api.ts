/*
 * Reads an invoice with its log, reminders and balance, and carries out the steps that change it.
 * Most changes are described as a Step and go through takeStep, which passes along a way to read
 * the invoice again and recognise the step on it. This is how a change whose answer was lost can
 * be told from one that never arrived. Reminders and payments create new entries, so they are
 * looked for in the e-mail log and the payment list instead.
 */
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { agrees, holds } from '../../lib/requests/holds';
import { apiChange, apiCreate } from '../../lib/requests/writes';
import { getInvoice, type InvoiceMail, listInvoiceSends, patchInvoice, primaryStripeAccountId } from '../invoice-api';
import type { InvoicePayment, InvoiceRecord, InvoiceReminder, InvoiceSend } from '../invoice-record';

/** An invoice with its e-mail log, its reminders and its open balance. */
export type InvoiceFile = {
  invoice: InvoiceRecord;
  sends: InvoiceSend[];
  reminders: InvoiceReminder[];
  /**
   * What is still to be paid, or the invoice's total when the payments name no balance.
   */
  balance: number;
};

const getPayments = (id: number, getToken: TokenGetter) =>
  apiGet<{ balance?: number | null }>(`/invoices/${id}/payments`, getToken);

/**
 * Only null or undefined falls back to the total. A balance of 0, on an invoice paid in full,
 * stays 0.
 */
export const getBalance = async ({ id, total }: InvoiceRecord, getToken: TokenGetter) =>
  Number((await getPayments(id, getToken)).balance ?? total);

/**
 * The four requests run side by side. If one fails the whole read rejects, so a caller never gets
 * a file with parts left out.
 */
export async function getInvoiceFile(id: number, getToken: TokenGetter): Promise<InvoiceFile> {
  const [invoice, sends, reminders, { balance }] = await Promise.all([
    getInvoice(id, getToken),
    listInvoiceSends(id, getToken),
    apiGet<InvoiceReminder[]>(`/invoices/${id}/reminders`, getToken),
    getPayments(id, getToken),
  ]);
  return { invoice, sends, reminders, balance: Number(balance ?? invoice.total) };
}

/** Reads an invoice again, and gives it the primary receiving account unless it has an account or there is none. */
export async function withPaymentAccount(id: number, getToken: TokenGetter) {
  const invoice = await getInvoice(id, getToken);
  const account = primaryStripeAccountId(invoice.stripe_accounts);
  // An account already chosen is kept, so calling this again doesn't replace it. In both cases the
  // freshly read invoice is returned without a write.
  if (invoice.stripe_account_row_id || account === undefined) return invoice;
  return patchInvoice(id, { stripe_account_row_id: account }, getToken);
}

type Step = {
  method?: 'POST' | 'DELETE';
  /** What the step is called in the invoice's address, such as "void". */
  name: string;
  body?: unknown;
  /** Whether the invoice shows the step, should the answer get lost. */
  isDone: (invoice: InvoiceRecord) => boolean;
  /** Whether the invoice shows such a step at all, even if a colleague has taken it with another text. */
  isLike?: (invoice: InvoiceRecord) => boolean;
};

/**
 * The method is POST unless the step says otherwise, and the name becomes the last part of the
 * address.
 */
const takeStep = (id: number, { method = 'POST', name, body, isDone, isLike }: Step, getToken: TokenGetter) =>
  apiChange(method, `/invoices/${id}/${name}`, body, getToken, {
    read: () => getInvoice(id, getToken),
    isDone,
    isLike,
  });

export const voidInvoice = (id: number, getToken: TokenGetter) =>
  takeStep(id, { name: 'void', isDone: ({ status }) => status === 'voided' }, getToken);

export type Refusal = 'changes_requested' | 'rejected';

export function refuseInvoice(id: number, refusal: Refusal, comment: string, getToken: TokenGetter) {
  const step: Step = {
    name: refusal === 'rejected' ? 'reject' : 'request-changes',
    body: { comment },
    // The last decision in the list must carry this comment. An invoice with no decisions yet
    // gives undefined here instead of throwing.
    isDone: ({ approval_decisions }) => agrees(approval_decisions?.at(-1)?.comment, comment),
    // The status alone shows that someone has refused the invoice in this way, whatever they
    // wrote.
    isLike: ({ status }) => status === refusal,
  };
  return takeStep(id, step, getToken);
}

export function setRemindersStopped(id: number, stop: boolean, getToken: TokenGetter) {
  const step: Step = {
    name: stop ? 'reminders/stop' : 'reminders/resume',
    // A missing flag counts as not stopped, so resuming is recognised on an invoice that has no
    // such flag.
    isDone: ({ reminders_stopped }) => Boolean(reminders_stopped) === stop,
  };
  return takeStep(id, step, getToken);
}

export function recordDispute(id: number, note: string, getToken: TokenGetter) {
  const step: Step = {
    name: 'dispute',
    body: { note },
    isDone: ({ dispute_note }) => holds(dispute_note, note),
    isLike: ({ disputed_at }) => Boolean(disputed_at),
  };
  return takeStep(id, step, getToken);
}
/**
 * Uses the same address as recordDispute, with DELETE in place of POST. It is done once no dispute
 * date is left.
 */
export const resolveDispute = (id: number, getToken: TokenGetter) =>
  takeStep(id, { method: 'DELETE', name: 'dispute', isDone: ({ disputed_at }) => !disputed_at }, getToken);

export function recordPromise(id: number, day: string, note: string, getToken: TokenGetter) {
  const step: Step = {
    name: 'promise',
    body: { promise_on: day, note },
    // Day and note are both compared, so an earlier promise for the same day with another note
    // isn't taken for this one.
    isDone: (now) => holds(now, { promise_to_pay_on: day, promise_note: note }),
  };
  return takeStep(id, step, getToken);
}
export const clearPromise = (id: number, getToken: TokenGetter) =>
  takeStep(id, { method: 'DELETE', name: 'promise', isDone: ({ promise_to_pay_on }) => !promise_to_pay_on }, getToken);

type ReminderMail = Omit<InvoiceMail, 'send_me_a_copy'>;

/** Sends the next reminder of the schedule now. The e-mail log shows whether a lost request arrived. */
export const sendScheduledReminder = (id: number, mail: ReminderMail, getToken: TokenGetter): Promise<unknown> =>
  apiCreate(`/invoices/${id}/reminders/send`, mail, getToken, {
    read: () => listInvoiceSends(id, getToken),
    // An entry with another status, such as a failed send, doesn't count as this reminder having
    // gone out.
    isLike: ({ status }) => status === 'accepted',
    shows: { recipients: mail.recipients, subject: mail.subject },
  });

type Receipt = { amount: number; reference: string; confirmed: boolean };
export type PaymentOutcome = { balance: number; invoice_status: InvoiceRecord['status'] };

export function recordPayment(
  { id, currency }: InvoiceRecord,
  receipt: Receipt,
  getToken: TokenGetter,
): Promise<PaymentOutcome> {
  // The server may round the amount to the currency's smallest unit.
  const unit = currency === 'JPY' ? 1 : 0.01;
  // The difference must be smaller than one unit. In JPY, 1000 matches a receipt of 999.6; in
  // other currencies, 10.02 doesn't match 10.00.
  const isTheSame = (amount: number) => Math.abs(amount - receipt.amount) < unit;
  return apiCreate<PaymentOutcome & Partial<InvoicePayment>>(`/invoices/${id}/payments`, receipt, getToken, {
    // Each payment gets the invoice's balance and status added, so that an entry found here has
    // the same shape as the answer to the request.
    async read() {
      const { payments, balance, total, status } = await getInvoice(id, getToken);
      // An amount that matches within rounding is replaced by the receipt's own. Without this, the
      // exact comparisons below would miss a payment that the server had rounded.
      return (payments ?? []).map(({ amount, ...payment }) => ({
        ...payment,
        amount: isTheSame(amount) ? receipt.amount : amount,
        balance: balance ?? total,
        invoice_status: status,
      }));
    },
    isLike: ({ amount }) => amount === receipt.amount,
    shows: { amount: receipt.amount, confirmed: receipt.confirmed },
  });
}
