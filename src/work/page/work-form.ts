import { type NamedCompany, withDistinctNames } from '../../companies/distinct-names';
import { unreadableNumber } from '../../lib/formats/typed-number';
import { looksSame, type Parts } from '../../lib/requests/same-record';
import type { PaymentItem, PaymentPlan } from '../../state/payment-plan';
import type { PlatformWork } from '../../state/work';
import { planWithDates } from '../plan/billing-day';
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

export type Choice = NamedCompany & { id: string };
export const STAND_ALONE = '__none__';

export const optionsOf = (choices: Choice[]) =>
  withDistinctNames(choices).map(({ id, name }) => ({ value: id, label: name }));
export const STATUS_OPTIONS = WORK_START_STATUSES.map((status) => ({ value: status, label: status }));

/** The fields of the dialog that edits a work. */
export type WorkForm = {
  /** The work that the fields were filled from. */
  work: PlatformWork;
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

/** How the work's changed fields are saved. */
export type WorkSaving = {
  /** Reads the work as it is stored now. */
  read: () => Promise<PlatformWork>;
  send: (changes: Partial<PlatformWork>, stored: PlatformWork) => Promise<unknown>;
};

/** A payment has no id. One that was renamed counts as removed and added. */
export const WORK_PARTS: Parts<WorkForm> = { plan: { items: ({ label }: PaymentItem) => label } };

export const formOf = (work: PlatformWork, owners: Choice[]): WorkForm => ({
  work,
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

const WRONG_DATE_ORDER = 'The work end date has to be on or after the start.';

const datesOf = ({ start, end }: Pick<WorkForm, 'start' | 'end'>) => ({ workStart: start, workEnd: end });

/** The form with its payments on the days that belong to its changed dates. */
export const withPaymentDays = (shown: WorkForm, form: WorkForm): WorkForm => ({
  ...form,
  plan: planWithDates(form.plan, datesOf(shown), datesOf(form)),
});

type Checked = Pick<WorkForm, 'amount' | 'start' | 'end' | 'plan'>;

export function amountOrDatesProblem({ amount, plan, start, end }: Checked): string | null {
  const unreadable = oneTimeFeeTotal(plan) === 0 && unreadableNumber({ Amount: amount });
  if (unreadable) return unreadable;
  return start && end && end < start ? WRONG_DATE_ORDER : null;
}
export const planProblem = ({ plan, ...dates }: Checked) => paymentPlanError(planToSave(plan), datesOf(dates));

export const formProblem = (form: Checked) => amountOrDatesProblem(form) ?? planProblem(form);

const CHECKED = ['amount', 'start', 'end', 'plan'] as const;
/** Checks what the person has changed. A stored plan may lack something, which must not keep a title from being saved. */
export const editProblem = (shown: WorkForm, form: WorkForm) =>
  CHECKED.every((field) => looksSame(form[field], shown[field])) ? null : formProblem(form);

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

/** The fields of a work in which the form differs from how the work is `stored`. */
export function changedFields(stored: WorkForm, form: WorkForm, clients: Choice[]): Partial<PlatformWork> {
  const { work } = stored;
  const isChanged = (field: keyof WorkForm) => !looksSame(form[field], stored[field]);
  const changes: Partial<PlatformWork> = {};
  if (isChanged('status')) Object.assign(changes, statusFields(work, form.status));
  if (isChanged('companyId')) Object.assign(changes, clientFields(form.companyId, clients));
  if (isChanged('title')) changes.name = form.title.trim();
  if (isChanged('description')) changes.request = { ...work.request, summary: form.description.trim() };
  if (isChanged('start')) changes.startDate = form.start || undefined;
  if (isChanged('end')) changes.dueDate = form.end || '—';

  // The fees of the plan take the place of a typed amount.
  const fees = oneTimeFeeTotal(form.plan);
  const hasFees = fees > 0;
  if (hasFees && isChanged('plan')) changes.value = fees;
  if (!hasFees && isChanged('amount')) changes.value = form.amount ?? 0;

  if (isChanged('plan') || isChanged('approverId')) {
    const plan = isChanged('plan') ? planToSave(form.plan) : paymentPlanFromLegacy(work.payment);
    const approverUserId = isChanged('approverId') ? form.approverId : planApproverId(work);
    changes.payment = { ...plan, approverUserId };
  }
  return changes;
}
