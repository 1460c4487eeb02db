import { apiGet, type TokenGetter } from '../lib/requests/api';
import { apiChange } from '../lib/requests/writes';
import type { ApprovalStatus } from '../state/data';
import { type ApiApprovalStep, listApprovals } from './approval-list';

/** Formats approval steps as "Ana ✓ → Ben (current) → Cleo". */
export function approvalStepsText(steps: Pick<ApiApprovalStep, 'approver_name' | 'status'>[]): string {
  const current = steps.find((step) => step.status === 'pending');
  return steps
    .map((step) => {
      const { status } = step;
      const name = step.approver_name || 'Someone';
      if (status === 'approved') return `${name} ✓`;
      if (step === current) return `${name} (current)`;
      return !status || status === 'pending' ? name : `${name} (${status.replace('_', ' ')})`;
    })
    .join(' → ');
}

/** An invoice tells its decision itself: a milestone may never be listed, and a decided approval leaves the list. */
async function readApproval(id: string, getToken: TokenGetter) {
  const row = (await listApprovals(getToken)).find((one) => one.id === id);
  const invoiceId = /^(?:milestone|invoice)-(\d+)$/.exec(id)?.[1];
  if (row || !invoiceId) return row;
  const { status } = await apiGet<{ status: string }>(`/invoices/${invoiceId}`, getToken);
  return ['scheduled', 'draft', 'changes_requested', 'rejected'].includes(status)
    ? { status, can_decide: true }
    : undefined;
}

type ApprovalDecision = {
  decision: Exclude<ApprovalStatus, 'pending'>;
  comment?: string;
  forecastDate?: string;
  /** The version that the person has seen. */
  version?: string;
};

export function decideApproval(
  id: string,
  { decision, comment = '', forecastDate, version }: ApprovalDecision,
  getToken: TokenGetter,
): Promise<unknown> {
  const path = `/approvals/${encodeURIComponent(id)}/decide`;
  const body = { decision, comment, forecast_date: forecastDate || undefined, version };
  return apiChange('POST', path, body, getToken, {
    read: () => readApproval(id, getToken),
    // A decided approval leaves the list, shows the decision, or waits for the next approver.
    isDone: (row) =>
      !row || row.status === decision || (decision === 'approved' && row.status === 'pending' && !row.can_decide),
  });
}
