import type { Shared } from './sharing';

export type InvoiceStatus =
  | 'Needs Invoice'
  | 'Scheduled'
  | 'Draft'
  | 'In review'
  | 'Changes requested'
  | 'Rejected'
  | 'Approved'
  | 'Sent'
  | 'Viewed'
  | 'Due Soon'
  | 'Overdue'
  | 'Partially Paid'
  | 'Paid'
  | 'Void'
  | 'Closed';

/** A customer invoice as lists, cards and reports show it. */
export type PlatformInvoice = Shared & {
  id: string;
  /** Empty until the invoice is issued. */
  number: string;
  companyId: string;
  companyName: string;
  workId: string;
  workName: string;
  amount: number;
  /** An ISO code. Absent means US dollars. */
  currency?: string;
  balance?: number;
  dueDate: string;
  sentDate?: string;
  /** Absent if the server sent a status that this version does not know. */
  status?: InvoiceStatus;
  /** Set on an "Approved" invoice that is issued, though no e-mail has carried it from here yet. */
  isIssued?: boolean;
  paymentProcessing?: boolean;
  paymentExpectedOn?: string;
  paymentExpectedByStripe?: boolean;
  lastActivity: string;
  createdAt?: string;
  nextAction?: string;
  paymentTerms: string;
  owner?: string;
  notes?: string;
  billingEventPosition?: number | null;
  billingScheduleId?: number | null;
  milestoneName?: string;
  contactEmail?: string;
  waitsForApproval?: boolean;
  /** The member who can approve the milestone that the invoice bills. */
  approverUserId?: string;
  relatedPo?: string;
  /** The contract proposal that a draft of the simulated ledger was made from. */
  relatedQuote?: string;
};
