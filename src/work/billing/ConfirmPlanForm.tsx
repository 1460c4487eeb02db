/*
 * Draws an unconfirmed payment plan with its prices and billing times, next to the fields that
 * must be settled before billing starts. The form keeps no state of its own: the values come in
 * through the choices, and each edit goes back through onChoices or onDate for the parent to store
 * and pass down again. On every render confirmProblem judges the current work and choices, and its
 * answer both blocks the confirm button and is shown beside it.
 */
import { useId } from 'react';
import { PrimaryButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { SelectField } from '../../kit/fields/SelectField';
import { joinParts } from '../../lib/formats/names';
import { formatInvoiceMoney } from '../../state/currencies';
import type { TeamMember } from '../../state/data';
import type { PaymentItem, PaymentPlan } from '../../state/payment-plan';
import type { PlatformWork } from '../../state/work';
import { AskForApproval } from '../plan/AskForApproval';
import { billedWhen } from '../plan/billing-day';
import { amountOf, emptyPaymentPlan, isAboveZero, isShare } from '../plan/payment-plan';
import { endDateOf } from '../work-facts';
import { formatCents } from './billing-texts';
import { confirmProblem, type Milestone, type PlanChoices } from './confirm-plan';

type ConfirmPlanFormProps = {
  work: PlatformWork;
  currency?: string;
  members: TeamMember[];
  viewerId?: number;
  /**
   * Used for payments billed on approval, such as "After Finn Berg approves". The form passes it
   * on to billedWhen and does not build it from the approver chosen here.
   */
  approverLabel: string;
  choices: PlanChoices;
  /**
   * Gets only the fields that changed, so the parent must merge them into the choices it holds
   * instead of replacing them.
   */
  onChoices: (changes: Partial<PlanChoices>) => void;
  /** Gets the estimated date of the milestone at a position. */
  onDate: (at: number, day: string) => void;
  busy: boolean;
  /** Absent for whoever may not change projects: they can only read the form. */
  onConfirm?: () => void;
};

/** A whole amount without cents, and any other with both of their digits. */
const shortMoney = (amount: number, currency?: string) =>
  formatInvoiceMoney(amount, currency, Number.isInteger(amount) ? 0 : 2);

/**
 * Gives the share, the money or both. With a work amount of 20,000, a 50% item without its own
 * amount reads "50% of fees · €10,000" in a plan by fee, and "50% · €10,000" in a plan by percent.
 * If amountOf can't tell the amount, the money is left out.
 */
function priceOf(item: PaymentItem, pricing: PaymentPlan['pricing'], workAmount: number, currency?: string) {
  const amount = amountOf(item, pricing, workAmount);
  const share = `${item.percent ?? 0}%${pricing === 'percent' ? '' : ' of fees'}`;
  return joinParts([isShare(item, pricing) && share, amount !== undefined && shortMoney(amount, currency)]);
}

function shareOf({ percent = 0, amount }: Milestone, workAmount: number, currency?: string) {
  // An amount of the milestone's own wins over its percentage. Otherwise percent / 100 of the work
  // amount, times 100 cents, comes down to workAmount * percent: 25% of 20,000 gives 500,000
  // cents, or 5,000.00. Rounding keeps the cents whole: 33% of 999.99 is 32,999.67 and becomes
  // 33,000.
  const cents = Math.round(isAboveZero(amount) ? amount * 100 : workAmount * percent);
  // Without a milestone amount or a work amount, only the percentage is shown, because a price of
  // zero would be misleading.
  return isAboveZero(amount) || workAmount > 0 ? `${percent}% · ${formatCents(cents, currency)}` : `${percent}%`;
}

/** Shows a plan that is not confirmed yet, and asks who follows it up. */
export function ConfirmPlanForm(props: ConfirmPlanFormProps) {
  const { work, currency, members, viewerId, approverLabel, choices, onChoices, busy, onConfirm } = props;
  // Read from the choices and not from the work's payment, because these milestones already carry
  // the dates the person has entered. The index in this list is what onDate sends back, so the
  // order must stay that of the plan.
  const { milestones } = choices;
  const problemId = useId();
  const problem = confirmProblem(work, choices);
  // For a milestone plan, or none, the fallback lets the list below read items and pricing without
  // checking the kind again.
  const plan = work.payment?.kind === 'items' ? work.payment : emptyPaymentPlan();
  // Builds the options of both selects from the same members. The mark adds a hint after a name:
  // the manager list marks the work's owner, compared by name, and the approver list marks the
  // viewer, compared by id.
  const options = (mark: (member: TeamMember) => string) =>
    members.map((member) => ({ value: member.id, label: member.name + mark(member) }));
  // A disabled fieldset disables the native controls inside it, so one missing onConfirm turns the
  // whole form read-only.
  return (
    <fieldset disabled={!onConfirm} className="grid min-w-0 gap-4">
      <div className="max-w-80">
        <SelectField
          label="Project manager (progress follow-ups)"
          placeholder="Select someone"
          options={options(({ name }) => (name === work.owner ? ' (work owner)' : ''))}
          value={choices.managerId}
          onChange={(managerId) => onChoices({ managerId })}
        />
      </div>
      <ul aria-label="Payments" className="divide-y divide-line border-line border-y empty:hidden">
        {plan.items.map((item, at) => (
          <li key={at} className="figures py-2.5 text-ink-2">
            <span className="font-medium text-ink">{item.label || 'Payment'}</span>
            {' · '}
            {joinParts([
              item.additional && 'additional',
              priceOf(item, plan.pricing, work.value, currency),
              item.slices?.length ? `${item.slices.length} parts` : '',
              billedWhen(item, { workStart: work.startDate, workEnd: endDateOf(work) }, approverLabel),
            ])}
          </li>
        ))}
        {milestones.map((milestone, at) => (
          <li key={at} className="flex flex-wrap items-center justify-between gap-2 py-2.5">
            <div className="min-w-0">
              <p className="font-medium">{milestone.label}</p>
              <p className="figures text-ink-2 text-xs">{shareOf(milestone, work.value, currency)}</p>
            </div>
            <DateField
              label="Estimated date"
              aria-label={`Estimated date for ${milestone.label}`}
              value={milestone.forecastDate ?? ''}
              onChange={(day) => props.onDate(at, day)}
            />
          </li>
        ))}
      </ul>
      <AskForApproval
        checked={choices.asksForApproval}
        onChange={(asksForApproval) => onChoices({ asksForApproval })}
      />
      {choices.asksForApproval && (
        <div className="max-w-80">
          <SelectField
            label="Who approves"
            placeholder="Select someone"
            options={options(({ id }) => (id === String(viewerId) ? ' (you)' : ''))}
            value={choices.approverId}
            onChange={(approverId) => onChoices({ approverId })}
          />
        </div>
      )}
      {onConfirm && (
        <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
          <PrimaryButton disabled={problem !== null} busy={busy} aria-describedby={problemId} onClick={onConfirm}>
            {busy ? 'Activating…' : 'Confirm billing plan'}
          </PrimaryButton>
          <p id={problemId} aria-live="polite" className="min-w-48 flex-1 text-warning text-xs">
            {problem}
          </p>
        </div>
      )}
    </fieldset>
  );
}
