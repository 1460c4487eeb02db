import { LoadingState } from '../../../kit/states';
import { ApprovalRulePage } from '../../../settings/approvals/ApprovalRulePage';
import { approvalChainKindOf } from '../../../team/approval-chain-list';
import { saveApprovalRule } from '../../actions/settings';
import { FailedLists } from '../../lists/FailedLists';
import { go } from '../../place/go';
import type { ListName } from '../../state';
import { useHandle, useWorkspace } from '../../workspace';

const CHAIN_LISTS = { expense_report: 'expenseApprovals', invoice: 'invoiceApprovals' } as const;

/** The editor shows only after the chain and the members have been read, so nothing unread can be saved over. */
export function OpenApprovalRule() {
  const w = useHandle();
  const ruleId = useWorkspace(({ place }) => place.approvalRuleId);
  const rule = useWorkspace(({ data }) => data.approvalRules.find(({ id }) => id === ruleId));
  const members = useWorkspace(({ data }) => data.teamMembers);
  const live = useWorkspace(({ server }) => server !== null);
  const kind = approvalChainKindOf(ruleId ?? '');
  const needed: ListName[] = live && kind ? [CHAIN_LISTS[kind], 'members'] : [];
  const unread = useWorkspace(({ lists }) => needed.map((name) => lists[name].state).find((at) => at !== 'ready'));
  return (
    <ApprovalRulePage
      {...{ rule, members, live }}
      unread={
        unread === 'failed' ? (
          <FailedLists lists={needed} title="This approval rule could not be loaded" isAlone />
        ) : (
          unread && <LoadingState label="Loading the approval rule…" />
        )
      }
      onBack={() => go(w, { settingsPanel: 'main' })}
      onSave={(edit) => saveApprovalRule(w, edit)}
    />
  );
}
