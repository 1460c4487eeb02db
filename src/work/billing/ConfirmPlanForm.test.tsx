/*
 * Checks how an unconfirmed plan is priced and dated on screen, when a missing project amount
 * holds it back, and how an open schedule fills in the choices. The first test renders the form
 * and reads its list items, while the other two call confirmProblem and choicesIn directly. The
 * payments declared at the top are shared between the tests and differ in what sets their price.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { PaymentItem, PaymentPlan } from '../../state/payment-plan';
import { createWorkRecord } from '../../state/work-updates';
import type { BillingSchedule } from './billing-api';
import { ConfirmPlanForm } from './ConfirmPlanForm';
import { choicesIn, confirmProblem } from './confirm-plan';

const care: PaymentItem = {
  label: 'Care',
  amount: 250,
  additional: 'retainer',
  billWhen: { type: 'calendar', dayOfMonth: 3 },
};
const hours: PaymentItem = { label: 'Hours', amount: 95, additional: 'hourly' };
const share: PaymentItem = { label: 'All', percent: 100 };
/**
 * Design has both an amount and a percentage, so the pricing decides which one counts: €4,000.50
 * by fee, but 50% of 20,000 = €10,000 by percent. Its own end date, Jan 15, 2027, is shown instead
 * of the work's due date. Launch has no billing time, so its line ends with the approver label.
 */
const items: PaymentItem[] = [
  { label: 'Design', amount: 4000.5, percent: 50, billWhen: { type: 'end' }, endDate: '2027-01-15' },
  { label: 'Referral', percent: 50, billWhen: { type: 'start' } },
  care,
  { label: 'Launch', percent: 5 },
];

it.each([
  [
    'fee',
    [
      'Design · €4,000.50 · at end, Jan 15, 2027',
      'Referral · 50% of fees · €10,000 · at start, Oct 1, 2026',
      'Care · additional · €250 · day 3',
      'Launch · 5% of fees · €1,000 · after Finn Berg approves',
    ],
  ],
  [
    'percent',
    [
      'Design · 50% · €10,000 · at end, Jan 15, 2027',
      'Referral · 50% · €10,000 · at start, Oct 1, 2026',
      'Care · additional · €250 · day 3',
      'Launch · 5% · €1,000 · after Finn Berg approves',
    ],
  ],
] as const)('a plan by %s lists what each payment will be billed at, and when', (pricing, lines) => {
  const work = createWorkRecord({ name: 'Signs', type: 'project', companyId: '', companyName: '', owner: '' });
  const choices = { managerId: '', approverId: '', asksForApproval: false, milestones: [] };
  render(
    <ConfirmPlanForm
      work={{
        ...work,
        value: 20_000,
        startDate: '2026-10-01',
        dueDate: '2026-12-31',
        payment: { kind: 'items', pricing, items },
      }}
      choices={choices}
      members={[]}
      currency="EUR"
      approverLabel="After Finn Berg approves"
      busy={false}
      onChoices={vi.fn()}
      onDate={vi.fn()}
      onConfirm={vi.fn()}
    />,
  );
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual(lines);
});

it.each<[string, PaymentPlan['pricing'], PaymentPlan['items'], string | null]>([
  ['shares of the total', 'percent', [share, care], 'Edit the work and enter its amount first.'],
  ['a recurring fee alone', 'percent', [care], null],
  ['hours', 'percent', [hours], null],
  ['a commission', 'fee', [share], null],
])('in a project without an amount, a plan of %s waits only if it needs one', (_, pricing, payments, told) => {
  const work = createWorkRecord({ name: 'Signs', type: 'project', companyId: '', companyName: '', owner: '' });
  // The manager is filled in for every row, so the rows differ only in their pricing and payments.
  const choices = { managerId: '7', approverId: '', asksForApproval: false, milestones: [] };
  expect(confirmProblem({ ...work, payment: { kind: 'items', pricing, items: payments } }, choices)).toBe(told);
});

it('starts from the people whom an open schedule names already', () => {
  // The cast allows a schedule with just the three fields that matter here. The numeric user ids
  // must come back as strings, because the form's selects compare them with member ids.
  const schedule = { project_manager_user_id: 7, confirmer_user_id: 8, ask_for_approval: true } as BillingSchedule;
  expect(choicesIn(schedule)).toEqual({ managerId: '7', approverId: '8', asksForApproval: true });
});
