import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, onTestFinished } from 'vitest';
import { findBrokenFields } from '../../../tests/broken-fields';
import { guardDoubleClicks } from '../../kit/double-click';
import type { PaymentPlan } from '../../state/payment-plan';
import { PaymentItemsEditor } from './PaymentItemsEditor';

function edit(plan: PaymentPlan) {
  const held = { plan };
  const editor = () => <PaymentItemsEditor plan={held.plan} onChange={onChange} workAmount={2000} />;
  function onChange(next: PaymentPlan) {
    held.plan = next;
    rerender(editor());
  }
  const { rerender } = render(editor());
  return held;
}
const press = (name: string | RegExp) => userEvent.click(screen.getByRole('button', { name }));

it('a second press takes the pricing back only while the plan has no rows', async () => {
  const held = edit({ kind: 'items', pricing: 'fee', items: [], approverUserId: '7' });
  await press('Fees');
  expect(held.plan).toEqual({ kind: 'items', items: [], approverUserId: '7' });
  await press('Percents of the total');
  await press('Add milestone');
  await press('Percents of the total');
  await userEvent.type(screen.getByLabelText('Payment 1 percent'), '12.5');
  expect(screen.getByText('$250.00')).toBeDefined();
});

it('shows unbalanced parts as they are, fills the rest, and ends a split of one part', async () => {
  const slices = ['A', 'B', 'C'].map((label) => ({ label, percent: 33.33 }));
  const held = edit({ kind: 'items', pricing: 'fee', items: [{ label: 'Design', amount: 100, slices }] });
  expect(screen.getAllByText('$33.33')).toHaveLength(3);
  expect(screen.getByText(/add up to 99\.99\./)).toBeDefined();
  await press('Add a part');
  expect(held.plan.items[0]?.slices?.[3]).toEqual({ label: 'Part', percent: 0.01, billWhen: { type: 'confirm' } });
  for (let left = 4; left > 1; left--) await press('Remove slice 1');
  expect(held.plan.items[0]?.slices).toBeUndefined();
  await press('Split this milestone');
  expect(held.plan.items[0]?.slices).toHaveLength(2);
  await press('Use one payment for the whole milestone');
  expect(held.plan.items[0]?.slices).toBeUndefined();
});

it('a payment that is billed by percent shows its share of the work, and never its old fee', async () => {
  const slices = [50, 50].map((percent) => ({ label: 'Half', percent }));
  const item = { label: 'Design', amount: 300, percent: 50, slices };
  edit({ kind: 'items', pricing: 'fee', items: [item, { label: 'Referral', percent: 15 }] });
  expect(screen.getAllByText('$150.00')).toHaveLength(2);
  expect(screen.getByText('15% of fees · $45.00')).toBeDefined();
  await press('Percents of the total');
  expect(screen.getByText('$1,000.00')).toBeDefined();
  expect(screen.getAllByText('$500.00')).toHaveLength(2);
  expect(await findBrokenFields()).toEqual([]);
});

it('a recurring fee needs no billing moment, and forgets its end date when that is turned off', async () => {
  const fee = { label: 'Care', billWhen: { type: 'calendar' }, hasEndDate: true, endDate: '2027-01-01' } as const;
  const held = edit({ kind: 'items', pricing: 'fee', items: [fee] });
  expect(screen.queryByText('Bill when')).toBeNull();
  await userEvent.click(screen.getByLabelText('Has end date'));
  await userEvent.click(screen.getByLabelText('Has end date'));
  expect(held.plan.items).toEqual([{ ...fee, endDate: undefined }]);
  expect(await findBrokenFields()).toEqual([]);
});

it('bills an added milestone with the others, and added cost-plus and retention fees only when they are due', async () => {
  const held = edit({ kind: 'items', pricing: 'fee', items: [{ label: 'Design', billWhen: { type: 'start' } }] });
  await press('Add milestone');
  await press('Add cost-plus');
  await press('Add retention');
  expect(held.plan.items.map(({ billWhen }) => billWhen?.type)).toEqual(['start', 'start', 'confirm', 'confirm']);
  await press('Remove payment 3');
  expect(held.plan.items.map(({ label }) => label)).toEqual(['Design', '', 'Retention']);
});

it('a double click on "Remove" removes one payment or one part, and each key press removes one', async () => {
  onTestFinished(guardDoubleClicks());
  const slices = ['A', 'B', 'C', 'D'].map((label) => ({ label, percent: 25 }));
  const items = ['First', 'Second', 'Third', 'Fourth'].map((label) => ({ label, amount: 100, slices }));
  const held = edit({ kind: 'items', pricing: 'fee', items });
  const labels = (rows: { label: string }[] = []) => rows.map(({ label }) => label);

  await userEvent.dblClick(screen.getAllByRole('button', { name: 'Remove slice 2' })[0] as HTMLElement);
  expect(labels(held.plan.items[0]?.slices)).toEqual(['A', 'C', 'D']);
  await userEvent.dblClick(screen.getByRole('button', { name: 'Remove payment 1' }));
  expect(labels(held.plan.items)).toEqual(['Second', 'Third', 'Fourth']);
  await userEvent.keyboard('{Enter} ');
  expect(labels(held.plan.items)).toEqual(['Fourth']);
});
