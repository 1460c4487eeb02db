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
const termsOf = ({ amount, endDate, billWhen }: PaymentItem) => [
  amount,
  endDate,
  billWhen?.dayOfMonth ?? 1,
  billWhen?.frequency ?? 'monthly',
];
const hasTermsOf = (fee: PaymentItem, other?: PaymentItem) => other && looksSame(termsOf(fee), termsOf(other));

/** The fees that the other list lacks. A fee that stands twice in one list needs two in the other. */
function lackedBy(others: PaymentItem[], fees: PaymentItem[]) {
  const free = [...others];
  return fees.filter((fee) => {
    const at = free.findIndex((other) => fee.label === other.label && hasTermsOf(fee, other));
    if (at >= 0) free.splice(at, 1);
    return at < 0;
  });
}

/** The fees that have gone from the plan, or have changed in more than their name. */
function changedFees(before: PaymentItem[], after: PaymentItem[]) {
  const added = lackedBy(before, after);
  // The form keeps the order, so a fee that only got another name stands where it stood.
  return lackedBy(after, before).filter((fee, at) => !hasTermsOf(fee, added[at]));
}

/** In how many points a fee differs from what an event bills. The schedule doesn't tell the frequency. */
function distanceOf({ label, amount = 0, endDate, billWhen }: PaymentItem, event: BillingEvent) {
  const planned = [centsOf(amount), endDate, billWhen?.dayOfMonth ?? 1];
  const billed = [event.amount_cents, event.recurrence_end, event.day_of_month ?? 1];
  // The name counts twice, since only names tell two equal fees apart.
  return (label === event.label ? 0 : 2) + planned.filter((point, at) => !looksSame(point, billed[at])).length;
}

/** Whether a fee that is billed has gone from the plan, or has changed in more than its name. */
function changesBilledFee({ changes, stored }: Edit, running: BillingEvent[]) {
  const before = feesIn(stored);
  const after = feesIn(changes);
  const changed = changedFees(before, after);
  return running.some((event) => {
    // The plan may have been edited since it was confirmed, so an event bills the fee that is most like it.
    const nearest = Math.min(...before.map((fee) => distanceOf(fee, event)));
    const isPutBack = nearest > 0 && after.some((fee) => distanceOf(fee, event) === 0);
    return !isPutBack && changed.some((fee) => distanceOf(fee, event) === nearest);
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
