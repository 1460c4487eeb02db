/*
 * Opens the approval rule that the address names and gathers what its editor needs: the rule's
 * chain and the members from the store, and the permission matrix by a request of its own. Until
 * these are there, `unread` supplies what the page is to show instead. Saving and going back are
 * workspace actions.
 */
import { FailedState, LoadingState } from '../../../kit/states';
import { useLoad } from '../../../kit/use-load';
import { ApprovalRulePage } from '../../../settings/approvals/ApprovalRulePage';
import { approvalChainKindOf } from '../../../team/approval-chain-list';
import { getPermissionMatrix } from '../../../team/permission-matrix';
import { saveApprovalRule } from '../../actions/settings';
import { FailedLists } from '../../lists/FailedLists';
import { personMay } from '../../person';
import { go } from '../../place/go';
import type { ListName } from '../../state';
import { useHandle, useWorkspace } from '../../workspace';

const UNREAD = 'This approval rule could not be loaded';
const CHAIN_LISTS = { expense_report: 'expenseApprovals', invoice: 'invoiceApprovals' } as const;

/** The editor shows only after the chain, the members and their roles have been read: nothing unread is saved over. */
export function OpenApprovalRule() {
  const w = useHandle();
  const ruleId = useWorkspace(({ place }) => place.approvalRuleId);
  const rule = useWorkspace(({ data }) => data.approvalRules.find(({ id }) => id === ruleId));
  const members = useWorkspace(({ data }) => data.teamMembers);
  const getToken = useWorkspace(({ server }) => server?.getToken);
  const kind = approvalChainKindOf(ruleId ?? '');
  // Without a server, or for an id that belongs to no chain, this is empty: no list is waited for,
  // and useLoad below is given null.
  const needed: ListName[] = getToken && kind ? [CHAIN_LISTS[kind], 'members'] : [];
  const roles = useLoad(getToken && kind ? () => getPermissionMatrix(getToken) : null, [getToken, kind]);
  // Finds the first list that isn't ready. If the chain is still arriving and the members have
  // failed, the chain's state wins, so the loading state shows until the chain has settled.
  const unreadState = useWorkspace(({ lists }) => needed.map((name) => lists[name].state).find((at) => at !== 'ready'));
  function unread() {
    if (unreadState === 'failed') return <FailedLists lists={needed} title={UNREAD} isAlone />;
    if (roles.error) return <FailedState title={UNREAD} why={roles.error} onRetry={roles.reload} />;
    return (unreadState || roles.loading) && <LoadingState label="Loading the approval rule…" />;
  }
  return (
    <ApprovalRulePage
      rule={rule}
      members={members}
      canManage={useWorkspace((state) => personMay(state, 'manage_settings'))}
      roles={roles.value}
      unread={unread()}
      onBack={() => go(w, { settingsPanel: 'main' })}
      onSave={(edit) => saveApprovalRule(w, edit)}
    />
  );
}
