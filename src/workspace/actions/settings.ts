import { type FormEdit, saveOver } from '../../lib/requests/same-record';
import type { ApprovalRule, ApprovalStep, NotificationPref, WorkspaceUser } from '../../state/data';
import { saveApprovalChain } from '../../team/approval-chain-api';
import { type ApprovalChainKind, approvalChainKindOf, getApprovalChain } from '../../team/approval-chain-list';
import { withRule } from '../lists/approval-move';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import type { ListName, Server, Workspace } from '../state';
import { changeSample, withFailureNotice } from './requests';

/** Only for the sample workspace: the API has no place for a profile. */
export function saveProfile(w: Workspace, user: WorkspaceUser) {
  changeSample(w, (data) => ({ ...data, user }));
  showNotice(w, 'Settings saved', 'success');
}

export function savePrefs(w: Workspace, notificationPrefs: NotificationPref[]) {
  changeSample(w, (data) => ({ ...data, notificationPrefs }));
  showNotice(w, 'Settings saved', 'success');
}

export const APPROVAL_CHAINS: ListName[] = ['expenseApprovals', 'invoiceApprovals'];

/** A chain that could not be read is left to its "Try again". */
export const rereadApprovalChains = (w: Workspace) =>
  reload(w, ...APPROVAL_CHAINS.filter((name) => w.getState().lists[name].state === 'ready'));

/** A step whose member is gone has only a name. Without a key, the stored one would come back beside its successor. */
const keyOfStep = ({ approverUserId, approverName }: ApprovalStep) => approverUserId ?? approverName;

const sendChain = (kind: ApprovalChainKind, { getToken }: Server, edit: FormEdit<ApprovalRule>) =>
  saveOver({
    ...edit,
    parts: { steps: keyOfStep },
    read: () => getApprovalChain(kind, getToken),
    send: (merged) => saveApprovalChain(kind, merged, getToken),
    what: 'this approval chain',
  });

/** Saves a rule: on the server if it is one of its chains, otherwise in the workspace. A failure is passed on. */
export async function saveApprovalRule(w: Workspace, edit: FormEdit<ApprovalRule>) {
  const { server } = w.getState();
  const kind = approvalChainKindOf(edit.typed.id);
  const saved = server && kind ? await withFailureNotice(w, sendChain(kind, server, edit)) : edit.typed;
  changeSample(w, withRule(saved));
  // An answer from before the save would show the old rule again.
  rereadApprovalChains(w);
  showNotice(w, 'Approval process saved', 'success');
}

export async function toggleApprovalRule(w: Workspace, ruleId: string) {
  const { server, data } = w.getState();
  const rule = data.approvalRules.find(({ id }) => id === ruleId);
  if (!rule) return;
  const flipped = { ...rule, enabled: !rule.enabled };
  if (server && approvalChainKindOf(ruleId)) await saveApprovalRule(w, { shown: rule, typed: flipped, show() {} });
  else changeSample(w, withRule(flipped));
}
