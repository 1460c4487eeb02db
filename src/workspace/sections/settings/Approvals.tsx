/*
 * Connects the approval rules in the store to their table, and turns its switch and its edit
 * button into workspace actions. Rows that are already in the store stay on screen while the
 * chains are read again. A failed list is told of above whatever rows there are, and the empty
 * state waits until nothing is arriving and nothing has failed.
 */
import { useEffect } from 'react';
import { EmptyState, LoadingState } from '../../../kit/states';
import { ApprovalRulesTable } from '../../../settings/ApprovalRulesTable';
import { APPROVAL_CHAINS, rereadApprovalChains, toggleApprovalRule } from '../../actions/settings';
import { FailedLists, failureOf } from '../../lists/FailedLists';
import { isArriving } from '../../lists/shown';
import { personMay } from '../../person';
import { go } from '../../place/go';
import { useHandle, useWorkspace } from '../../workspace';

/** A chain that has not been read has no row, so it can't be saved over the stored one. */
export function Approvals() {
  const w = useHandle();
  const rules = useWorkspace(({ data }) => data.approvalRules);
  const isLoading = useWorkspace((state) => isArriving(state, ...APPROVAL_CHAINS));
  // Reduced to a boolean because it has one use here: holding back the empty state, which would
  // otherwise say there are no rules when a read has failed.
  const hasFailed = useWorkspace((state) => failureOf(state, APPROVAL_CHAINS) !== undefined);
  const canManage = useWorkspace((state) => personMay(state, 'manage_settings'));
  // A colleague may have changed a chain since the page was loaded.
  useEffect(() => rereadApprovalChains(w), [w]);
  if (isLoading && !rules.length) return <LoadingState label="Loading approval rules…" />;
  return (
    <>
      <FailedLists
        lists={APPROVAL_CHAINS}
        title="Approval rules could not be loaded"
        isAlone={rules.length === 0}
        className="mb-4"
      />
      {rules.length > 0 ? (
        <ApprovalRulesTable
          rules={rules}
          canManage={canManage}
          onToggleRule={(ruleId) => toggleApprovalRule(w, ruleId)}
          onEditApprovalRule={(approvalRuleId) => go(w, { settingsPanel: 'approval-rule', approvalRuleId })}
        />
      ) : (
        !hasFailed && <EmptyState title="No approval rules" detail="The rules that your role may see appear here." />
      )}
    </>
  );
}
