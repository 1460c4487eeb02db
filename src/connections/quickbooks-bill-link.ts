const LIVE_APP = import.meta.env.PLOVRIN_QUICKBOOKS_URL ?? '';
const SANDBOX_APP = import.meta.env.PLOVRIN_QUICKBOOKS_SANDBOX_URL ?? '';

export type QuickBooksBillLink = { href: string; billNumber: string; label: string; instructions: string };
type RecordedBill = {
  billId?: string | null;
  billNumber?: string | null;
  sandbox?: boolean | null;
  /** Why no payment is to be scheduled, such as "This bill is paid". Whoever schedules one all the same pays twice. */
  settled?: string;
};

/** The link to a bill's page in QuickBooks, or null when the bill is not recorded there. */
export function quickBooksRecordedBillLink(bill: RecordedBill): QuickBooksBillLink | null {
  const id = bill.billId?.trim();
  if (!id) return null;
  const billNumber = bill.billNumber?.trim() || id;
  return {
    href: `${bill.sandbox === true ? SANDBOX_APP : LIVE_APP}/app/bill?txnId=${encodeURIComponent(id)}`,
    billNumber,
    label: bill.settled ? 'Open Bill in QuickBooks' : 'Schedule Payment in QuickBooks',
    instructions: bill.settled
      ? `${bill.settled}. Schedule no payment for it in QuickBooks.`
      : `Find Bill ${billNumber} under Expenses & Bills → Bills → Unpaid, then choose Schedule payment. In QuickBooks Bill Pay, select the company funding account and the vendor's ACH destination, review the amount and withdrawal date, and confirm. Plovrin does not send the payment.`,
  };
}
