import { timeAgo } from '../lib/formats/time-ago';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import type { Approval, ApprovalStatus } from '../state/data';
import { linkedId, liveId } from '../state/ids';

export type ApiApprovalStep = { approver_name: string | null; role?: string | null; status: ApprovalStatus | null };

export type ApiApproval = {
  id: string;
  object_type: Approval['objectType'];
  object_id: number;
  object_label: string | null;
  company_name: string | null;
  work_id: number | null;
  work_name?: string | null;
  amount: number | null;
  reason: string | null;
  requested_by: string | null;
  requested_at: string;
  status: ApprovalStatus;
  steps: ApiApprovalStep[] | null;
  can_decide: boolean;
  requested_by_me?: boolean;
  forecast_date?: string | null;
};

export function approvalFromApi(row: ApiApproval): Approval {
  const requestedAt = timeAgo(row.requested_at);
  return {
    id: row.id,
    objectType: row.object_type,
    objectId: liveId(row.object_id),
    objectLabel: row.object_label ?? '',
    companyName: row.company_name ?? '',
    workId: linkedId(row.work_id) || undefined,
    workName: row.work_name || undefined,
    amount: row.amount ?? undefined,
    reason: row.reason ?? '',
    aiSummary: '',
    requestedBy: row.requested_by ?? '',
    requestedAt,
    version: row.requested_at,
    status: row.status,
    steps: (row.steps ?? []).map((step, index) => ({
      id: `${row.id}-step-${index}`,
      approverName: step.approver_name ?? '',
      role: step.role ?? undefined,
      status: step.status ?? 'pending',
    })),
    ageLabel: requestedAt.replace(/ ago$/, ''),
    canDecide: row.can_decide,
    requestedByMe: Boolean(row.requested_by_me),
    forecastDate: row.forecast_date ?? undefined,
  };
}

export const listApprovals = (getToken: TokenGetter) => apiGet<ApiApproval[]>('/approvals', getToken);
