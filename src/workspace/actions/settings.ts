import type { ApprovalRule, NotificationPref, WorkspaceUser } from '../../state/data';
import { saveApprovalChain } from '../../team/approval-chain-api';
import { approvalChainKindOf } from '../../team/approval-chain-list';
import { withRule } from '../lists/approval-move';
import { showNotice } from '../notice';
import type { Workspace } from '../state';
import { changeSample, noticed } from './requests';

/** Only for the sample workspace: the API has no place for a profile. */
export function saveProfile(w: Workspace, user: WorkspaceUser) {
  changeSample(w, (data) => ({ ...data, user }));
  showNotice(w, 'Settings saved', 'success');
}

export function savePrefs(w: Workspace, notificationPrefs: NotificationPref[]) {
  changeSample(w, (data) => ({ ...data, notificationPrefs }));
  showNotice(w, 'Settings saved', 'success');
}

/** Saves a rule: on the server if it is one of its chains, otherwise in the workspace. A failure is passed on. */
export async function saveApprovalChainFromSettings(w: Workspace, rule: ApprovalRule) {
  const { server } = w.getState();
  const kind = approvalChainKindOf(rule.id);
  const saved = server && kind ? await noticed(w, saveApprovalChain(kind, rule, server.getToken)) : rule;
  changeSample(w, withRule(saved));
  showNotice(w, 'Approval process saved', 'success');
}

export async function toggleApprovalRule(w: Workspace, ruleId: string) {
  const { server, data } = w.getState();
  const rule = data.approvalRules.find(({ id }) => id === ruleId);
  if (!rule) return;
  const flipped = { ...rule, enabled: !rule.enabled };
  if (server && approvalChainKindOf(ruleId)) await saveApprovalChainFromSettings(w, flipped);
  else changeSample(w, withRule(flipped));
}
