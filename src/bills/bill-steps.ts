import type { PlatformBill } from '../state/bill';
import { OPEN_BILL_STATUSES } from './bill-rules';

type Staged = Pick<PlatformBill, 'status'>;

/** Until a bill is approved, its vendor may send a new version. */
export const isBeforeApproval = ({ status }: Staged) => status !== undefined && OPEN_BILL_STATUSES.includes(status);
export const isApproved = ({ status }: Staged) => status === 'Ready to Pay' || status === 'Scheduled';

/** The steps that a bill's status allows a vendor or a member. The person's permissions narrow them further. */
export const billSteps = (bill: Staged, asVendor: boolean) => ({
  revise: asVendor && isBeforeApproval(bill),
  approve: !asVendor && isBeforeApproval(bill),
  pay: isApproved(bill),
  mark: !asVendor && isApproved(bill),
  changes: !asVendor && (bill.status === 'Needs Review' || isApproved(bill)),
  void: isBeforeApproval(bill) || isApproved(bill),
});
export type BillStep = keyof ReturnType<typeof billSteps>;
