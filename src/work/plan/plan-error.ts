import { centsOf } from '../../lib/formats/cents';
import { unreadableNumber } from '../../lib/formats/typed-number';
import type { MilestoneSlice, PaymentItem, StoredPaymentPlan } from '../../state/payment-plan';
import { billingDay, type WorkDates } from './billing-day';
import {
  isAboveZero,
  isCalendarItem,
  isOneTimeItem,
  isPercentOfFees,
  splitMilestoneCents,
  sumToCents,
} from './payment-plan';

type Problem = string | undefined;

function priceProblem(item: PaymentItem, name: string, isByFee: boolean): Problem {
  if (!isByFee && isOneTimeItem(item)) {
    const unreadable = unreadableNumber({ [`The percent of ${name}`]: item.percent });
    return unreadable ?? (isAboveZero(item.percent) ? undefined : `${name} needs a percent above zero.`);
  }
  if (isPercentOfFees(item)) return;
  const unreadable = unreadableNumber({ [`The amount of ${name}`]: item.amount });
  if (unreadable) return unreadable;
  if (!isAboveZero(item.amount)) return `${name} needs an amount above zero.`;
  if (Number(item.amount.toFixed(2)) !== item.amount) {
    return `${name} has more than two decimal places. Enter dollars and cents, such as 100.01.`;
  }
}

/** Checks an item, or one of its parts, which falls back on the item's moment and dates. */
function dateProblem(item: PaymentItem, dates: WorkDates, slice?: MilestoneSlice): Problem {
  const type = (slice?.billWhen ?? item.billWhen)?.type;
  if ((type !== 'start' && type !== 'end') || billingDay(item, dates, slice)) return;
  return `This work bills at the ${type} and needs ${type === 'end' ? 'an end' : 'a start'} date.`;
}

function calendarProblem(item: PaymentItem, name: string): Problem {
  if (!isCalendarItem(item)) return;
  const day = item.billWhen?.dayOfMonth ?? 0;
  if (!(day >= 1 && day <= 28)) return `${name} needs a day of the month from 1 to 28.`;
  if (item.hasEndDate && !item.endDate) return `Add an end date for ${name}, or turn off Has end date.`;
  if (item.slices?.length) return 'A recurring fee cannot be split into milestone percents.';
}

function splitProblem(item: PaymentItem, name: string, isByFee: boolean, dates: WorkDates): Problem {
  const { slices, amount } = item;
  if (!slices?.length) return;
  if (slices.some(isCalendarItem)) return 'A milestone split cannot be a recurring fee.';
  const percents = slices.map(({ percent }) => percent);
  const sum = sumToCents(percents);
  if (Number.isNaN(sum)) return unreadableNumber({ [`A percent in the split of ${name}`]: sum });
  if (sum !== 100) return `${name} splits add up to ${sum}. They need to add up to 100.`;
  if (isByFee && amount != null && splitMilestoneCents(centsOf(amount), percents).some((part) => part <= 0)) {
    return `${name} is too small to split into ${slices.length} parts. Each part needs at least $0.01.`;
  }
  return slices.map((slice) => dateProblem(item, dates, slice)).find(Boolean);
}

/** The first problem of a plan as a sentence, or null when the plan can be saved. */
export function paymentPlanError(plan: StoredPaymentPlan | null | undefined, dates: WorkDates = {}): string | null {
  if (plan?.kind !== 'items' || !plan.items?.length) return null;
  const isByFee = plan.pricing !== 'percent';
  for (const item of plan.items) {
    const name = item.label.trim();
    if (!name) return 'Each payment needs a name.';
    const problem =
      priceProblem(item, name, isByFee) ??
      dateProblem(item, dates) ??
      calendarProblem(item, name) ??
      splitProblem(item, name, isByFee, dates);
    if (problem) return problem;
  }
  const percents = plan.items.filter(isOneTimeItem).map(({ percent }) => percent);
  const sum = sumToCents(percents);
  if (isByFee || percents.length === 0 || sum === 100) return null;
  return `Milestone percents add up to ${sum}. They need to add up to 100.`;
}
