import { apiGet, type TokenGetter } from '../lib/requests/api';
import type { Sparse } from '../lib/sparse';
import type { ApprovalRule } from '../state/data';

export const EXPENSE_RULE_ID = 'rule-expense';
export const INVOICE_RULE_ID = 'rule-invoice';

const KINDS = {
  expense_report: { id: EXPENSE_RULE_ID, name: 'Expense report', noun: 'report' },
  invoice: { id: INVOICE_RULE_ID, name: 'Invoice approval', noun: 'invoice' },
};
export type ApprovalChainKind = keyof typeof KINDS;
export const APPROVAL_CHAIN_KINDS = Object.keys(KINDS) as ApprovalChainKind[];

type ApiStep = { approver_name: string; approver_user_id: number | null; min_amount: number | string | null };
export type ApiApprovalChain = { enabled: boolean; steps: ApiStep[] };
type ChainAnswer = { enabled: boolean; steps?: Sparse<ApiStep, keyof ApiStep>[] | null };

export const readChain = ({ enabled, steps }: ChainAnswer): ApiApprovalChain => ({
  enabled,
  steps: (steps ?? []).map(({ approver_name, approver_user_id, min_amount }) => ({
    approver_name: approver_name ?? '',
    approver_user_id: approver_user_id ?? null,
    min_amount: min_amount ?? null,
  })),
});

export const approvalChainKindOf = (ruleId: string) => APPROVAL_CHAIN_KINDS.find((kind) => KINDS[kind].id === ruleId);

const dollars = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 });
export const formatChainAmount = (amount: number) => `$${dollars.format(amount)}`;

export function approvalRuleFromChain(kind: ApprovalChainKind, chain: ApiApprovalChain): ApprovalRule {
  const { id, name, noun } = KINDS[kind];
  const steps = chain.steps.map((step, index) => ({
    approverName: step.approver_name || 'Administrator',
    approverUserId: step.approver_user_id == null ? undefined : String(step.approver_user_id),
    minAmount: index === 0 ? 0 : Number(step.min_amount) || 0,
    required: index === 0,
  }));
  const amounts = [...new Set(steps.map((step) => step.minAmount))].filter((amount) => amount > 0);
  const more = amounts.sort((a, b) => a - b).map(formatChainAmount);
  return {
    id,
    name,
    objectType: kind,
    conditionLabel: `Every ${noun}${more.length ? ` · more approvers from ${more.join(', ')}` : ''}`,
    steps,
    enabled: chain.enabled,
  };
}

export const getRawApprovalChain = async (kind: ApprovalChainKind, getToken: TokenGetter) =>
  readChain(await apiGet<ChainAnswer>(`/approval-chains/${kind}`, getToken));

export const getApprovalChain = async (kind: ApprovalChainKind, getToken: TokenGetter) =>
  approvalRuleFromChain(kind, await getRawApprovalChain(kind, getToken));
