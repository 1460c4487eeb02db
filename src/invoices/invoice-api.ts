import { blobOf } from '../lib/device/save-file';
import { apiGet, send, type TokenGetter } from '../lib/requests/api';
import { ApiError } from '../lib/requests/api-error';
import { authHeaders } from '../lib/requests/headers';
import { holds } from '../lib/requests/holds';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import { accessSaver } from '../records/sharing/access-api';
import { listInvoices } from './invoice-list';
import type { InvoiceChanges, InvoicePayload } from './invoice-payload';
import type { InvoiceRecord, InvoiceRecordStatus, InvoiceSend, StripeAccountChoice } from './invoice-record';

export const getInvoice = (id: number, getToken: TokenGetter) => apiGet<InvoiceRecord>(`/invoices/${id}`, getToken);

/** Invoices that one press adds have the same `batch`. */
export const createInvoice = (payload: InvoicePayload, getToken: TokenGetter, batch?: object) =>
  apiCreate('/invoices', payload, getToken, {
    read: () => listInvoices(getToken, { companyId: payload.company_id }),
    // The server may round figures, so lines with the same texts are alike.
    isLike: ({ lines }) =>
      holds(
        lines,
        payload.lines.map(({ description }) => ({ description })),
      ),
    // A stored line may leave its amount to be worked out.
    shows: { ...payload, lines: payload.lines.map(({ amount, ...line }) => line) },
    authorOf: ({ created_by_user_id }) => created_by_user_id,
    batch,
  });

export const patchInvoice = (id: number, changes: InvoiceChanges, getToken: TokenGetter) =>
  apiChange('PATCH', `/invoices/${id}`, changes, getToken, { read: () => getInvoice(id, getToken) });

export const putInvoiceAccess = accessSaver('/invoices', 'created_by_user_id');
export const deleteInvoice = (id: number, getToken: TokenGetter) => apiRemove(`/invoices/${id}`, getToken);

/** The e-mail that asks an approver for a decision. */
export type ApprovalMail = { to: string; subject: string; message: string; cc?: string; send_me_a_copy: boolean };

const UNSUBMITTED: InvoiceRecordStatus[] = ['scheduled', 'draft', 'changes_requested', 'rejected'];

/** The invoice names those who were asked by their address or their name. */
const wasAsked = ({ approval_sent_to }: InvoiceRecord, { to }: ApprovalMail) =>
  approval_sent_to?.some((one) => !one.includes('@') || to.toLowerCase().includes(one.toLowerCase())) ?? true;

/**
 * The status of the answer tells whether the invoice was issued at once or waits for approval.
 * Asking again leaves the status as it is: `updatedAt`, from before, then tells whether a lost request arrived.
 */
export const submitInvoice = (id: number, getToken: TokenGetter, mail?: ApprovalMail, updatedAt?: string | null) =>
  apiChange('POST', `/invoices/${id}/submit`, mail, getToken, {
    read: () => getInvoice(id, getToken),
    isLike: ({ status, updated_at }) => !UNSUBMITTED.includes(status) && updated_at !== updatedAt,
    isDone: (now) => !mail || wasAsked(now, mail),
  });

/** With `updatedAt`, the server refuses to approve an invoice that was changed since. */
export const approveInvoice = (id: number, getToken: TokenGetter, updatedAt?: string | null): Promise<unknown> =>
  apiChange('POST', `/invoices/${id}/approve`, updatedAt ? { updated_at: updatedAt } : undefined, getToken, {
    read: () => getInvoice(id, getToken),
    // An approved invoice has gone on, or waits for the next approver.
    isDone: ({ status, can_decide }) => (status === 'in_review' ? can_decide === false : !UNSUBMITTED.includes(status)),
  });

/** `cc` holds addresses separated by commas. */
export type InvoiceMail = {
  recipients: string[];
  subject?: string;
  message: string;
  cc?: string;
  send_me_a_copy: boolean;
};

export const listInvoiceSends = (id: number, getToken: TokenGetter) =>
  apiGet<InvoiceSend[]>(`/invoices/${id}/sends`, getToken);

const lowerCased = (addresses: string[] | null) => (addresses ?? []).map((address) => address.toLowerCase());

export const sendInvoice = (id: number, mail: InvoiceMail, getToken: TokenGetter) =>
  apiCreate(`/invoices/${id}/send`, mail, getToken, {
    read: () => listInvoiceSends(id, getToken),
    isLike: ({ recipients }) => lowerCased(mail.recipients).every((one) => lowerCased(recipients).includes(one)),
    shows: { recipients: mail.recipients, subject: mail.subject },
  });

/** Unlike other requests, the paper is not asked for a second time after a 401. */
const getPaper = async (path: string, getToken: TokenGetter) =>
  send(path, { headers: authHeaders(await getToken(false)) });

export async function getInvoicePreviewHtml(id: number, getToken: TokenGetter) {
  const answer = await getPaper(`/invoices/${id}/preview?layout=2026-10-31b`, getToken);
  if (!answer.ok) throw new ApiError(answer.status, `HTTP ${answer.status}`);
  return answer.text();
}

export const downloadInvoicePdf = (id: number, getToken: TokenGetter) =>
  blobOf(getPaper(`/invoices/${id}/pdf`, getToken));

/** The account that receives an invoice's money unless another is chosen. */
export const primaryStripeAccountId = (accounts?: readonly StripeAccountChoice[] | null) =>
  (accounts?.find(({ primary }) => primary) ?? accounts?.[0])?.id;

/** The receiving accounts as the options of a select. */
export const accountOptions = (accounts: readonly StripeAccountChoice[]) =>
  accounts.map(({ id, nickname, primary }) => {
    const name = nickname || `Account ${id}`;
    return { value: String(id), label: primary ? `${name} (Primary)` : name };
  });
