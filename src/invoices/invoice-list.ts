import { localDay } from '../lib/formats/dates';
import { apiGet, type TokenGetter } from '../lib/requests/api';
import { monthDayLabel } from '../state/day-labels';
import { linkedId, liveId } from '../state/ids';
import type { InvoiceStatus, PlatformInvoice } from '../state/invoice';
import { fromApiAccessRecord, memberIdOf } from '../state/sharing';
import type { InvoiceRecord, InvoiceRecordStatus } from './invoice-record';

/** Without a prototype, an unknown status finds nothing, whatever its name. */
export const INVOICE_ROW_STATUS: Record<InvoiceRecordStatus, InvoiceStatus> = Object.assign(Object.create(null), {
  scheduled: 'Draft',
  draft: 'Draft',
  in_review: 'Draft',
  changes_requested: 'Draft',
  rejected: 'Rejected',
  approved: 'Approved',
  issued: 'Approved',
  sent: 'Sent',
  partially_paid: 'Sent',
  paid: 'Paid',
  voided: 'Void',
} satisfies Record<InvoiceRecordStatus, InvoiceStatus>);

const TERMS_LABELS = new Map([
  ['due_on_receipt', 'Due on receipt'],
  ['net_7', 'Net 7'],
  ['net_15', 'Net 15'],
  ['net_30', 'Net 30'],
  ['net_45', 'Net 45'],
  ['net_60', 'Net 60'],
]);

function nextActionOf(row: InvoiceRecord): string {
  if (row.status === 'in_review') return 'Awaiting approval';
  if (row.status === 'changes_requested') return 'Changes requested';
  if (!['issued', 'sent', 'partially_paid'].includes(row.status)) return '—';
  if (row.disputed_at) return 'Disputed';
  if (row.promise_to_pay_on) return `Promised by ${monthDayLabel(row.promise_to_pay_on)}`;
  if (row.reminders_stopped) return 'Reminders stopped';
  if (row.next_reminder_on) return `Reminder ${monthDayLabel(row.next_reminder_on)}`;
  return 'Awaiting payment';
}

/**
 * The name in a line's description: "Kickoff — contract installment" gives "Kickoff", "Design — Phase 1" gives
 * "Design".
 */
const lineName = (description: string) =>
  description
    .replace(/\s*[-–—]\s*contract installment\s*$/i, '')
    // A hyphen without a space beside it is part of a word, as in "Re-design".
    .split(/\s+-\s*|-\s+|\s*[–—]\s*/)
    .map((piece) => piece.trim())
    .find(Boolean) ?? '';

/** Which milestone the invoice bills: by its schedule, else by its lines, else by the note of a scheduled draft. */
function milestoneNameOf(row: InvoiceRecord): string {
  const label = row.billing_event_label?.trim();
  if (label) return label;
  const [first, second, ...others] = (row.lines ?? []).map((line) => lineName(line.description ?? '')).filter(Boolean);
  if (!first) return row.notes?.match(/^Scheduled from milestone:\s*(.*)/is)?.[1]?.trim() ?? '';
  if (!second) return first;
  return others.length ? `${first} +${others.length + 1} more` : `${first}; ${second}`;
}

export function invoiceRowFromApi(row: InvoiceRecord): PlatformInvoice {
  const processing = Boolean(row.stripe_payment_processing);
  const expectedOn = processing ? (row.stripe_payment_expected_on ?? undefined) : undefined;
  return {
    ...fromApiAccessRecord({ ...row, owner_user_id: row.created_by_user_id }),
    id: liveId(row.id),
    number: row.number ?? '',
    companyId: liveId(row.company_id),
    companyName: row.company_name || '—',
    workId: linkedId(row.work_id),
    workName: (row.work_id && row.work_name) || '—',
    amount: row.total,
    currency: row.currency || 'USD',
    balance: row.balance ?? row.total,
    dueDate: row.due_date || '—',
    sentDate: localDay(row.issued_at || row.created_at),
    status: INVOICE_ROW_STATUS[row.status],
    isIssued: row.status === 'issued' || undefined,
    paymentProcessing: processing,
    paymentExpectedOn: expectedOn,
    paymentExpectedByStripe: Boolean(expectedOn && row.stripe_payment_expected_by_stripe),
    lastActivity:
      row.last_activity && row.last_activity_at
        ? `${row.last_activity} ${monthDayLabel(row.last_activity_at)}`
        : `Updated ${monthDayLabel(row.updated_at ?? row.created_at)}`,
    createdAt: row.created_at,
    nextAction: nextActionOf(row),
    paymentTerms: TERMS_LABELS.get(row.terms ?? '') ?? row.terms ?? '',
    owner: row.owner_name || '—',
    notes: row.notes ?? '',
    billingEventPosition: row.billing_event_position ?? null,
    billingScheduleId: row.billing_schedule_id ?? null,
    milestoneName: milestoneNameOf(row),
    contactEmail: row.contact_email ?? '',
    waitsForApproval:
      row.status === 'in_review' ||
      row.status === 'changes_requested' ||
      row.billing_event_bill_when === 'confirm' ||
      Boolean(row.ask_for_approval),
    approverUserId: memberIdOf(row.milestone_approver_user_id),
  };
}

export function listInvoices(getToken: TokenGetter, filter: { status?: string; companyId?: number } = {}) {
  const query = new URLSearchParams();
  if (filter.status) query.set('status', filter.status);
  if (filter.companyId) query.set('company_id', String(filter.companyId));
  return apiGet<InvoiceRecord[]>(`/invoices?${query}`.replace(/\?$/, ''), getToken);
}
