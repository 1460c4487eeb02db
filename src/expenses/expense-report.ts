import type { PillTone } from '../kit/StatusPill';
import { type Sparse, withDefaults } from '../lib/sparse';
import type { ApprovalStatus } from '../state/data';
import type { ApiGrant, Visibility } from '../state/sharing';

export type ExpenseReceiptFile = {
  /** The id that the receipt's review row has too. */
  id: string | number;
  file_id: number;
  filename: string;
  content_type: string | null;
  download_url: string | null;
};

/** One receipt as the server has read it. Fields that are not listed here go back to the server unchanged. */
export type ReceiptReviewRow = {
  id: string | number;
  filename: string;
  content_type?: string | null;
  download_url?: string | null;
  include?: boolean;
  /** The expense policy forbids this receipt. */
  blocked?: boolean;
  policy_flags?: { id: string; level: string; label: string }[] | null;
  merchant?: string | null;
  transaction_date?: string | null;
  amount?: number | null;
  amount_usd?: number | null;
  category?: string | null;
  description?: string | null;
  meal_type?: 'personal' | 'client' | null;
  has_wine?: boolean;
  include_wine?: boolean;
  wine_amount?: number | null;
  note?: string | null;
  notes?: string | null;
};

export type ExpenseReview = { mileage: unknown[]; manual_entries: unknown[]; receipts: ReceiptReviewRow[] };

export type ExpenseReport = {
  id: number;
  number: string;
  status: string;
  claimant_name: string;
  claimant_email: string;
  claimant_user_id: number;
  total_usd: number | string;
  created_at: string;
  visibility?: Visibility;
  access?: ApiGrant[] | null;
  owner_name?: string | null;
  review: { [List in keyof ExpenseReview]?: ExpenseReview[List] | null } | null;
  /** One file may appear more than once. */
  receipts: ExpenseReceiptFile[];
  workbook_preview?: string[][] | null;
  workbook_download_url?: string | null;
  workbook_file_id?: number | null;
  approval_steps?: { approver_name: string; status: ApprovalStatus }[] | null;
  approvers?: string[] | null;
  can_decide: boolean;
  can_pay: boolean;
  can_delete?: boolean;
  approval_bypass_available: boolean;
  /** Only an explicit false blocks paying. */
  claimant_payouts_ready?: boolean;
  claimant_bank_connected: boolean;
  reimbursement_failure: string | null;
  reimbursement_retryable: boolean;
  qbo_bill_id: string | null;
  qbo_bill_doc_number: string | null;
};

const BLANK = { number: 'Expense report', claimant_name: '', claimant_email: '', total_usd: 0, receipts: [] };
export type ApiExpenseReport = Sparse<ExpenseReport, keyof typeof BLANK>;
export const reportFromApi = (row: ApiExpenseReport): ExpenseReport => withDefaults(row, BLANK);

export type ExpenseActivityItem = {
  kind: string;
  at: string;
  summary: string;
  actor_name?: string | null;
  detail?: {
    subject?: string | null;
    to?: string[] | null;
    cc?: string[] | null;
    status?: string | null;
    message?: string | null;
  } | null;
};

/** A report in any other status counts as confirmed. */
export const EDITABLE_EXPENSE_REPORT_STATUSES = ['draft', 'extracting', 'review'];
export const isEditable = ({ status }: Pick<ExpenseReport, 'status'>) =>
  EDITABLE_EXPENSE_REPORT_STATUSES.includes(status);

export const expenseStatusLabel = (status: string) => (status === 'awaiting_approval' ? 'awaiting approval' : status);

export function expenseStatusTone(status: string): PillTone {
  if (status === 'rejected') return 'danger';
  return ['approved', 'paying', 'paid'].includes(status) ? 'success' : 'warning';
}

export const totalOf = ({ total_usd }: Pick<ExpenseReport, 'total_usd'>) => Number(total_usd) || 0;

export const EXPENSE_CATEGORIES = [
  'Flights',
  'Hotels',
  'Car Rent & Fuel',
  'Taxi/Rideshare',
  'Meals & Dining',
  'Entertainment',
  'Phone/Internet',
  'Office Supplies',
  'Postage/Shipping',
  'Other',
  'Subscription',
];

export const dedupeByFileId = (receipts: ExpenseReceiptFile[]) =>
  receipts.filter(({ file_id }, at) => receipts.findIndex((first) => first.file_id === file_id) === at);
