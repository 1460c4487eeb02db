import type { TokenGetter } from '../lib/requests/api';
import { apiChange } from '../lib/requests/writes';
import type { ApprovalRule } from '../state/data';
import { type ApprovalChainKind, approvalRuleFromChain, getRawApprovalChain, readChain } from './approval-chain-list';
import { missingMember } from './editable-steps';

/**
 * Saves an approval chain. The first approver has no threshold and decides on every amount. The API takes only steps
 * with a member, so a chain that lacks one can be switched off, but not on: the next step would take its place.
 */
export async function saveApprovalChain(kind: ApprovalChainKind, rule: ApprovalRule, getToken: TokenGetter) {
  const refusal = rule.enabled && missingMember(rule.steps);
  if (refusal) throw new Error(refusal);
  const steps = rule.steps
    .filter((step) => step.approverUserId)
    .map((step, index) => ({
      approver_user_id: Number(step.approverUserId),
      min_amount: index === 0 ? 0 : Math.max(0, step.minAmount ?? 0),
    }));
  const path = `/approval-chains/${kind}`;
  const body = { enabled: rule.enabled, steps };
  const saved = await apiChange('PUT', path, body, getToken, {
    read: async () => {
      const chain = await getRawApprovalChain(kind, getToken);
      // The server may give an amount as a text.
      return { ...chain, steps: chain.steps.map((step) => ({ ...step, min_amount: Number(step.min_amount) })) };
    },
  });
  return approvalRuleFromChain(kind, readChain(saved));
}
