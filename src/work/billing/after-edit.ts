import { joinParts } from '../../lib/formats/names';
import { looksSame } from '../../lib/requests/same-record';
import type { PlatformWork } from '../../state/work';
import type { BillingSchedule } from './billing-api';
import { formatCents, isConfirmed, isFeeOff, isRecurringFee } from './billing-texts';

type Changes = Partial<PlatformWork>;

const KEPT = 'The invoices of the confirmed plan stay as they are. Correct the drafts, or add an invoice.';

/** Whether `billingNote` may have something to tell of the changes. */
export const mayChangeBilling = (changes: Changes) =>
  ['payment', 'value', 'startDate', 'dueDate', 'stage'].some((field) => field in changes);

/** Whether the changes should show in the schedule. */
const concernsBilling = (changes: Changes, { events }: BillingSchedule) =>
  'payment' in changes ||
  'value' in changes ||
  ('startDate' in changes && events.some(({ bill_when }) => bill_when === 'start')) ||
  ('dueDate' in changes && events.some(({ bill_when }) => bill_when === 'end'));

function feesAfterCompletion({ stage }: Changes, schedule: BillingSchedule, today: string, currency?: string) {
  const fees = schedule.events.filter((event) => isRecurringFee(event) && !isFeeOff(event, schedule, today));
  if (stage !== 'completed' || fees.length === 0) return '';
  const named = fees.map(
    ({ label, amount_cents }) => `${label || 'Recurring fee'} (${formatCents(amount_cents, currency)})`,
  );
  return `Still billed: ${joinParts(named, ', ')}. Turn off in the payment schedule what has ended.`;
}

/** What to tell somebody who has changed a work, if its plan is confirmed. The schedule was read before and after. */
export function billingNote(
  changes: Changes,
  before: BillingSchedule,
  after: BillingSchedule,
  today: string,
  currency?: string,
) {
  if (!isConfirmed(after)) return '';
  const isKept = concernsBilling(changes, after) && looksSame(before.events, after.events);
  return joinParts([isKept && KEPT, feesAfterCompletion(changes, after, today, currency)], ' ');
}
