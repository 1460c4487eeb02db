import { roundToCents } from '../../lib/formats/cents';
import type { AdditionalFee, BillWhen, PaymentItem, PaymentPlan, StoredPaymentPlan } from '../../state/payment-plan';

/** The moments that all one-time payments of a plan can share. */
export type SharedBillWhenType = Exclude<BillWhen['type'], 'calendar'>;

/** Adds up and rounds to cents. The sum is NaN while a typed number is unreadable. */
export const sumToCents = (values: readonly (number | null | undefined)[]) =>
  roundToCents(values.reduce<number>((sum, value) => sum + (value ?? 0), 0));
export const isAboveZero = (value: number | null | undefined): value is number => (value ?? 0) > 0;

export const isCalendarItem = (item: Pick<PaymentItem, 'billWhen'>) => item.billWhen?.type === 'calendar';
export const isOneTimeItem = (item: PaymentItem) => !item.additional && !isCalendarItem(item);
/** A payment like a commission: it names a percent and needs no amount. */
export const isPercentOfFees = (item: PaymentItem) =>
  isOneTimeItem(item) && isAboveZero(item.percent) && !isAboveZero(item.amount) && !Number.isNaN(item.amount);

/** What a payment comes to in dollars, or undefined while that is not known. */
export function amountOf(item: PaymentItem, pricing: PaymentPlan['pricing'], workAmount: number): number | undefined {
  if (!isShare(item, pricing)) return isAboveZero(item.amount) ? item.amount : undefined;
  return isAboveZero(workAmount) && isAboveZero(item.percent)
    ? roundToCents((workAmount * item.percent) / 100)
    : undefined;
}
/** Whether a payment is a percent of the work's amount. */
export const isShare = (item: PaymentItem, pricing: PaymentPlan['pricing']) =>
  isPercentOfFees(item) || (pricing === 'percent' && isOneTimeItem(item));

export const emptyPaymentPlan = (): PaymentPlan => ({ kind: 'items', items: [] });

export function hasPaymentSchedule(plan?: StoredPaymentPlan | null): boolean {
  if (plan?.kind === 'items') return plan.items?.length > 0;
  if (plan?.kind === 'milestone') return plan.milestones?.length > 0;
  return plan?.kind === 'recurring';
}

/** Brings any stored plan into the form that the editors work on. */
export function paymentPlanFromLegacy(plan?: StoredPaymentPlan | null): PaymentPlan {
  if (!plan || !hasPaymentSchedule(plan)) return emptyPaymentPlan();
  if (plan.kind === 'items') return plan;
  if (plan.kind === 'milestone') {
    return {
      kind: 'items',
      pricing: plan.milestones.every(({ amount }) => isAboveZero(amount)) ? 'fee' : 'percent',
      items: plan.milestones.map(({ label, amount, percent, forecastDate }) => ({
        label,
        // A document's reading may name a third of a sum to more than cents.
        ...(isAboveZero(amount) && { amount: roundToCents(amount) }),
        percent,
        billWhen: { type: 'confirm' },
        ...(forecastDate && { endDate: forecastDate }),
      })),
    };
  }
  const fee: PaymentItem = {
    label: 'Recurring fee',
    billWhen: { type: 'calendar', dayOfMonth: 1, frequency: plan.frequency || 'monthly' },
    ...(plan.start && { startDate: plan.start }),
    ...(plan.end && { endDate: plan.end }),
    hasEndDate: Boolean(plan.end),
    additional: 'subscription',
  };
  return { kind: 'items', pricing: 'fee', items: [fee] };
}

const OWN_MOMENTS: (AdditionalFee | undefined)[] = ['hourly', 'cost_plus', 'retention'];
/** Fees by the hour keep their own moment, or hours would be invoiced before they were worked. */
export const sharesMoment = (item: Pick<PaymentItem, 'billWhen' | 'additional'>) =>
  !isCalendarItem(item) && !OWN_MOMENTS.includes(item.additional);

/** The moment that all payments and parts name. Where they name several, each waits for the confirmation. */
export function sharedBillWhenType(items: readonly PaymentItem[]): SharedBillWhenType {
  const moments = items
    .filter(sharesMoment)
    .flatMap(({ billWhen = { type: 'confirm' }, slices = [] }) => [
      billWhen,
      ...slices.flatMap((part) => part.billWhen ?? []),
    ]);
  const [first = 'confirm', ...others] = new Set(moments.map(({ type }) => type));
  return first === 'calendar' || others.length > 0 ? 'confirm' : first;
}

/** Bills every item that shares the plan's moment, and each of its parts, at that moment. */
export const applySharedBillWhen = (items: readonly PaymentItem[], type: SharedBillWhenType): PaymentItem[] =>
  items.map((item) => {
    if (!sharesMoment(item)) return item;
    const moved = { ...item, billWhen: { type } };
    return item.slices ? { ...moved, slices: item.slices.map((slice) => ({ ...slice, billWhen: { type } })) } : moved;
  });

export function planWithSharedBillWhen<Plan extends StoredPaymentPlan>(plan: Plan): Plan {
  if (plan.kind !== 'items') return plan;
  const items = plan.items ?? [];
  return { ...plan, items: applySharedBillWhen(items, sharedBillWhenType(items)) };
}

function roundHalfToEven(value: number): number {
  const whole = Math.floor(value);
  const fraction = value - whole;
  return fraction > 0.5 || (fraction === 0.5 && whole % 2 !== 0) ? whole + 1 : whole;
}

/** Splits whole cents by percents. The last part takes the rest, so the parts always add up to the total. */
export function splitMilestoneCents(totalCents: number, percents: readonly number[]): number[] {
  if (percents.length === 0) return [];
  const parts = percents.slice(0, -1).map((percent) => roundHalfToEven((totalCents * percent) / 100));
  return [...parts, parts.reduce((rest, part) => rest - part, totalCents)];
}

export const oneTimeFeeTotal = (plan: PaymentPlan) =>
  plan.pricing === 'percent' ? 0 : sumToCents(plan.items.filter(isOneTimeItem).map(({ amount }) => amount));
