import { centsOf } from '../../lib/formats/cents';
import { joinParts } from '../../lib/formats/names';
import { looksSame } from '../../lib/requests/same-record';
import type { PaymentItem } from '../../state/payment-plan';
import type { PlatformWork } from '../../state/work';
import { isCalendarItem, paymentPlanFromLegacy } from '../plan/payment-plan';
import type { BillingEvent, BillingSchedule } from './billing-api';
import { formatCents, isConfirmed, isDraft, isFeeOff, isRecurringFee } from './billing-texts';

type Changes = Partial<PlatformWork>;
/** What a person has changed in a work, and the work as it was before. */
type Edit = { changes: Changes; stored: Changes };

const KEPT = 'The invoices of the confirmed plan stay as they are. Correct the drafts, or add an invoice.';
const FEE_KEPT =
  'recurring fee goes on as confirmed: turn it off in the payment schedule, and confirm the new one in another project.';

/** Whether `billingNote` may have something to tell of the changes. */
export const mayChangeBilling = (changes: Changes) =>
  ['payment', 'value', 'startDate', 'dueDate', 'stage'].some((field) => field in changes);

/** Whether the changes should show in the schedule. */
const concernsBilling = (changes: Changes, { events }: BillingSchedule) =>
  'payment' in changes ||
  'value' in changes ||
  ('startDate' in changes && events.some(({ bill_when }) => bill_when === 'start')) ||
  ('dueDate' in changes && events.some(({ bill_when }) => bill_when === 'end'));

const runningFees = (schedule: BillingSchedule, today: string) =>
  schedule.events.filter((event) => isRecurringFee(event) && !isFeeOff(event, schedule, today));

const feesIn = ({ payment }: Changes) => paymentPlanFromLegacy(payment).items.filter(isCalendarItem);

/** What a fee bills, and when. */
function termsOf({ amount, endDate, billWhen }: PaymentItem) {
  return [amount, endDate, billWhen?.dayOfMonth ?? 1, billWhen?.frequency ?? 'monthly'];
}
const hasTermsOf = (fee: PaymentItem, other: PaymentItem) => looksSame(termsOf(fee), termsOf(other));

/** The fees that have no partner of their own among the others. */
function unpaired(
  fees: PaymentItem[],
  others: PaymentItem[],
  isPair: (fee: PaymentItem, other: PaymentItem) => boolean,
) {
  const free = [...others];
  return fees.filter((fee) => {
    const at = free.findIndex((other) => isPair(fee, other));
    if (at >= 0) free.splice(at, 1);
    return at < 0;
  });
}

/** The fees that have gone from the plan, or have changed in more than their name. */
function changedFees(before: PaymentItem[], after: PaymentItem[]) {
  const isSame = (fee: PaymentItem, other: PaymentItem) => fee.label === other.label && hasTermsOf(fee, other);
  // Under a name that another fee had, it is that one that has changed.
  const isRenamed = (fee: PaymentItem, now: PaymentItem) =>
    hasTermsOf(fee, now) && !before.some(({ label }) => label === now.label);
  return unpaired(unpaired(before, after, isSame), unpaired(after, before, isSame), isRenamed);
}

const hasAmountOf = ({ amount = 0 }: PaymentItem, { amount_cents }: BillingEvent) => centsOf(amount) === amount_cents;

/** The fees that an event may bill. Their names come first, since only they tell two equal fees apart. */
function feesOf(event: BillingEvent, fees: PaymentItem[]) {
  const named = fees.filter(({ label }) => label === event.label);
  const alike = fees.filter((fee) => hasAmountOf(fee, event));
  return [named, alike, fees].find(({ length }) => length > 0) ?? [];
}

/** Whether a fee is as the schedule bills it. That doesn't tell how often. */
function isAsBilled({ label, amount = 0, endDate, billWhen }: PaymentItem, event: BillingEvent) {
  const planned = [label, centsOf(amount), endDate, billWhen?.dayOfMonth ?? 1];
  return looksSame(planned, [event.label, event.amount_cents, event.recurrence_end, event.day_of_month ?? 1]);
}

/** Whether a fee that is billed has gone from the plan, or has changed in more than its name. */
function changesBilledFee({ changes, stored }: Edit, running: BillingEvent[]) {
  const before = feesIn(stored);
  const after = feesIn(changes);
  const changed = changedFees(before, after);
  return running.some((event) => {
    const wasAsBilled = before.some((fee) => isAsBilled(fee, event));
    const isPutBack = !wasAsBilled && after.some((fee) => isAsBilled(fee, event));
    return !isPutBack && feesOf(event, before).some((fee) => changed.includes(fee));
  });
}

function keptBilling(edit: Edit, schedule: BillingSchedule, today: string) {
  const running = runningFees(schedule, today);
  const hasOnlyFees = running.length > 0 && schedule.events.every(({ bill_when }) => bill_when === 'calendar');
  const isAboutFee = 'payment' in edit.changes ? changesBilledFee(edit, running) : hasOnlyFees;
  if (!isAboutFee) return KEPT;
  return `${schedule.events.some(isDraft) ? 'Drafts stay as they are, and the' : 'The'} ${FEE_KEPT}`;
}

function feesAfterCompletion({ stage }: Changes, schedule: BillingSchedule, today: string, currency?: string) {
  const fees = runningFees(schedule, today);
  if (stage !== 'completed' || fees.length === 0) return '';
  const named = fees.map(
    ({ label, amount_cents }) => `${label || 'Recurring fee'} (${formatCents(amount_cents, currency)})`,
  );
  return `Still billed: ${joinParts(named, ', ')}. Turn off in the payment schedule what has ended.`;
}

/** What to tell somebody who has changed a work, if its plan is confirmed. The schedule was read before and after. */
export function billingNote(
  edit: Edit,
  before: BillingSchedule,
  after: BillingSchedule,
  today: string,
  currency?: string,
) {
  if (!isConfirmed(after)) return '';
  const { changes } = edit;
  const isKept = concernsBilling(changes, after) && looksSame(before.events, after.events);
  const kept = isKept && keptBilling(edit, after, today);
  return joinParts([kept, feesAfterCompletion(changes, after, today, currency)], ' ');
}
