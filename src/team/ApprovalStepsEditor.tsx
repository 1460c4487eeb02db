import { useId, useRef } from 'react';
import { flushSync } from 'react-dom';
import { LinkButton } from '../kit/Button';
import { AppSelect } from '../kit/fields/AppSelect';
import { NumberField } from '../kit/fields/NumberField';
import { joinParts } from '../lib/formats/names';
import { type EditableApprovalStep, withApprover, withoutStep } from './editable-steps';

type ApprovalStepsEditorProps = {
  steps: EditableApprovalStep[];
  onChange: (steps: EditableApprovalStep[]) => void;
  /** The approvers to choose from by name, without `members`. */
  memberNames: string[];
  /** With `members`, approvers are chosen by id, and every step after the first may start at an amount. */
  members?: { id: string; name: string }[];
  policyName?: string;
  objectNoun?: string;
};

/** An ordered list of approvers that always ends in an empty step for the next one. */
export function ApprovalStepsEditor({
  steps,
  onChange,
  memberNames,
  members,
  policyName = 'policy',
  objectNoun = 'report',
}: ApprovalStepsEditorProps) {
  const headingId = useId();
  const list = useRef<HTMLOListElement>(null);
  const shown = steps.filter((step, index) => !step.placeholder || step.approverName || index === steps.length - 1);
  const offered =
    members?.map(({ id, name }) => ({ value: id, label: name })) ??
    [...new Set(memberNames)].map((name) => ({ value: name, label: name }));

  function choose({ id }: EditableApprovalStep, value: string) {
    const approverName = offered.find((option) => option.value === value)?.label ?? '';
    onChange(withApprover(steps, id, members ? { approverName, approverUserId: value } : { approverName }));
  }
  const setAmount = ({ id }: EditableApprovalStep, minAmount = 0) =>
    onChange(steps.map((step) => (step.id === id ? { ...step, minAmount } : step)));
  function remove({ id }: EditableApprovalStep, index: number) {
    flushSync(() => onChange(withoutStep(steps, id)));
    // The pressed button is gone, so the step that moved up takes the focus.
    list.current?.children[index]?.querySelector('button')?.focus();
  }

  function fieldsOf(step: EditableApprovalStep, index: number) {
    const value = (members ? step.approverUserId : step.approverName) ?? '';
    // An approver who can no longer be chosen is still part of the chain, so the select goes on naming them.
    const isFormer = step.approverName !== '' && !offered.some((option) => option.value === value);
    return (
      <div className="flex min-w-0 flex-1 flex-wrap items-center gap-2">
        <div className="min-w-0 grow basis-full sm:basis-40">
          <AppSelect
            aria-label={`Approver for step ${index + 1}`}
            placeholder="Select approver…"
            className="w-full"
            value={value}
            options={isFormer ? [{ value, label: step.approverName, disabled: true }, ...offered] : offered}
            onChange={(chosen) => choose(step, chosen)}
          />
        </div>
        {members && index === 0 && (
          <p className="flex h-9 w-40 items-center rounded-md bg-sunken px-3 text-ink-2 text-sm">All amounts</p>
        )}
        {members && index > 0 && (
          <NumberField
            aria-label={`Amount from which step ${index + 1} takes part`}
            prefix="≥ $"
            placeholder="All amounts"
            className="w-40 [&_input]:pl-9.5!"
            min={0}
            value={step.minAmount === 0 ? undefined : step.minAmount}
            onChange={(typed) => setAmount(step, typed)}
          />
        )}
        <div className="w-14 text-right text-xs">
          {step.approverName && !step.required && (
            <LinkButton className="tap" onClick={() => remove(step, index)}>
              Remove
            </LinkButton>
          )}
        </div>
        {isFormer && value && (
          <p className="-mt-1 basis-full text-danger text-xs">Can't approve any more. Choose somebody else.</p>
        )}
      </div>
    );
  }

  return (
    <div>
      <p id={headingId} className="mb-2 font-medium text-ink text-xs">
        Approvers
      </p>
      <ol ref={list} aria-labelledby={headingId}>
        {shown.map((step, index) => (
          <li
            key={step.id}
            className="relative flex gap-3 pb-3 not-last:after:absolute not-last:after:top-8 not-last:after:-bottom-1 not-last:after:left-3 not-last:after:w-px not-last:after:bg-edge"
          >
            <span
              aria-hidden="true"
              className={`figures mt-1.5 flex size-6 shrink-0 items-center justify-center rounded-full font-semibold text-2xs ${step.approverName ? 'bg-accent-soft text-accent-ink' : 'border border-field border-dashed text-ink-3'}`}
            >
              {index + 1}
            </span>
            {!members && step.required && step.approverName ? (
              <div className="min-w-0 [overflow-wrap:anywhere]">
                <p className="font-medium text-ink text-sm">{joinParts([step.approverName, step.role])}</p>
                <p className="text-ink-3 text-xs">Required from {policyName}.</p>
              </div>
            ) : (
              fieldsOf(step, index)
            )}
          </li>
        ))}
      </ol>
      <p className="text-ink-3 text-xs">
        {members
          ? `Approvals run in order. A step with an amount only takes part when the total is at or above it; the first step checks every ${objectNoun}.`
          : 'Approvals run in order. Policy steps stay required; you can add more people.'}
      </p>
    </div>
  );
}
