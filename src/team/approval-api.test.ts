import { expect, it } from 'vitest';
import { approvalStepsText } from './approval-api';
import { type ApiApproval, approvalFromApi } from './approval-list';

it('reads an approval', () => {
  const threeHoursAgo = new Date(Date.now() - 3 * 3_600_000).toISOString();
  const row: ApiApproval = {
    id: 'bill-5',
    object_type: 'bill',
    object_id: 5,
    object_label: 'B-5',
    company_name: 'Promo',
    work_id: null,
    amount: 120.5,
    reason: '',
    requested_by: 'Ana',
    requested_at: threeHoursAgo,
    status: 'pending',
    steps: [{ approver_name: 'Ben', status: 'pending' }],
    can_decide: true,
  };
  expect(approvalFromApi(row)).toMatchObject({
    objectId: 'live-5',
    workId: undefined,
    amount: 120.5,
    requestedAt: '3h ago',
    ageLabel: '3h',
    version: threeHoursAgo,
    steps: [{ id: 'bill-5-step-0', approverName: 'Ben' }],
    requestedByMe: false,
  });
});

it('reads an approval of which the server tells little', () => {
  const row: ApiApproval = {
    id: 'bill-5',
    object_type: 'bill',
    object_id: 5,
    work_id: null,
    amount: null,
    object_label: null,
    company_name: null,
    reason: null,
    requested_by: null,
    requested_at: '2026-03-07T12:00:00Z',
    status: 'pending',
    steps: null,
    can_decide: false,
  };
  const shown = { objectLabel: '', companyName: '', reason: '', steps: [], canDecide: false };
  expect(approvalFromApi(row)).toMatchObject(shown);
});

it('shows how far an approval has come', () => {
  const statuses = ['approved', 'changes_requested', 'pending', 'pending'] as const;
  const steps = statuses.map((status, index) => ({ approver_name: `P${index}`, status }));
  expect(approvalStepsText(steps)).toBe('P0 ✓ → P1 (changes requested) → P2 (current) → P3');
  expect(approvalStepsText([{ approver_name: null, status: null }])).toBe('Someone');
});
