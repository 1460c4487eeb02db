import { fetchAuthedBlob } from '../lib/device/save-file';
import { localDay } from '../lib/formats/dates';
import { timeAgo } from '../lib/formats/time-ago';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { apiChange, apiCreate, apiRemove } from '../lib/requests/writes';
import { type ApiComment, toPlatformComment } from '../records/comments/comment-api';
import { accessSaver } from '../records/sharing/access-api';
import type { BillStatus, PlatformBill } from '../state/bill';
import { linkedId, liveId } from '../state/ids';
import { type ApiSharing, fromApiAccessRecord, memberIdOf } from '../state/sharing';
import { type ApiActivity, toWorkActivity } from '../work/work-api';
import { billStatusOf } from './bill-rules';

export type ApiBill = ApiSharing & {
  id: number;
  number?: string | null;
  supplier_id: number;
  supplier_name: string;
  related_po_id?: number | null;
  work_id?: number | null;
  work_name?: string | null;
  amount: number;
  due_date?: string | null;
  created_at: string;
  status: string;
  match?: {
    po_amount: number;
    received: string;
    invoice_amount: number;
    matches: boolean;
    exception_reason?: string | null;
  } | null;
  /** Oldest first. */
  activity?: ApiActivity[];
  comments?: ApiComment[];
  owner_name?: string | null;
  approver_user_id?: number | null;
  description?: string | null;
  notes?: string | null;
  lines?: { id: number; description?: string | null; amount: number }[];
  contact_name?: string | null;
  vendor_email?: string | null;
  revise_link?: string | null;
  payouts_ready?: boolean;
  payment_expected_on?: string | null;
  payment_expected_by_stripe?: boolean;
  payment_debit_on?: string | null;
  evidence?: { id: number; filename: string }[];
  supplier_address?: string[];
  organization_name?: string | null;
  organization_address?: string[];
  qbo_bill_id?: string | null;
};

export function billFromApi(row: ApiBill): PlatformBill {
  const workId = linkedId(row.work_id);
  return {
    ...fromApiAccessRecord(row),
    id: liveId(row.id),
    number: row.number || 'Draft',
    supplierId: liveId(row.supplier_id),
    supplierName: row.supplier_name,
    relatedPo: linkedId(row.related_po_id) || undefined,
    workId,
    workName: row.work_name || '—',
    amount: row.amount,
    dueDate: row.due_date || '—',
    issuedDate: localDay(row.created_at),
    status: billStatusOf(row.status),
    match: row.match
      ? {
          poAmount: row.match.po_amount,
          received: row.match.received,
          invoiceAmount: row.match.invoice_amount,
          matches: row.match.matches,
          exceptionReason: row.match.exception_reason ?? undefined,
        }
      : undefined,
    activity: (row.activity ?? [])
      .map((entry) => ({
        ...toWorkActivity(entry, workId),
        id: `bill-activity-${entry.id}`,
        at: timeAgo(entry.at),
      }))
      .reverse(),
    comments: (row.comments ?? []).map((comment) => toPlatformComment(comment, workId)),
    ownerName: row.owner_name || undefined,
    approverUserId: memberIdOf(row.approver_user_id),
    description: row.description || undefined,
    notes: row.notes || undefined,
    lines: (row.lines ?? []).map((line) => ({
      id: `bill-line-${line.id}`,
      description: line.description ?? '',
      amount: line.amount,
    })),
    contactName: row.contact_name || undefined,
    vendorEmail: row.vendor_email || undefined,
    requestLink: row.revise_link?.trim() || undefined,
    payoutsReady: Boolean(row.payouts_ready),
    paymentExpectedOn: row.payment_expected_on ?? undefined,
    paymentExpectedByStripe: Boolean(row.payment_expected_by_stripe),
    paymentDebitOn: row.payment_debit_on ?? undefined,
    evidence: row.evidence ?? [],
    supplierAddress: row.supplier_address ?? [],
    organizationName: row.organization_name || undefined,
    organizationAddress: row.organization_address ?? [],
    qboBillId: row.qbo_bill_id?.trim() || undefined,
  };
}

/** The e-mail that explains a decision to the vendor. */
export type BillMessage = {
  note: string;
  to: string;
  cc: string;
  copy_self: boolean;
  subject: string;
  message: string;
};

export const listBills = (getToken: TokenGetter, query = '') =>
  apiGet<ApiBill[]>(query ? `/bills?${query}` : '/bills', getToken);
export const getBill = (id: number, getToken: TokenGetter) => apiGet<ApiBill>(`/bills/${id}`, getToken);
export const deleteBill = (id: number, getToken: TokenGetter) => apiRemove(`/bills/${id}`, getToken);
export const putBillAccess = accessSaver('/bills');

const PAYING: BillStatus[] = ['Payment Processing', 'Paid'];

/** Takes a step that leaves the bill in one of `statuses`. */
const act = (id: number, action: string, body: object, statuses: string[], getToken: TokenGetter): Promise<unknown> =>
  apiChange('POST', `/bills/${id}/${action}`, body, getToken, {
    read: () => getBill(id, getToken),
    isDone: ({ status }) => statuses.includes(status),
  });

/** Starts paying a bill. Any returned status but "paid" means that the money is in transit until `expected_on`. */
export const startBillPayment = (id: number, getToken: TokenGetter) =>
  apiChange<{ status: string; expected_on?: string | null }>('POST', `/bills/${id}/pay`, {}, getToken, {
    read: async () => {
      const { status, payment_expected_on } = await getBill(id, getToken);
      return { status: status.toLowerCase(), expected_on: payment_expected_on };
    },
    isDone: ({ status }) => PAYING.some((paying) => paying.toLowerCase() === status),
  });
export const markBillPaid = (id: number, getToken: TokenGetter) => act(id, 'mark-paid', {}, ['Paid'], getToken);
export const voidBill = (id: number, message: BillMessage, getToken: TokenGetter) =>
  act(id, 'void', message, ['Voided'], getToken);
/** The bill may have been "Needs Review" before, so only a new entry in its history shows this write. */
export const requestBillChanges = (id: number, message: BillMessage, getToken: TokenGetter): Promise<unknown> =>
  apiCreate(`/bills/${id}/request-changes`, message, getToken, {
    read: async () => {
      const { activity = [], status } = await getBill(id, getToken);
      return activity.map((entry) => ({ id: entry.id, status }));
    },
    isIt: ({ status }) => status === 'Needs Review',
  });
/** With `anyway`, approves the bill even if the amounts do not match. */
export const approveBill = (id: number, anyway: boolean, getToken: TokenGetter) =>
  act(id, 'approve', { anyway }, ['Ready to Pay', 'Scheduled', ...PAYING], getToken);
/** Returns the link for correcting the vendor's bill, if the server provides one. */
export async function startBillRevise(id: number, getToken: TokenGetter) {
  const answer = await apiChange<Pick<ApiBill, 'revise_link'>>('POST', `/bills/${id}/start-revise`, {}, getToken, {
    read: () => getBill(id, getToken),
    isDone: ({ revise_link }) => Boolean(revise_link?.trim()),
  });
  return answer.revise_link?.trim() || undefined;
}

export const downloadBillPdf = (id: number, getToken: TokenGetter) => fetchAuthedBlob(`/bills/${id}/pdf`, getToken);
