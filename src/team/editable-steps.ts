import type { ApprovalStep } from '../state/data';

/** A row of the approver editor. The `placeholder` is the empty row at the end, which takes the next approver. */
export type EditableApprovalStep = ApprovalStep & { id: string; placeholder?: boolean };

const emptyStep = (id: string): EditableApprovalStep => ({ id, approverName: '', required: false, placeholder: true });

let addedSteps = 0;
const newPlaceholderStepId = () => `extra-added-${++addedSteps}`;

export function toEditableSteps(steps: ApprovalStep[] = [], withPlaceholder = true): EditableApprovalStep[] {
  const rows = steps.map((step, index) => ({ ...step, id: `step-${index}-${step.approverName}` }));
  return withPlaceholder ? [...rows, emptyStep(`extra-${rows.length}`)] : rows;
}

function toApprovalStep({ approverName, role, required, approverUserId, minAmount }: EditableApprovalStep) {
  const step: ApprovalStep = { approverName: approverName.trim(), role, required };
  if (approverUserId) step.approverUserId = approverUserId;
  if (minAmount !== undefined) step.minAmount = minAmount;
  return step;
}

/** The rows that name an approver, as steps of a rule. */
export const toApprovalSteps = (rows: EditableApprovalStep[]): ApprovalStep[] =>
  rows.filter(({ approverName }) => approverName.trim()).map(toApprovalStep);

/** Sets a row's approver. When that fills the last row, an empty one follows it. */
export function withApprover(
  rows: EditableApprovalStep[],
  id: string,
  approver: Pick<ApprovalStep, 'approverName' | 'approverUserId'>,
) {
  const next = rows.map((row) => (row.id === id ? { ...row, ...approver, placeholder: false } : row));
  const last = next.at(-1);
  return last?.approverName.trim() && !last.placeholder ? [...next, emptyStep(newPlaceholderStepId())] : next;
}

export function withoutStep(rows: EditableApprovalStep[], id: string) {
  const left = rows.filter((row) => row.id !== id);
  return left.some((row) => row.placeholder) ? left : [...left, emptyStep(newPlaceholderStepId())];
}

/** Why steps without a member can't be saved. The empty row at the end counts once it has an amount. */
export function missingMember(steps: (ApprovalStep & Pick<EditableApprovalStep, 'placeholder'>)[]) {
  const at = steps.findIndex(
    ({ approverUserId, placeholder, minAmount = 0 }) => !approverUserId && !(placeholder && minAmount === 0),
  );
  return at < 0 ? undefined : `Step ${at + 1} names no member. Choose one for it.`;
}
