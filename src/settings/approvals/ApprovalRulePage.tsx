/*
 * Shows one approval rule, with a switch that turns it on or off and an editor for its chain of
 * steps. The steps on screen come from the stored rule until a person changes one; from then on a
 * draft holds them, together with the steps it was based on. The switch and the steps both save
 * through `onSave`, one at a time because they share `busy`, and pass what was shown beside what
 * is wanted. When `roles` is given, the chain is built from members who may approve; without it,
 * from plain names.
 */
import { type ReactNode, useState } from 'react';
import { LinkButton, PrimaryButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { Note } from '../../kit/Note';
import { SectionTitle } from '../../kit/SectionTitle';
import { Surface } from '../../kit/Surface';
import { EmptyState } from '../../kit/states';
import { useKeptFocus } from '../../kit/use-kept-focus';
import { useSaving } from '../../kit/use-saving';
import { useUnsaved } from '../../kit/use-unsaved';
import { unreadableNumber } from '../../lib/formats/typed-number';
import type { FormEdit } from '../../lib/requests/same-record';
import type { ApprovalRule, ApprovalStep, TeamMember } from '../../state/data';
import type { PermissionKey } from '../../state/roles';
import { ApprovalStepsEditor } from '../../team/ApprovalStepsEditor';
import { type EditableApprovalStep, missingMember, toApprovalSteps, toEditableSteps } from '../../team/editable-steps';
import type { PermissionMatrix } from '../../team/permission-matrix';
import { hasRole } from '../../team/role-api';

type EditorProps = {
  rule: ApprovalRule;
  members: TeamMember[];
  canManage: boolean;
  /** The roles and their rights. Undefined for a chain of names. */
  roles?: PermissionMatrix;
  /** Saves the rule and reports the outcome itself. Once it resolves, `rule` is the saved one. */
  onSave: (edit: FormEdit<ApprovalRule>) => unknown;
};
type ApprovalRulePageProps = Omit<EditorProps, 'rule'> & {
  rule?: ApprovalRule;
  onBack: () => void;
  /** Stands in place of the editor while the rule or the members have not been read. */
  unread?: ReactNode;
};

/**
 * `unread` wins over `rule`, so a rule that is still loading is not reported as missing. The `key`
 * mounts a fresh editor when another rule opens; without it, the draft of one rule would carry
 * over to the next.
 */
export const ApprovalRulePage = ({ rule, onBack, unread, ...editor }: ApprovalRulePageProps) => (
  <div className="max-w-2xl">
    <LinkButton className="tap mb-3 text-sm" onClick={onBack}>
      ← Back to approval rules
    </LinkButton>
    {unread ||
      (rule ? (
        <ApprovalRuleEditor key={rule.id} rule={rule} {...editor} />
      ) : (
        <EmptyState title="This approval rule does not exist." />
      ))}
  </div>
);

/**
 * An object type that is not listed here has no permission to look for, so with `roles` given
 * nobody is eligible to approve it, and the editor calls the object an "item".
 */
const KINDS: Record<string, { permission: PermissionKey; noun: string } | undefined> = {
  invoice: { permission: 'approve_invoices', noun: 'invoice' },
  expense_report: { permission: 'view_bills', noun: 'report' },
};

/** In a chain of members, the first one is required and decides on every amount. */
const asMemberChain = (steps: ApprovalStep[]) =>
  steps.map((step, index) => ({ ...step, required: index === 0, minAmount: index === 0 ? 0 : (step.minAmount ?? 0) }));

/** In a chain of names, each position stays as required as it was, and there is always an approver. */
function asNameChain(steps: ApprovalStep[], stored: ApprovalStep[], fallback = 'Admin'): ApprovalStep[] {
  // An emptied chain turns into a single required step, so a rule of names is not saved without an
  // approver.
  if (steps.length === 0) return [{ approverName: fallback, required: true }];
  // The flag belongs to the position, not to the person: if the stored steps are required and
  // optional, swapping the two names still gives required and optional. A step past the end of the
  // stored chain keeps its own flag, unless it is the first.
  return steps.map((step, index) => ({
    ...step,
    required: stored[index]?.required ?? (index === 0 || step.required),
  }));
}

function ApprovalRuleEditor({ rule, members, canManage, roles, onSave }: EditorProps) {
  /** Until the person changes a step, the stored ones show, which a colleague may change. */
  const [edited, setEdited] = useState<{ rows: EditableApprovalStep[]; shown: ApprovalStep[] }>();
  // `shown` stays at the steps the draft began from, even if `rule.steps` changes meanwhile, so
  // that a save can tell the person's changes from a colleague's.
  const { rows, shown } = edited ?? { rows: toEditableSteps(rule.steps), shown: rule.steps };
  const { busy, busyWith, save } = useSaving<'switch' | 'steps'>();
  useUnsaved(edited !== undefined && !busy);
  /** Why the steps can't be saved as they are. What the server refuses, `onSave` reports. */
  const [refusal, setRefusal] = useState<string>();
  // Called with nothing, this drops the draft and the stored steps show again, which is how Reset
  // works. Either way an earlier refusal goes, since it spoke of other rows.
  const show = (next?: typeof edited) => {
    setEdited(next);
    setRefusal(undefined);
  };
  const area = useKeptFocus<HTMLFieldSetElement>(busy);
  const kind = KINDS[rule.objectType];
  const memberNames = members.filter(({ status }) => status === 'Active').map(({ name }) => name);
  // Stays undefined without `roles`, and so does `eligible`. The rest of the editor reads that as
  // a chain of names, which is different from an empty list, where members are expected but none
  // qualifies.
  const mayApprove = roles?.filter(({ permissions }) => kind && permissions.includes(kind.permission));
  const eligible =
    mayApprove &&
    members.filter((member) => member.status !== 'Disabled' && mayApprove.some((role) => hasRole(member, role)));

  function flip() {
    // Only turning the rule on needs members in its steps. Turning it off goes through even with a
    // step that lacks one.
    const unnamed = eligible && !rule.enabled ? missingMember(rows) : undefined;
    setRefusal(unnamed);
    // Just `enabled` differs from the stored rule, so a draft of the steps is not sent along and
    // stays on screen. With no draft of its own to refresh, the switch passes an empty `show`.
    const edit = { shown: rule, typed: { ...rule, enabled: !rule.enabled }, show() {} };
    if (!unnamed) void save(() => onSave(edit), 'switch');
  }
  function saveSteps() {
    const named = toApprovalSteps(rows);
    // For members, minimum amounts of 500, none and 1000 become 0, 0 and 1000. For names, the
    // first active member fills an emptied chain, or "Admin" if nobody is active.
    const steps = eligible ? asMemberChain(named) : asNameChain(named, shown, memberNames[0]);
    const amounts = steps.map(({ minAmount }, index) => [`The amount of step ${index + 1}`, minAmount]);
    // A missing member is reported before an unreadable amount. Chains of names skip both checks,
    // because `eligible` is undefined there.
    const why = eligible && (missingMember(rows) ?? unreadableNumber(Object.fromEntries(amounts)));
    setRefusal(why || undefined);
    const edit: FormEdit<ApprovalRule> = {
      shown: { ...rule, steps: shown },
      typed: { ...rule, steps },
      // Puts the merged steps in the draft and takes the newly stored ones as its base, so the
      // next save compares against what the server holds now.
      show: (merged, stored) => setEdited({ rows: toEditableSteps(merged.steps), shown: stored.steps }),
    };
    // The draft goes only after `onSave` resolves, when `rule` already holds the saved steps.
    // Dropping it earlier would flash the old steps, and if `onSave` rejects, the draft is kept.
    const send = async () => {
      await onSave(edit);
      setEdited(undefined);
    };
    if (!why) void save(send, 'steps');
  }

  return (
    <fieldset ref={area} disabled={!canManage} className="min-w-0 space-y-4">
      <SectionTitle
        title={rule.name}
        subtitle={rule.conditionLabel}
        hideSubtitleOnMobile={false}
        action={
          <SecondaryButton disabled={busy} busy={busyWith === 'switch'} onClick={flip}>
            <span className={`size-1.5 rounded-full ${rule.enabled ? 'bg-success' : 'bg-ink-3'}`} />
            {rule.enabled ? 'Enabled' : 'Disabled'}
          </SecondaryButton>
        }
      />
      {!canManage && <Note>Ask an administrator to change who approves.</Note>}
      {rule.objectType === 'invoice' && (
        <p className="text-ink-2 text-sm">
          When enabled, invoices go for approval before send. The first person in the chain is the default approver; add
          more steps with a ≥ $ amount for larger invoices.
        </p>
      )}
      <Surface>
        <div className="p-4">
          <ApprovalStepsEditor
            steps={rows}
            onChange={(next) => show({ rows: next, shown })}
            memberNames={memberNames}
            members={eligible}
            policyName={`${rule.name} policy`}
            objectNoun={kind?.noun ?? 'item'}
          />
        </div>
        <div className="flex flex-wrap justify-end gap-2 border-line border-t px-4 py-3">
          <div className="w-full empty:hidden">
            <FormError>{refusal}</FormError>
          </div>
          <SecondaryButton disabled={busy} onClick={() => show()}>
            Reset
          </SecondaryButton>
          <PrimaryButton disabled={busy} busy={busyWith === 'steps'} onClick={saveSteps}>
            Save process
          </PrimaryButton>
        </div>
      </Surface>
    </fieldset>
  );
}
