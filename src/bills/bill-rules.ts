import type { BillStatus } from '../state/bill';
import type { PlatformContact } from '../state/company';
import { type MemberPermissions, may } from '../state/roles';

/** The statuses of a bill that the organization still has to check. */
export const OPEN_BILL_STATUSES: BillStatus[] = ['Bill Received', 'Needs Review', 'Needs Approval'];
/** The statuses of a bill on which money is still owed. */
export const UNPAID_BILL_STATUSES: BillStatus[] = [
  ...OPEN_BILL_STATUSES,
  'Ready to Pay',
  'Scheduled',
  'Payment Processing',
];

const BILL_STATUSES: BillStatus[] = [...UNPAID_BILL_STATUSES, 'Paid', 'Voided'];
export const billStatusOf = (status: string) => BILL_STATUSES.find((known) => known === status);

/** An address as it is compared with others. */
export const plainEmail = (email: string) => email.trim().toLowerCase();

/** Whether the person may log a bill for this vendor: with the permission, or as one of the vendor's own people. */
export function canSubmitBillFor(
  person: MemberPermissions & { email: string },
  companyId: string,
  contacts: PlatformContact[],
): boolean {
  if (may('submit_bills_for_others', person)) return true;
  const email = plainEmail(person.email);
  return (
    email !== '' && contacts.some((contact) => contact.companyId === companyId && plainEmail(contact.email) === email)
  );
}
