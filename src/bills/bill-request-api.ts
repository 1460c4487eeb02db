import { apiGet, apiPost, type TokenGetter } from '../lib/requests/api';
import { apiChange, apiCreate, holds } from '../lib/requests/writes';
import type { PlatformBill } from '../state/bill';
import { linkedId, pendingId } from '../state/ids';

/** A request to a vendor to send a bill. */
export type BillRequest = {
  id: number;
  number?: string | null;
  company_id?: number | null;
  company_name?: string | null;
  email: string;
  work_id?: number | null;
  work_name?: string | null;
  purpose: string;
  expired: boolean;
  link?: string | null;
};

export type CreatedBillRequest = BillRequest & { token: string; link: string };

/** The monthly reminder that asks a vendor for a bill. */
export type ApiBillReminder = {
  company_id: number;
  company_name: string;
  /** 1 to 28. */
  day_of_month: number;
  last_sent_on: string | null;
};
/** A vendor who is reminded each month to send a bill. */
export type BillReminder = { companyId: string; companyName: string; dayOfMonth: number; lastSentOn: string | null };

/** Converts an open request to a row of the bills list, where it shows until the vendor sends the bill. */
export const billRequestFromApi = (row: BillRequest): PlatformBill => ({
  id: pendingId(row.id),
  number: row.number?.trim() || `BILL-${row.id}`,
  supplierId: linkedId(row.company_id),
  supplierName: row.company_name || row.email,
  workId: linkedId(row.work_id),
  workName: row.work_name || '—',
  amount: 0,
  dueDate: '—',
  status: 'Pending',
  description: row.purpose,
  requestExpired: row.expired,
  requestLink: row.link?.trim() || undefined,
  canDelete: false,
});

export const listBillRequests = (getToken: TokenGetter) => apiGet<BillRequest[]>('/bills/requests', getToken);

/** The listed requests in the form of a creation's answer. A request's token is the end of its link. */
async function listAsCreated(getToken: TokenGetter): Promise<CreatedBillRequest[]> {
  return (await listBillRequests(getToken)).map((row) => {
    const link = row.link?.trim() ?? '';
    return { ...row, link, token: link.slice(link.lastIndexOf('/') + 1) };
  });
}

export const createBillRequest = (
  body: { email: string; purpose: string; work_id: number | null; company_id: number | null; invite: boolean },
  getToken: TokenGetter,
) =>
  apiCreate('/bills/requests', body, getToken, {
    read: () => listAsCreated(getToken),
    isIt: (row) => holds(row.email.toLowerCase(), body.email.toLowerCase()) && holds(row.purpose, body.purpose),
  });
/** Creates the request for a bill that the person enters themselves. */
export const createOwnBillRequest = (options: { purpose?: string; company_id?: number }, getToken: TokenGetter) =>
  apiCreate('/bills/requests/own', { purpose: '', ...options }, getToken, {
    read: () => listAsCreated(getToken),
    isIt: (row) => row.token !== '' && holds(row, { purpose: '', ...options }),
  });
export const resendBillRequest = (id: number, getToken: TokenGetter) =>
  apiPost(`/bills/requests/${id}/resend`, {}, getToken);
export const cancelBillRequest = (id: number, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `/bills/requests/${id}/cancel`, {}, getToken, {
    read: () => listBillRequests(getToken),
    isDone: (rows) => !rows.some((row) => row.id === id),
  });

export const listBillReminders = (getToken: TokenGetter) => apiGet<ApiBillReminder[]>('/bills/reminders', getToken);
