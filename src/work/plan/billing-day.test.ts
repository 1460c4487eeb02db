import { expect, it } from 'vitest';
import type { PaymentItem, PaymentPlan } from '../../state/payment-plan';
import { billingDay, planWithDates } from './billing-day';

const [OLD, NEW] = [{ workEnd: '2026-12-15' }, { workEnd: '2027-01-15' }];
const atEnd = (changes: Partial<PaymentItem> = {}): PaymentItem => ({
  label: 'Design',
  billWhen: { type: 'end' },
  ...changes,
});

it.each<[string, PaymentItem, string | undefined]>([
  ['without a day of its own', atEnd(), '2027-01-15'],
  ['on the old end', atEnd({ endDate: '2026-12-15' }), '2027-01-15'],
  ['on a day that a contract names', atEnd({ endDate: '2026-11-30' }), '2026-11-30'],
  ['after an approval', atEnd({ endDate: '2026-12-15', billWhen: { type: 'confirm' } }), undefined],
])('a payment %s follows the end of its project where it should', (_, item, day) => {
  const plan: PaymentPlan = { kind: 'items', items: [item] };
  const [moved = item] = planWithDates(plan, OLD, NEW).items;
  expect(billingDay(moved, NEW)).toBe(day);
});

it('the parts of a payment follow too, and a cleared date leaves none', () => {
  const part = { label: 'Half', percent: 50, endDate: '2026-12-15' };
  const plan: PaymentPlan = { kind: 'items', items: [atEnd({ slices: [part, { ...part, endDate: '2026-12-01' }] })] };
  const daysAfter = (now: typeof NEW) => {
    const [item = atEnd()] = planWithDates(plan, OLD, now).items;
    return item.slices?.map((slice) => billingDay(item, now, slice));
  };
  expect(daysAfter(NEW)).toEqual(['2027-01-15', '2026-12-01']);
  expect(daysAfter({ workEnd: '' })).toEqual([undefined, '2026-12-01']);
});
