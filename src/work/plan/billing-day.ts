import { formatDate } from '../../lib/formats/dates';
import { joinParts } from '../../lib/formats/names';
import type { BillWhen, MilestoneSlice, PaymentItem, StoredPaymentPlan } from '../../state/payment-plan';

/** The first and the last day of a work. */
export type WorkDates = { workStart?: string | null; workEnd?: string | null };

/** Where a payment "At start" or "At end" may have a day of its own, and which day of the work counts otherwise. */
const DAYS: { [Moment in BillWhen['type']]?: readonly ['startDate' | 'endDate', keyof WorkDates] } = {
  start: ['startDate', 'workStart'],
  end: ['endDate', 'workEnd'],
};
const daysOf = ({ billWhen }: Pick<PaymentItem, 'billWhen'>) => (billWhen ? DAYS[billWhen.type] : undefined);

/** The day on which a payment "At start" or "At end" is billed, or one of its parts. */
export function billingDay(item: PaymentItem, dates: WorkDates, part?: MilestoneSlice): string | undefined {
  const days = daysOf(part?.billWhen ? part : item);
  if (!days) return undefined;
  const [own, ofWork] = days;
  return part?.[own] || item[own] || dates[ofWork] || undefined;
}

/** The moment of a payment as a plan's list names it: "at end, Jan 15, 2027". */
export function billedWhen(item: PaymentItem, dates: WorkDates, approverLabel: string) {
  const { billWhen, slices } = item;
  if (billWhen?.type === 'calendar') return `day ${billWhen.dayOfMonth ?? 1}`;
  if (billWhen?.type !== 'start' && billWhen?.type !== 'end') {
    return approverLabel.charAt(0).toLowerCase() + approverLabel.slice(1);
  }
  const days = slices?.length ? slices.map((part) => billingDay(item, dates, part)) : [billingDay(item, dates)];
  return joinParts([`at ${billWhen.type}`, ...new Set(days.map((day) => day && formatDate(day)))], ', ');
}

/** Lets the payments that are billed on one of the work's dates follow it when the person changes that date. */
export function planWithDates<Plan extends StoredPaymentPlan>(plan: Plan, before: WorkDates, now: WorkDates): Plan {
  if (plan.kind !== 'items') return plan;
  const items = plan.items.map((item) => {
    const days = daysOf(item);
    if (!days) return item;
    const [own, ofWork] = days;
    const follow = <Row extends PaymentItem | MilestoneSlice>(row: Row): Row =>
      row[own] && row[own] === before[ofWork] ? { ...row, [own]: now[ofWork] || undefined } : row;
    return item.slices ? { ...follow(item), slices: item.slices.map(follow) } : follow(item);
  });
  return { ...plan, items };
}
