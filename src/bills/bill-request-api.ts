import { apiPost, type TokenGetter } from '../lib/requests/api';
import { holds } from '../lib/requests/holds';
import { apiChange, apiCreate } from '../lib/requests/writes';
import { billLinkOnThisOrigin, publicOrigin } from '../lib/untrusted/token-link';
import { type BillRequest, listBillRequests } from './bill-request-list';

export type CreatedBillRequest = BillRequest & {
  token: string;
  link: string;
  email_sent?: boolean;
  invited?: boolean;
  already_member?: boolean;
  /** The link for choosing a password, when the invitation's e-mail failed. */
  setup_link?: string | null;
  /** What the server said when it stored the request but failed all the same. */
  reason?: string;
};

export const linkOfRequest = ({ link, token }: CreatedBillRequest) =>
  billLinkOnThisOrigin(link || `${publicOrigin()}/bill/${token}`);

/** The listed requests in the form of a creation's answer. A request's token is the end of its link. */
async function listAsCreated(getToken: TokenGetter, reason?: string): Promise<CreatedBillRequest[]> {
  return (await listBillRequests(getToken)).map((row) => {
    const link = row.link?.trim() ?? '';
    return { ...row, link, token: link.slice(link.lastIndexOf('/') + 1), reason };
  });
}

export const createBillRequest = (
  body: { email: string; purpose: string; work_id: number | null; company_id: number | null; invite: boolean },
  getToken: TokenGetter,
) =>
  apiCreate('/bills/requests', body, getToken, {
    read: (reason) => listAsCreated(getToken, reason),
    isLike: (row) => holds(row.email.toLowerCase(), body.email.toLowerCase()) && holds(row.purpose, body.purpose),
  });
/** Creates the request for a bill that the person enters themselves. */
export const createOwnBillRequest = (options: { purpose?: string; company_id?: number }, getToken: TokenGetter) =>
  apiCreate('/bills/requests/own', { purpose: '', ...options }, getToken, {
    read: () => listAsCreated(getToken),
    isLike: (row) => row.token !== '' && holds(row, { purpose: '', ...options }),
  });
export const resendBillRequest = (id: number, getToken: TokenGetter) =>
  apiPost<{ link?: string | null; email_sent: boolean }>(`/bills/requests/${id}/resend`, {}, getToken);
export const cancelBillRequest = (id: number, getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `/bills/requests/${id}/cancel`, {}, getToken, {
    read: () => listBillRequests(getToken),
    isDone: (rows) => !rows.some((row) => row.id === id),
  });
