import { apiGet, type TokenGetter } from '../lib/requests/api';
import { UNREACHABLE } from '../lib/requests/api-error';
import { apiChange } from '../lib/requests/writes';

export type ApiStatusReport = {
  id: number;
  filename: string | null;
  invoice_count: number | null;
  created_at: string;
  format: string;
};

/** A finished invoice status report that is ready for download. */
export type ReadyStatusReport = {
  id: number;
  filename: string;
  invoiceCount: number;
  createdAt: string;
  format: 'pdf' | 'xlsx';
};

const READY = '/invoices/status-report/ready';

/** Lists the finished reports that nobody has reviewed yet. */
export const listReadyStatusReports = (getToken: TokenGetter) => apiGet<ApiStatusReport[]>(READY, getToken);
export async function downloadReadyStatusReport(id: number, getToken: TokenGetter): Promise<Blob> {
  // The home's first view lists the reports, and must not wait for what only a download needs.
  const { fetchAuthedBlob } = await import('../lib/device/save-file').catch(() => {
    throw new Error(UNREACHABLE);
  });
  return fetchAuthedBlob(`${READY}/${id}/download`, getToken);
}
/** Marks a report as reviewed, which removes it from the ready list. */
export const markStatusReportReviewed = (id: number, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `${READY}/${id}/reviewed`, {}, getToken, {
    read: () => listReadyStatusReports(getToken),
    isDone: (rows) => !rows.some((row) => row.id === id),
  });
