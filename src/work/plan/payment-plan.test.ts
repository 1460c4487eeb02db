import fc from 'fast-check';
import { expect, it } from 'vitest';
import type { PaymentItem, PaymentPlan } from '../../state/payment-plan';
import { estimateToDays, forecastDateFromDueHint, forecastDateFromEstimateDays } from './forecast';
import { oneTimeFeeTotal, paymentPlanFromLegacy, planWithSharedBillWhen, splitMilestoneCents } from './payment-plan';
import { paymentPlanError } from './plan-error';

const MONTHLY = { type: 'calendar', dayOfMonth: 1, frequency: 'monthly' } as const;
const plan = (items: Partial<PaymentItem>[], pricing?: PaymentPlan['pricing']): PaymentPlan => ({
  kind: 'items',
  pricing,
  items: items.map((item) => ({ label: 'Design', ...item })),
});
const parts = (...percents: number[]) => percents.map((percent) => ({ label: 'Part', percent }));

const UNREADABLE = "can't be read. Write a number such as 1,200 or 12.50.";

const cents = fc.integer({ min: 1, max: 1e11 });
/** Percents with two decimals that add up to 100. */
const percents = fc
  .uniqueArray(fc.integer({ min: 1, max: 9999 }), { maxLength: 11 })
  .map((cuts) => [...cuts.sort((a, b) => a - b), 10_000].map((cut, at, all) => (cut - (all[at - 1] ?? 0)) / 100));

it.each([
  [103, [50, 50], [52, 51]],
  [101, [50, 50], [50, 51]],
  [100, [33.33, 33.33, 33.34], [33, 33, 34]],
])('splits %i cents by %j into %j', (total, shares, expected) => {
  expect(splitMilestoneCents(total, shares)).toEqual(expected);
});

it('splits any total into whole cents that add up to it and stay near their shares', () => {
  fc.assert(
    fc.property(cents, percents, (total, shares) => {
      const split = splitMilestoneCents(total, shares);
      expect(split.filter(Number.isInteger)).toHaveLength(shares.length);
      expect(split.reduce((sum, part) => sum + part)).toBe(total);
      for (const [at, share] of shares.entries()) {
        const slack = at === shares.length - 1 ? shares.length / 2 : 0.501;
        expect(Math.abs((split[at] ?? 0) - (total * share) / 100)).toBeLessThanOrEqual(slack);
      }
    }),
  );
});

it('accepts any amounts in cents, and adds up the one-time fees exactly', () => {
  fc.assert(
    fc.property(fc.array(cents, { maxLength: 30 }), (amounts) => {
      const others = [{ amount: 7, additional: 'retainer' } as const, { amount: 9, billWhen: MONTHLY }];
      const fees = plan([...amounts.map((amount) => ({ amount: amount / 100 })), ...others]);
      expect(paymentPlanError(fees)).toBeNull();
      expect(oneTimeFeeTotal(fees)).toBe(amounts.reduce((sum, amount) => sum + amount, 0) / 100);
      expect(oneTimeFeeTotal({ ...fees, pricing: 'percent' })).toBe(0);
    }),
  );
});

it('accepts any percents that make 100, for milestones and for splits', () => {
  fc.assert(
    fc.property(percents, (shares) => {
      expect(paymentPlanError(plan(parts(...shares), 'percent'))).toBeNull();
      expect(paymentPlanError(plan([{ amount: 5000, slices: parts(...shares) }]))).toBeNull();
    }),
  );
});

it.each<[PaymentPlan, string | null]>([
  [plan([{ label: ' ' }]), 'Each payment needs a name.'],
  [plan([{ amount: -1 }]), 'Design needs an amount above zero.'],
  [plan([{ amount: 100.005 }]), 'Design has more than two decimal places. Enter dollars and cents, such as 100.01.'],
  [plan([{ percent: 10 }]), null],
  [plan([{ amount: Number.NaN, percent: 10 }]), `The amount of Design ${UNREADABLE}`],
  [plan([{ percent: Number.NaN }], 'percent'), `The percent of Design ${UNREADABLE}`],
  [plan([{ amount: 5, slices: parts(100, Number.NaN) }]), `A percent in the split of Design ${UNREADABLE}`],
  [plan([{ amount: 5 }], 'percent'), 'Design needs a percent above zero.'],
  [plan([{ amount: 5, billWhen: { type: 'start' } }]), null],
  [plan([{ amount: 5, billWhen: { type: 'end' } }]), 'This work bills at the end and needs an end date.'],
  [plan([{ amount: 5, billWhen: { type: 'calendar' } }]), 'Design needs a day of the month from 1 to 28.'],
  [plan([{ amount: 5, billWhen: MONTHLY, hasEndDate: true }]), 'Add an end date for Design, or turn off Has end date.'],
  [
    plan([{ amount: 5, billWhen: MONTHLY, slices: parts(100) }]),
    'A recurring fee cannot be split into milestone percents.',
  ],
  [plan([{ amount: 5, slices: parts(50, 49.5) }]), 'Design splits add up to 99.5. They need to add up to 100.'],
  [
    plan([{ amount: 0.01, slices: parts(50, 50) }]),
    'Design is too small to split into 2 parts. Each part needs at least $0.01.',
  ],
  [
    plan([...parts(40, 50), { amount: 5, percent: 10, billWhen: MONTHLY }], 'percent'),
    'Milestone percents add up to 90. They need to add up to 100.',
  ],
])('finds the first problem of plan %#', (given, problem) => {
  expect(paymentPlanError(given, { workStart: '2031-01-01' })).toBe(problem);
});

