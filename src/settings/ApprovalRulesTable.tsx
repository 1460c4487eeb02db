/*
 * Draws the approval rules as a table, one row per rule, with a button that toggles the rule and
 * one that opens its chain for editing. The table holds no rule data of its own: both buttons only
 * hand the rule's id to the callbacks from the parent, and a row shows a new state once the parent
 * passes a changed rule. Who may not manage sees the same rows with their buttons disabled.
 */
import { SecondaryButton } from '../kit/Button';
import { Note } from '../kit/Note';
import { useKeptFocus } from '../kit/use-kept-focus';
import { useSaving } from '../kit/use-saving';
import type { ApprovalRule } from '../state/data';
import { SettingsCard } from './SettingsCard';

type RuleActions = { onToggleRule: (ruleId: string) => Promise<unknown>; onEditApprovalRule: (ruleId: string) => void };

/**
 * Steps win over the older-style list of names: steps by Ana and Ben give "Ana → Ben". With no
 * steps the join is empty and approverChain is used; if that is empty or absent too, a dash shows.
 */
const chainOf = ({ steps, approverChain = [] }: ApprovalRule) =>
  steps.map((step) => step.approverName).join(' → ') || approverChain.join(' → ') || '—';

type ApprovalRulesTableProps = RuleActions & { rules: ApprovalRule[]; canManage: boolean };

export const ApprovalRulesTable = ({ rules, canManage, ...actions }: ApprovalRulesTableProps) => (
  <SettingsCard
    title="Approval rules"
    detail={
      canManage && (
        <>
          Toggle a rule on to require approval before send. Click <b className="font-semibold">Edit chain</b> to choose
          approvers — the first step is the default; later steps can join from an amount (invoice and expense report).
        </>
      )
    }
  >
    {!canManage && <Note>Ask an administrator to change who approves.</Note>}
    <fieldset disabled={!canManage} className="relative -mx-4 -mb-4 min-w-0 overflow-x-auto">
      <table className="w-full text-left text-ink-2 sm:[&_:is(th,td)]:px-4 sm:[&_:is(th,td)]:py-2.5">
        <thead className="max-sm:sr-only">
          <tr>
            {['Rule', 'When', 'Chain', 'Status', 'Actions'].map((name) => (
              <th key={name} scope="col" className="caps text-ink-3 last:text-right">
                {name}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rules.map((rule) => (
            <RuleRow key={rule.id} rule={rule} {...actions} />
          ))}
        </tbody>
      </table>
    </fieldset>
  </SettingsCard>
);

/**
 * Each row has its own saving state, so a toggle under way blocks the edit button of its own rule
 * and leaves the other rows usable.
 */
function RuleRow({ rule, onToggleRule, onEditApprovalRule }: { rule: ApprovalRule } & RuleActions) {
  const { busy, save } = useSaving();
  // Watches busy because a button that gets disabled during the save would otherwise lose the
  // keyboard focus.
  const row = useKeptFocus<HTMLTableRowElement>(busy);
  return (
    <tr ref={row} className="grid-cols-2 gap-y-1 border-line border-t max-sm:grid max-sm:px-4 max-sm:py-3">
      <th scope="row" className="col-span-2 font-medium text-ink">
        {rule.name}
      </th>
      <td className="col-span-2">{rule.conditionLabel}</td>
      <td className="col-span-2 [overflow-wrap:anywhere] max-sm:pb-1">{chainOf(rule)}</td>
      <td>
        <SecondaryButton size="sm" className="tap" busy={busy} onClick={() => save(() => onToggleRule(rule.id))}>
          <span className={`size-1.5 rounded-full ${rule.enabled ? 'bg-success' : 'bg-ink-3'}`} />
          {rule.enabled ? 'Enabled' : 'Disabled'}
        </SecondaryButton>
      </td>
      <td className="text-right">
        <SecondaryButton size="sm" className="tap" disabled={busy} onClick={() => onEditApprovalRule(rule.id)}>
          Edit chain
        </SecondaryButton>
      </td>
    </tr>
  );
}
