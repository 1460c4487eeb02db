import { expect, it, vi } from 'vitest';
import { apiGet, apiPut } from '../lib/requests/api';
import { saveApprovalChain } from './approval-chain-api';
import {
  type ApiApprovalChain,
  approvalChainKindOf,
  approvalRuleFromChain,
  getApprovalChain,
} from './approval-chain-list';

vi.mock('../lib/requests/api');

const chain = (...amounts: ApiApprovalChain['steps'][number]['min_amount'][]): ApiApprovalChain => ({
  enabled: true,
  steps: amounts.map((min_amount, index) => ({ approver_name: '', approver_user_id: index || null, min_amount })),
});

it.each([
  ['invoice', chain(), 'Every invoice'],
  ['invoice', chain(900, 0, 'many', null), 'Every invoice'],
  ['expense_report', chain(0, 5000, '250.5', 5000), 'Every report · more approvers from $250.5, $5,000'],
] as const)('%s: %j reads "%s"', (kind, answer, label) => {
  const rule = approvalRuleFromChain(kind, answer);
  expect(rule.conditionLabel).toBe(label);
  expect(approvalChainKindOf(rule.id)).toBe(kind);
});

it('reads a chain without steps', async () => {
  vi.mocked(apiGet).mockResolvedValue({ enabled: false, steps: null });
  expect((await getApprovalChain('invoice', async () => '')).steps).toEqual([]);
});

it('is switched off, but not on, while a step names no member; the first step decides about every amount', async () => {
  vi.mocked(apiPut).mockResolvedValue(chain(0, 100));
  const rule = approvalRuleFromChain('invoice', chain(0, 300, 500));
  const changed = {
    ...rule,
    enabled: false,
    steps: [...rule.steps, { approverName: 'Ana', approverUserId: '9', required: false, minAmount: -1 }],
  };
  await expect(saveApprovalChain('invoice', { ...changed, enabled: true }, async () => '')).rejects.toThrow(
    'Step 1 names no member.',
  );
  const saved = await saveApprovalChain('invoice', changed, async () => '');
  expect(vi.mocked(apiPut).mock.lastCall?.slice(0, 2)).toEqual([
    '/approval-chains/invoice',
    {
      enabled: false,
      steps: [
        { approver_user_id: 1, min_amount: 0 },
        { approver_user_id: 2, min_amount: 500 },
        { approver_user_id: 9, min_amount: 0 },
      ],
    },
  ]);
  expect(saved.steps.map(({ approverName, required }) => [approverName, required])).toEqual([
    ['Administrator', true],
    ['Administrator', false],
  ]);
});
