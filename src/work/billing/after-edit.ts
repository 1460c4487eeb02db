import { roundToCents } from '../../lib/formats/cents';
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

const hasAmountOf = ({ amount = 0 }: PaymentItem, { amount_cents }: BillingEvent) =>
  roundToCents(amount) === amount_cents / 100;
const isBilledAs = (fee: PaymentItem, event: BillingEvent) => fee.label === event.label && hasAmountOf(fee, event);

/** Whether the changed plan has a fee no more, or with another amount. */
const lacksFee = (changes: Changes, event: BillingEvent) => !feesIn(changes).some((fee) => hasAmountOf(fee, event));

const countOf = (fee: PaymentItem, fees: PaymentItem[]) => fees.filter((one) => looksSame(one, fee)).length;
const holdsAll = (fees: PaymentItem[], others: PaymentItem[]) =>
  others.every((other) => countOf(other, fees) >= countOf(other, others));

/** Whether the plan was edited, and each of its fees is as it was before, or at least each that is billed. */
function leavesFees({ changes, stored }: Edit, running: BillingEvent[]) {
  if (!('payment' in changes)) return false;
  const before = feesIn(stored);
  const after = feesIn(changes);
  const billed = before.filter((fee) => running.some((event) => isBilledAs(fee, event)));
  return holdsAll(after, before) || (billed.length >= running.length && holdsAll(after, billed));
}

function keptBilling(edit: Edit, schedule: BillingSchedule, today: string) {
  const { changes } = edit;
  const running = runningFees(schedule, today);
  if (leavesFees(edit, running)) return KEPT;
  const isFeeChanged = 'payment' in changes && running.some((fee) => lacksFee(changes, fee));
  const hasOnlyFees = running.length > 0 && schedule.events.every(({ bill_when }) => bill_when === 'calendar');
  if (!isFeeChanged && !hasOnlyFees) return KEPT;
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
