import { ApiError, describeApiError } from '../../lib/requests/api-error';
import type { ApprovalStatus } from '../../state/data';
import { decideApproval } from '../../team/approval-api';
import { reload } from '../lists/loader';
import { showNotice } from '../notice';
import type { ListName, Workspace } from '../state';

type Decision = Exclude<ApprovalStatus, 'pending'>;

/** The list that changes with a decision, by the type of what was decided. */
const CHANGED_LISTS: Record<string, ListName[] | undefined> = {
  invoice: ['invoices'],
  milestone: ['invoices'],
  bill: ['bills'],
  purchase_request: ['purchaseRequests'],
  billing_event: ['works'],
};

function noticeOf(decision: Decision, type: string) {
  if (decision === 'approved') return type === 'invoice_confirm' ? 'Confirmed — waiting on finance' : 'Approved';
  if (decision === 'rejected') return 'Rejected';
  return type === 'billing_event' ? 'Estimate updated' : 'Changes requested';
}

/** Sends a decision and tells its outcome in a notice. Never rejects. */
export async function decideApprovalFromShell(
  w: Workspace,
  id: string,
  decision: Decision,
  { comment, forecastDate }: { comment?: string; forecastDate?: string } = {},
) {
  const { server, lists } = w.getState();
  if (!server) return;
  const approval = lists.approvals.value.find((one) => one.id === id);
  // A milestone can be approved from its invoice before the approvals list it. The id then tells the type.
  const type = approval?.objectType ?? id.replace(/-\d+$/, '');
  try {
    const version = type === 'invoice' ? approval?.version : undefined;
    await decideApproval(id, { decision, comment, forecastDate, version }, server.getToken);
  } catch (failure) {
    if (failure instanceof ApiError && failure.status === 409) reload(w, 'approvals', 'invoices');
    return showNotice(w, describeApiError(failure), 'error');
  }
  showNotice(w, noticeOf(decision, type));
  reload(w, 'approvals', ...(CHANGED_LISTS[type] ?? []));
}
