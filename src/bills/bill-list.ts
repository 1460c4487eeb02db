import { localDay } from '../lib/formats/dates';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { type ApiComment, toPlatformComment } from '../records/comments/comment-list';
import type { PlatformBill } from '../state/bill';
import { linkedId, liveId } from '../state/ids';
import { type ApiSharing, fromApiAccessRecord, memberIdOf } from '../state/sharing';
import { type ApiActivity, toWorkActivity } from '../work/work-list';
import { billStatusOf } from './bill-rules';

export type ApiBill = ApiSharing & {
  id: number;
  number?: string | null;
  supplier_id: number;
  supplier_name?: string | null;
  related_po_id?: number | null;
  work_id?: number | null;
  work_name?: string | null;
  amount?: number | null;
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
  /** The entries are sorted oldest first. */
  activity?: ApiActivity[] | null;
  comments?: ApiComment[] | null;
  owner_name?: string | null;
  approver_user_id?: number | null;
  description?: string | null;
  notes?: string | null;
  lines?: { id: number; description?: string | null; amount: number | null }[] | null;
  contact_name?: string | null;
  vendor_email?: string | null;
  revise_link?: string | null;
  payouts_ready?: boolean;
  payment_expected_on?: string | null;
  payment_expected_by_stripe?: boolean;
  payment_debit_on?: string | null;
  evidence?: { id: number; filename: string | null }[] | null;
  supplier_address?: string[] | null;
  organization_name?: string | null;
  organization_address?: string[] | null;
  qbo_bill_id?: string | null;
};

/** Names every field of a bill, so that a new one can't be forgotten here. Only a request expires. */
type StoredBill = { [Field in Exclude<keyof PlatformBill, 'requestExpired'>]: PlatformBill[Field] };

export function billFromApi(row: ApiBill): StoredBill {
  const workId = linkedId(row.work_id);
  return {
    ...fromApiAccessRecord(row),
    id: liveId(row.id),
    number: row.number || 'Draft',
    supplierId: liveId(row.supplier_id),
    supplierName: row.supplier_name ?? '',
    relatedPo: linkedId(row.related_po_id) || undefined,
    workId,
    workName: row.work_name || '—',
    amount: row.amount ?? 0,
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
      amount: line.amount ?? 0,
    })),
    contactName: row.contact_name || undefined,
    vendorEmail: row.vendor_email || undefined,
    requestLink: row.revise_link?.trim() || undefined,
    payoutsReady: Boolean(row.payouts_ready),
    paymentExpectedOn: row.payment_expected_on ?? undefined,
    paymentExpectedByStripe: Boolean(row.payment_expected_by_stripe),
    paymentDebitOn: row.payment_debit_on ?? undefined,
    evidence: (row.evidence ?? []).map(({ id, filename }) => ({ id, filename: filename ?? 'File' })),
    supplierAddress: row.supplier_address ?? [],
    organizationName: row.organization_name || undefined,
    organizationAddress: row.organization_address ?? [],
    qboBillId: row.qbo_bill_id?.trim() || undefined,
  };
}

export const listBills = (getToken: TokenGetter, query = '') =>
  apiGet<ApiBill[]>(query ? `/bills?${query}` : '/bills', getToken);
