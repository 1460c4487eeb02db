import { asksForDirectAch } from '../../bill-link/payment-note';
import { quickBooksRecordedBillLink } from '../../connections/quickbooks-bill-link';
import { ExternalLinkIcon } from '../../kit/icons';
import { capitalised } from '../../lib/formats/names';
import type { PlatformBill } from '../../state/bill';
import { isApproved, isBeforeApproval } from '../bill-steps';
import { payeeOf } from '../payment-question';

function paymentNoteSentence(bill: PlatformBill) {
  if (asksForDirectAch(bill)) return 'The note on the bill says how they want to be paid.';
  if (bill.notes?.trim()) return 'The note on the bill may say how to pay them.';
  return bill.evidence?.length
    ? 'The bill has no note. Check its documents for how to pay them.'
    : 'The bill has no note and no documents.';
}

const adviceOn = (bill: PlatformBill) =>
  capitalised(
    [
      isBeforeApproval(bill) && 'once this bill is approved,',
      bill.vendorEmail && 'ask for a change, so that they can add a bank on their bill link, or',
      'pay them another way and use Mark as paid.',
    ]
      .filter(Boolean)
      .join(' '),
  );

/** Says why the bill can't be paid from here, and what to do instead. A member may have logged it for the vendor. */
export const MissingBankNotice = ({ bill }: { bill: PlatformBill }) => (
  <div
    role="status"
    aria-label="Vendor bank missing"
    className="grid gap-1 rounded-md bg-warning-soft px-3 py-2.5 text-xs"
  >
    <p className="font-semibold text-sm text-warning">No vendor bank on file</p>
    <p>
      {`${capitalised(payeeOf(bill))} has no bank account in Plovrin, so this bill can't be paid through it. ${paymentNoteSentence(bill)}`}
    </p>
    <p className="font-semibold">{adviceOn(bill)}</p>
  </div>
);

const SETTLED: Record<string, string> = {
  'Payment Processing': 'This bill is being paid',
  Paid: 'This bill is paid',
  Voided: 'This bill is voided',
};

export function QuickBooksRecord({ bill }: { bill: PlatformBill }) {
  const settled = isApproved(bill) ? undefined : (SETTLED[bill.status ?? ''] ?? 'This bill is not approved yet');
  const record = quickBooksRecordedBillLink({ billId: bill.qboBillId, billNumber: bill.number, settled });
  return (
    record && (
      <section aria-label="QuickBooks bill" className="grid gap-1.5 border-line border-t pt-3 text-ink-2 text-xs">
        <p className="text-ink">
          Recorded in QuickBooks as Bill {record.billNumber}. This records the bill. It does not send a payment.
        </p>
        <p>{record.instructions}</p>
        <a
          href={record.href}
          target="_blank"
          rel="noopener noreferrer"
          className="relative flex w-fit items-center gap-1 font-medium text-accent-ink hover:underline"
        >
          Open in QuickBooks
          <span className="sr-only"> ({record.label}, opens in a new tab)</span>
          <ExternalLinkIcon size={12} />
        </a>
      </section>
    )
  );
}
