/*
 * Reads, creates, decides and cancels leave requests through the HTTP API. `listLeaveRequests` is
 * the base of the rest: creating, finding by id, deciding and cancelling all read through it, so
 * they see rows whose missing texts are already filled in. Each write hands its helper a `read`
 * and a test on what was read, so the effect can be recognised in the server's own records.
 * Nothing is stored here, and callers pass the token getter with each call.
 */
import { apiGet, type TokenGetter } from '../../lib/requests/api';
import { holds } from '../../lib/requests/holds';
import { apiChange, apiCreate, rowOf } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';

export type LeaveType = { id: number; name: string };
/**
 * Everything but `id` and `can_decide` may be missing from an answer, so a text field added to
 * `LeaveRequest` also needs a default in `NO_TEXTS`.
 */
export type LeaveAnswer = Sparse<LeaveRequest, Exclude<keyof LeaveRequest, 'id' | 'can_decide'>>;
export type LeaveRequest = {
  id: number;
  employee_name: string;
  leave_type_name: string;
  /** The first and the last day are both included. */
  start_date: string;
  end_date: string;
  status: string;
  notes: string;
  can_decide: boolean;
};
type NewLeaveRequest = Pick<LeaveRequest, 'start_date' | 'end_date' | 'notes'> & {
  employee_id: number;
  leave_type_id: number;
};

const NO_TEXTS = { employee_name: '', leave_type_name: '', start_date: '', end_date: '', status: '', notes: '' };

export async function listLeaveRequests(employeeId: number, getToken: TokenGetter): Promise<LeaveRequest[]> {
  const rows = await apiGet<LeaveAnswer[]>(`/leave/requests?employee_id=${employeeId}`, getToken);
  return rows.map((row) => withDefaults(row, NO_TEXTS));
}
/** The types that can be requested now. */
export const listLeaveTypes = (getToken: TokenGetter) => apiGet<LeaveType[]>('/leave/types?active_only=true', getToken);

export const createLeaveRequest = (body: NewLeaveRequest, getToken: TokenGetter) =>
  apiCreate('/leave/requests', body, getToken, {
    read: () => listLeaveRequests(body.employee_id, getToken),
    // The dates alone identify the new request, because its id is not known yet. Its type and
    // notes are not compared.
    isLike: (row) => holds(row, { start_date: body.start_date, end_date: body.end_date }),
  });

type LeaveKey = { id: number; employeeId: number };
/**
 * Picks the row out of the employee's whole list, which is why a key carries `employeeId` beside
 * the request's own id.
 */
export const getLeaveRequest = async ({ id, employeeId }: LeaveKey, getToken: TokenGetter) =>
  rowOf(await listLeaveRequests(employeeId, getToken), id);

export const decideLeaveRequest = (key: LeaveKey, decision: 'approved' | 'rejected', getToken: TokenGetter) =>
  apiChange('POST', `/leave/requests/${key.id}/decide`, { decision }, getToken, {
    read: () => getLeaveRequest(key, getToken),
    isDone: ({ status }) => status === decision,
  });
export const cancelLeaveRequest = (key: LeaveKey, getToken: TokenGetter) =>
  apiChange('POST', `/leave/requests/${key.id}/cancel`, {}, getToken, {
    read: () => getLeaveRequest(key, getToken),
    // Any status outside these three counts as cancelled, so the code does not depend on the
    // server's word for it.
    isDone: ({ status }) => !['pending', 'approved', 'rejected'].includes(status),
  });
