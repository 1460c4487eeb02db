import { unreadableNumber } from '../../lib/formats/typed-number';
import { isEqual } from '../../lib/is-equal';
import type { PaymentPlan } from '../../state/payment-plan';
import type { PlatformWork } from '../../state/work';
import {
  emptyPaymentPlan,
  hasPaymentSchedule,
  oneTimeFeeTotal,
  paymentPlanFromLegacy,
  planWithSharedBillWhen,
} from '../plan/payment-plan';
import { paymentPlanError } from '../plan/plan-error';
import { endDateOf, planApproverId } from '../work-facts';
import {
  skippedStagesForStatus,
  stageForStatus,
  WORK_START_STATUSES,
  type WorkStatus,
  workStatusFromStage,
} from '../work-status';

export type Choice = { id: string; name: string };
export const STAND_ALONE = '__none__';

export const optionsOf = (choices: Choice[]) => choices.map(({ id, name }) => ({ value: id, label: name }));
export const STATUS_OPTIONS = WORK_START_STATUSES.map((status) => ({ value: status, label: status }));

/** The fields of the dialog that edits a work. */
export type WorkForm = {
  companyId: string;
  title: string;
  description: string;
  /** Undefined for an empty field, and NaN for a text that is not a number. */
  amount: number | undefined;
  approverId: string;
  start: string;
  end: string;
  status: WorkStatus;
  plan: PaymentPlan;
};

const withFirst = (first: Choice, others: Choice[]) =>
  first.id && !others.some(({ id }) => id === first.id) ? [first, ...others] : others;
const ownerIdOf = (work: PlatformWork, owners: Choice[]) =>
  work.ownerUserId ?? owners.find(({ name }) => name === work.owner)?.id ?? '';

export const clientChoices = (work: PlatformWork, companies: Choice[]) =>
  withFirst({ id: work.companyId, name: work.companyName || 'Client' }, companies);
export const approverChoices = (work: PlatformWork, owners: Choice[]) =>
  withFirst({ id: ownerIdOf(work, owners), name: work.owner }, owners);

export const formOf = (work: PlatformWork, owners: Choice[]): WorkForm => ({
  companyId: work.companyId || STAND_ALONE,
  title: work.name,
  description: work.request.summary,
  amount: work.value,
  approverId: planApproverId(work) ?? ownerIdOf(work, owners),
  start: work.startDate ?? '',
  end: endDateOf(work),
  status: workStatusFromStage(work),
  plan: paymentPlanFromLegacy(work.payment),
});

const planToSave = (plan: PaymentPlan) =>
  hasPaymentSchedule(plan) ? planWithSharedBillWhen(plan) : emptyPaymentPlan();

export const WRONG_DATE_ORDER = 'The work end date has to be on or after the start.';

export function formProblem({ amount, start, end, plan }: Pick<WorkForm, 'amount' | 'start' | 'end' | 'plan'>) {
  const unreadable = oneTimeFeeTotal(plan) === 0 && unreadableNumber({ Amount: amount });
  if (unreadable) return unreadable;
  if (start && end && end < start) return WRONG_DATE_ORDER;
  return paymentPlanError(planToSave(plan), { workStart: start, workEnd: end });
}

function statusFields(work: PlatformWork, status: WorkStatus): Partial<PlatformWork> {
  const { stage, offer } = stageForStatus(status);
  const skipped = skippedStagesForStatus(status);
  return { stage, offer: { ...work.offer, status: offer }, skippedStages: skipped.length ? skipped : undefined };
}

function clientFields(companyId: string, clients: Choice[]): Partial<PlatformWork> {
  if (companyId === STAND_ALONE) return { companyId: '', companyName: '', companies: [] };
  const client = clients.find(({ id }) => id === companyId);
  return client ? { companyId, companyName: client.name } : {};
}

/**
 * Gives the changed fields of a work, once it has been read again. Some fields are records that are saved whole: made
 * from an older copy, they would undo what a colleague has changed meanwhile.
 */
export type WorkEdit = (stored: PlatformWork) => Partial<PlatformWork>;

/** The fields of a work that belong to what the person has changed in the form since it was `opened`. */
export function changedFields(
  work: PlatformWork,
  opened: WorkForm,
  form: WorkForm,
  clients: Choice[],
): Partial<PlatformWork> {
  const isChanged = (field: keyof WorkForm) => !isEqual(form[field], opened[field]);
  const fees = oneTimeFeeTotal(form.plan);
  const approverUserId = isChanged('approverId') ? form.approverId : planApproverId(work);
  return {
    ...(isChanged('status') && statusFields(work, form.status)),
    ...(isChanged('companyId') && clientFields(form.companyId, clients)),
    ...(isChanged('title') && { name: form.title.trim() }),
    ...(isChanged('description') && { request: { ...work.request, summary: form.description.trim() } }),
    ...(fees > 0 ? isChanged('plan') && { value: fees } : isChanged('amount') && { value: form.amount ?? 0 }),
    ...(isChanged('start') && { startDate: form.start || undefined }),
    ...(isChanged('end') && { dueDate: form.end || '—' }),
    ...(isChanged('plan')
      ? { payment: { ...planToSave(form.plan), approverUserId } }
      : isChanged('approverId') && { payment: { ...paymentPlanFromLegacy(work.payment), approverUserId } }),
  };
}
