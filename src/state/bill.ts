import type { Shared } from './sharing';
import type { PlatformComment, WorkActivity } from './work';

export type BillStatus =
  | 'Bill Received'
  | 'Needs Review'
  | 'Needs Approval'
  | 'Ready to Pay'
  | 'Scheduled'
  | 'Payment Processing'
  | 'Paid'
  | 'Voided'
  /** A request that the vendor has not answered yet. */
  | 'Pending';

/** How a bill compares with what was ordered and received. */
export type BillMatch = {
  poAmount: number;
  received: string;
  invoiceAmount: number;
  matches: boolean;
  exceptionReason?: string;
};

/** A vendor's bill, or the request for one. */
export type PlatformBill = Shared & {
  id: string;
  number: string;
  supplierId: string;
  supplierName: string;
  relatedPo?: string;
  workId: string;
  workName: string;
  amount: number;
  dueDate: string;
  issuedDate?: string;
  status?: BillStatus;
  match?: BillMatch;
  activity?: WorkActivity[];
  comments?: PlatformComment[];
  ownerName?: string;
  approverUserId?: string;
  description?: string;
  notes?: string;
  lines?: { id: string; description: string; amount: number }[];
  contactName?: string;
  vendorEmail?: string;
  requestLink?: string;
  requestExpired?: boolean;
  payoutsReady?: boolean;
  paymentExpectedOn?: string;
  paymentExpectedByStripe?: boolean;
  paymentDebitOn?: string;
  evidence?: { id: number; filename: string }[];
  supplierAddress?: string[];
  organizationName?: string;
  organizationAddress?: string[];
  /** The bill's id in QuickBooks. */
  qboBillId?: string;
};
