import type { TokenGetter } from '../../lib/requests/api';
import type { TeamMember } from '../../state/data';
import { liveNumber } from '../../state/ids';
import type { OlderPaymentPlan } from '../../state/payment-plan';
import type { PlatformWork } from '../../state/work';
import { isAboveZero, isOneTimeItem } from '../plan/payment-plan';
import { paymentPlanError } from '../plan/plan-error';
import { getWork, patchWork } from '../work-api';
import { endDateOf } from '../work-facts';
import { toPlatformWork } from '../work-list';
import { activateBillingSchedule, type BillingSchedule, getBillingSchedule } from './billing-api';

export type Milestone = Extract<OlderPaymentPlan, { kind: 'milestone' }>['milestones'][number];

/** What a person chooses before confirming a plan. */
export type PlanChoices = {
  managerId: string;
  approverId: string;
  asksForApproval: boolean;
  /** The milestones of a plan in the older form, whose dates are entered here. */
  milestones: Milestone[];
};

/** The id of the member who is manager and approver until somebody else is chosen. */
export function presetMemberId({ owner }: PlatformWork, eligible: TeamMember[]) {
  return (eligible.find(({ name }) => name === owner) ?? eligible[0])?.id ?? '';
}

/** The choices that an unconfirmed schedule on the server already holds. */
export function choicesIn({ project_manager_user_id, confirmer_user_id, ask_for_approval }: BillingSchedule) {
  const choices: Partial<PlanChoices> = { asksForApproval: ask_for_approval };
  if (project_manager_user_id) choices.managerId = String(project_manager_user_id);
  if (confirmer_user_id) choices.approverId = String(confirmer_user_id);
  return choices;
}

function planProblem(work: PlatformWork, milestones: Milestone[]) {
  const { payment } = work;
  const amountProblem = work.value > 0 ? null : 'Edit the work and enter its amount first.';
  if (payment?.kind === 'items' && payment.items.length > 0) {
    const problem = paymentPlanError(payment, { workStart: work.startDate, workEnd: endDateOf(work) });
    const sharesTotal = payment.pricing === 'percent' && payment.items.some(isOneTimeItem);
    return problem ?? (sharesTotal ? amountProblem : null);
  }
  if (milestones.length === 0) return 'Edit the work and add a payment first.';
  if (milestones.some(({ forecastDate }) => !forecastDate)) {
    return 'Add an estimated date for every milestone. Used to ask the project manager if work is finished — not to bill automatically.';
  }
  return amountProblem;
}

/** Why the plan can't be confirmed yet, or null. */
export function confirmProblem(
  work: PlatformWork,
  { managerId, approverId, asksForApproval, milestones }: PlanChoices,
) {
  const problem = planProblem(work, milestones);
  if (problem) return problem;
  if (!managerId) return 'Choose a project manager.';
  return asksForApproval && !approverId ? 'Choose who approves.' : null;
}

/** A plan before it is confirmed. A colleague may confirm it first, which gives it a schedule. */
type OpenPlan = { work: PlatformWork; schedule?: BillingSchedule | null };

export const readPlan = async (id: number, getToken: TokenGetter): Promise<OpenPlan> => ({
  work: toPlatformWork(await getWork(id, getToken)),
  schedule: await getBillingSchedule(id, getToken),
});

/** What the person confirms: the amounts and the days of the invoices. */
export const seenOfPlan = ({ work: { value, payment, startDate, dueDate }, schedule }: OpenPlan) => [
  value,
  payment,
  startDate,
  dueDate,
  schedule?.status,
];

/** Saves the choices on the work, then starts its billing. */
export async function confirmPlan(work: PlatformWork, choices: PlanChoices, getToken: TokenGetter) {
  const id = liveNumber(work.id);
  const ask_for_approval = choices.asksForApproval;
  const milestones = choices.milestones.map(({ label, percent, amount, forecastDate }) => ({
    label,
    percent,
    forecastDate,
    amount: isAboveZero(amount) ? amount : undefined,
  }));
  const payment = work.payment?.kind === 'milestone' ? { kind: work.payment.kind, milestones } : undefined;
  await patchWork(id, { payment, ask_for_approval }, getToken);
  return activateBillingSchedule(id, getToken, {
    project_manager_user_id: Number(choices.managerId),
    ask_for_approval,
    confirmer_user_id: ask_for_approval ? Number(choices.approverId) : null,
  });
}