it.each<[string, Partial<PaymentItem>[], string[]]>([
  ['one moment', [{ billWhen: { type: 'start' } }, { billWhen: { type: 'start' } }], ['start', 'start']],
  ['several', [{ billWhen: { type: 'start' } }, { billWhen: { type: 'end' } }], ['confirm', 'confirm']],
  ['one and none', [{ billWhen: { type: 'start' } }, {}], ['confirm', 'confirm']],
  ['a calendar', [{ billWhen: MONTHLY }, { billWhen: { type: 'end' } }], ['calendar', 'end']],
  [
    'hours',
    [{ billWhen: { type: 'confirm' }, additional: 'hourly' }, { billWhen: { type: 'start' } }],
    ['confirm', 'start'],
  ],
])('bills payments that name %s at %j', (_, given, expected) => {
  expect(planWithSharedBillWhen(plan(given)).items.map(({ billWhen }) => billWhen?.type)).toEqual(expected);
});

it('bills the parts of a payment at the moment of the plan, which waits where the parts name several', () => {
  const momentsOf = (...types: ('start' | 'confirm')[]) => {
    const slices = types.map((type) => ({ label: 'Part', percent: 50, billWhen: { type } }));
    const [item] = planWithSharedBillWhen(plan([{ billWhen: { type: 'start' }, slices }])).items;
    return [item, ...(item?.slices ?? [])].map((one) => one?.billWhen?.type);
  };
  expect(momentsOf('start', 'confirm')).toEqual(['confirm', 'confirm', 'confirm']);
  expect(momentsOf('start', 'start')).toEqual(['start', 'start', 'start']);
});

it('converts the older forms of a plan', () => {
  const milestones = [
    { label: 'A', percent: 40, amount: 4.0001, forecastDate: '2031-02-01' },
    { label: 'B', percent: 60 },
  ];
  expect(paymentPlanFromLegacy({ kind: 'milestone', milestones })).toMatchObject({
    pricing: 'percent',
    items: [{ amount: 4, endDate: '2031-02-01' }, { percent: 60 }],
  });
  const priced = milestones.map((milestone) => ({ ...milestone, amount: 4 }));
  expect(paymentPlanFromLegacy({ kind: 'milestone', milestones: priced }).pricing).toBe('fee');
  expect(paymentPlanFromLegacy({ kind: 'recurring', end: '2031-06-30' }).items).toEqual([
    { label: 'Recurring fee', billWhen: MONTHLY, endDate: '2031-06-30', hasEndDate: true, additional: 'subscription' },
  ]);
});

it.each([
  ['January 15', '2031-12-10', '2032-01-15'],
  ['December 20', '2032-01-10', '2031-12-20'],
  ['March 1', '2031-03-31', '2031-03-01'],
  ['March 1', '2031-04-02', '2032-03-01'],
  ['January 15, 2031', '2031-12-10', '2031-01-15'],
])('takes %s for the next such day on %s', (hint, today, expected) => {
  expect(forecastDateFromDueHint(hint, new Date(`${today}T12:00`))).toBe(expected);
});

it('forecasts dates from estimates, and from hints that are only a date', () => {
  expect([estimateToDays(2, 'weeks'), estimateToDays(1.5, 'months'), estimateToDays(-3)]).toEqual([14, 45, 0]);
  expect(forecastDateFromEstimateDays(3, new Date(2031, 0, 30))).toBe('2031-02-02');
  const hints = ['Sept. 5, 2031', '2031-03-04', 'Due March 15', 'Feb 30', 'Net 30'];
  expect(hints.map((hint) => forecastDateFromDueHint(hint))).toEqual([
    '2031-09-05',
    '2031-03-04',
    undefined,
    undefined,
    undefined,
  ]);
});
