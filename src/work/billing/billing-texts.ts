/*
 * Turns a billing schedule and its events into the words people read: the message after
 * confirming, the summary of the plan, and a pill, facts and a note for each event. Small
 * predicates for drafts, recurring fees and ended or stopped fees decide which wording applies,
 * and the notes after an edit of the work share some of them. The current day comes in as an
 * argument and is compared as text with the end dates.
 */
import type { PillTone } from '../../kit/StatusPill';
import { formatInvoiceMoney } from '../../state/currencies';
import type { BillingEvent, BillingSchedule } from './billing-api';

export const formatCents = (cents: number, currency?: string) => formatInvoiceMoney(cents / 100, currency);

function laterInvoices({ events, ask_for_approval }: BillingSchedule) {
  // A fee that already has an invoice is counted among the drafts instead, so it isn't announced
  // twice.
  const fees = events.filter(({ bill_when, invoice_id }) => bill_when === 'calendar' && !invoice_id);
  const [fee] = fees;
  if (!fee) return '';
  if (fees.length > 1) {
    const outcome = ask_for_approval ? 'drafts are created' : 'invoices are issued and emailed';
    return ` ${fees.length} recurring fees bill on their calendar days, so those ${outcome} then.`;
  }
  const outcome = ask_for_approval ? 'draft is created' : 'invoice is issued and emailed';
  // A fee without a day bills on day 1, the same default as in `eventNote`.
  return ` ${fee.label || 'The recurring fee'} bills on day ${fee.day_of_month ?? 1}, so its ${outcome} on that day.`;
}

export function billingConfirmationMessage(schedule: BillingSchedule) {
  const count = schedule.events.filter(({ invoice_id }) => invoice_id).length;
  // The count serves as an index: 0 and 1 find their own wording, while 2 finds nothing and falls
  // through to "2 drafts".
  const drafts = ['no drafts yet', '1 draft'][count] ?? `${count} drafts`;
  // Without approval, later recurring invoices go out by themselves, so the hint about waiting is
  // given only if an event has an invoice now.
  const hint = count > 0 || schedule.ask_for_approval ? ' A draft waits until somebody approves or sends it.' : '';
  return `Billing plan confirmed — ${drafts}.${laterInvoices(schedule)}${hint}`;
}

/**
 * A stopped plan counts as confirmed too, because it was billing before and its invoices remain.
 */
export const isConfirmed = ({ status }: BillingSchedule) => status === 'active' || status === 'stopped';

/** The sentence under the heading of a confirmed plan. */
export function scheduleSummary({ status, ask_for_approval, pay_before_progress }: BillingSchedule) {
  // Comes first because a stopped plan creates nothing more, whatever its approval settings say.
  if (status === 'stopped') {
    return 'This plan is stopped. No further invoices will be created. Drafts already created, and invoices already sent, stay as they are.';
  }
  if (!ask_for_approval) {
    return 'Recurring invoices are issued and emailed on the billing day. All others stay drafts until somebody approves or sends them.';
  }
  return pay_before_progress
    ? 'Each payment stays a draft until the person you chose approves it. The next one waits until the previous invoice is paid.'
    : 'Each payment stays a draft until the person you chose approves it.';
}

const DRAFTS = ['scheduled', 'draft', 'in_review'];
/** Whether the event's invoice is still a draft, which may already wait for its approval. */
export const isDraft = ({ invoice_status }: BillingEvent) => DRAFTS.includes(invoice_status ?? '');

/**
 * The order of the checks matters: the state of an existing invoice comes before the state of the
 * fee, so a fee that was turned off after its invoice was paid still reads "Paid".
 */
export function eventPill(event: BillingEvent, today: string): [string, PillTone] {
  const { invoice_status: status, invoice_id, billing_off, bill_when } = event;
  if (isDraft(event)) return ['Draft', 'neutral'];
  if (status === 'issued') return ['Approved', 'info'];
  if (status === 'sent' || status === 'partially_paid') return ['Sent', 'info'];
  if (status === 'paid') return ['Paid', 'success'];
  if (billing_off || isFeeEnded(event, today)) return ['Off', 'neutral'];
  if (bill_when === 'calendar' && !invoice_id) return ['Scheduled', 'info'];
  // Shows a status without wording of its own, such as "voided", as it is, and a dash when there
  // is none.
  return [status || '—', 'accent'];
}

/** Whether the event at `position` waits for an earlier invoice to be paid. */
export const waitsForEarlier = ({ pay_before_progress, events }: BillingSchedule, position: number) =>
  pay_before_progress &&
  events.slice(0, position).some(({ invoice_id, invoice_status }) => invoice_id && invoice_status !== 'paid');

/** The line under an event's name. */
export const eventFacts = (event: BillingEvent, waits: boolean) =>
  [
    event.percent == null ? event.trigger_type : `${event.percent}%`,
    event.occurrence_date,
    event.forecast_date && `est. ${event.forecast_date}`,
    event.schedule_approval_status === 'approved' && 'date approved',
    waits && 'waits for previous milestone',
  ]
    .filter(Boolean)
    .join(' · ');

/** Whether an event is a recurring fee itself, and not one of its dated occurrences. */
export const isRecurringFee = ({ bill_when, occurrence_date }: BillingEvent) =>
  bill_when === 'calendar' && !occurrence_date;
/**
 * Comparing text works for dates written as year, month and day. The end date itself still counts
 * as running, and a fee without one doesn't end.
 */
export const isFeeEnded = ({ recurrence_end }: BillingEvent, today: string) =>
  Boolean(recurrence_end && recurrence_end < today);
export const isFeeOff = (fee: BillingEvent, { status }: BillingSchedule, today: string) =>
  fee.billing_off || status === 'stopped' || isFeeEnded(fee, today);

/** Says when an event is billed. `approverLabel` is a text such as "After Ana approves". */
export function eventNote(event: BillingEvent, schedule: BillingSchedule, approverLabel: string, today: string) {
  const { bill_when, invoice_status, recurrence_end } = event;
  if (bill_when === 'confirm') {
    // A draft in review gets the shorter sentence, although `isDraft` includes it.
    return invoice_status === 'draft' || invoice_status === 'scheduled'
      ? `${approverLabel}. They can approve it from the dashboard without being asked.`
      : `${approverLabel}.`;
  }
  if (bill_when === 'start' || bill_when === 'end') {
    const billedOn = `Billing date ${event.bill_on ?? 'follows the work'}.`;
    return isDraft(event) ? `Draft until somebody approves or sends it. ${billedOn}` : billedOn;
  }
  // A dated occurrence gets no note; the rules below describe the fee it belongs to.
  if (!isRecurringFee(event)) return '';
  // Must precede the check for a fee that is off, which is also true for an ended fee and would
  // hide the advice to choose a new end date.
  if (isFeeEnded(event, today)) return `Ended on ${recurrence_end}. Choose a new end date to turn it back on.`;
  if (isFeeOff(event, schedule, today)) return 'Turned off. No further invoices will be created.';
  const until = recurrence_end ? ` until ${recurrence_end}` : ', with no end date';
  const outcome = schedule.ask_for_approval
    ? 'A draft is created that day for approval.'
    : 'The invoice is issued and emailed that day.';
  return `Bills on day ${event.day_of_month ?? 1}${until}. ${outcome}`;
}
