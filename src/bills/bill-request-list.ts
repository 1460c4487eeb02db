import { apiGet, type TokenGetter } from '../lib/requests/api';
import { type Sparse, withDefaults } from '../lib/sparse';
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
  purpose: string | null;
  expired: boolean;
  link?: string | null;
};

/** The monthly reminder that asks a vendor for a bill. */
type ApiBillReminder = {
  company_id: number;
  company_name: string | null;
  /** The day runs from 1 to 28. Without one, it is the 1st. */
  day_of_month: number | null;
  last_sent_on: string | null;
};
/** A vendor who is reminded each month to send a bill. */
export type BillReminder = {
  companyId: string;
  companyName: string;
  dayOfMonth: number | null;
  lastSentOn: string | null;
};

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
  description: row.purpose ?? undefined,
  requestExpired: row.expired,
  requestLink: row.link?.trim() || undefined,
  canDelete: false,
});

export const listBillRequests = async (getToken: TokenGetter): Promise<BillRequest[]> =>
  (await apiGet<Sparse<BillRequest, 'email'>[]>('/bills/requests', getToken)).map((row) =>
    withDefaults(row, { email: '' }),
  );

export const listBillReminders = (getToken: TokenGetter) => apiGet<ApiBillReminder[]>('/bills/reminders', getToken);
