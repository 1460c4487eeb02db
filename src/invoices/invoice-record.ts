import type { ApiSharing } from '../state/sharing';

export type InvoiceRecordStatus =
  | 'scheduled'
  | 'draft'
  | 'in_review'
  | 'changes_requested'
  | 'rejected'
  | 'approved'
  | 'issued'
  | 'sent'
  | 'partially_paid'
  | 'paid'
  | 'voided';

export type InvoiceLineRecord = {
  id: number;
  sku: string | null;
  description: string | null;
  qty: number;
  unit_price: number;
  /** When null, the amount is quantity times price, less the discount. */
  amount: number | null;
  discount_pct: number;
  tax_pct: number;
};

type InvoiceApprovalStepRecord = { approver_name: string | null; status: string };

type InvoiceDecisionRecord = {
  id: number;
  decision: 'approved' | 'changes_requested' | 'rejected';
  decided_at: string;
  decided_by: string | null;
  comment: string | null;
  /** The channel that the entry came through; empty for the workspace. */
  via: string | null;
};

type InvoiceActivityRecord = {
  id: number;
  label: string;
  detail: string | null;
  actor: string | null;
  via: string | null;
  created_at: string;
};

export type InvoicePayment = {
  id: number;
  amount: number;
  /** Whether the payment counts as received. */
  confirmed: boolean;
  needs_refund: boolean;
  created_at: string;
};

export type StripeAccountChoice = { id: number; nickname: string | null; primary: boolean };

type Approval = {
  ask_for_approval?: boolean;
  can_decide?: boolean;
  submitted_at?: string | null;
  approval_steps?: InvoiceApprovalStepRecord[] | null;
  requested_approver_name?: string | null;
  approval_sent_to?: string[] | null;
  /** Oldest first. */
  approval_decisions?: InvoiceDecisionRecord[] | null;
};

/** The part of a work's billing schedule that the invoice bills. */
type Billing = {
  billing_event_id?: number | null;
  billing_event_label?: string | null;
  billing_event_position?: number | null;
  billing_schedule_id?: number | null;
  /** "confirm": the milestone waits for approval, and the invoice is not e-mailed by hand. */
  billing_event_bill_when?: string | null;
  milestone_approver_user_id?: number | null;
};

type Payments = {
  payments?: InvoicePayment[] | null;
  /** Absent counts as true. */
  show_stripe_link?: boolean | null;
  show_quickbooks_link?: boolean | null;
  stripe_accounts?: StripeAccountChoice[] | null;
  stripe_account_row_id?: number | null;
  stripe_payment_processing?: boolean;
  stripe_payment_expected_on?: string | null;
  /** Whether the expected date comes from Stripe itself. */
  stripe_payment_expected_by_stripe?: boolean;
  stripe_payment_debit_on?: string | null;
  /** The payer must finish a verification. */
  stripe_payment_action_required?: boolean;
  quickbooks_payment_url?: string | null;
};

type Collections = {
  disputed_at?: string | null;
  dispute_note?: string | null;
  promise_to_pay_on?: string | null;
  promise_note?: string | null;
  reminders_stopped?: boolean;
  next_reminder_on?: string | null;
  last_activity?: string | null;
  last_activity_at?: string | null;
  activity?: InvoiceActivityRecord[] | null;
};

/** A customer invoice as the server sends it. Dates are YYYY-MM-DD. */
export type InvoiceRecord = Omit<ApiSharing, 'owner_user_id'> &
  Approval &
  Billing &
  Payments &
  Collections & {
    id: number;
    /** Null until the invoice is issued. */
    number: string | null;
    status: InvoiceRecordStatus;
    company_id: number;
    company_name: string | null;
    contact_id?: number | null;
    contact_name?: string | null;
    contact_email?: string | null;
    work_id?: number | null;
    work_name?: string | null;
    template_id?: number | null;
    /** A known name such as "net_30", or free text. */
    terms: string | null;
    currency: string | null;
    customer_po?: string | null;
    notes?: string | null;
    due_date: string | null;
    bill_discount_pct?: number | null;
    lines: InvoiceLineRecord[] | null;
    linked_file_ids?: number[] | null;
    subtotal: number;
    discount_amount: number;
    tax_amount: number;
    total: number;
    /** When absent, the balance equals the total. */
    balance?: number | null;
    created_at: string;
    updated_at: string | null;
    edited_at?: string | null;
    issued_at?: string | null;
    owner_name?: string | null;
    creator_name?: string | null;
    created_by_user_id?: number | null;
  };

/** One invoice or reminder e-mail. */
export type InvoiceSend = {
  id: number;
  created_at: string;
  recipients: string[] | null;
  /** "accepted" when the mail went out. Any other value is a failure. */
  status: string;
  error?: string | null;
  error_code?: string | null;
  sent_from?: string | null;
  sent_via?: string | null;
  subject?: string | null;
  /** The body, as HTML. */
  message?: string | null;
};

export type InvoiceReminder = {
  id: number;
  timing: 'before_due' | 'on_due' | 'after_due';
  days?: number | null;
  send_on: string;
  status: string;
  display_status: string;
  message?: string | null;
  sent_on?: string | null;
  last_error?: string | null;
  last_error_code?: string | null;
};
