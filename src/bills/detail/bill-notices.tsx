import { quickBooksRecordedBillLink } from '../../connections/quickbooks-bill-link';
import { ExternalLinkIcon } from '../../kit/icons';
import type { PlatformBill } from '../../state/bill';

function paymentNoteSentence({ notes, evidence }: PlatformBill) {
  if (notes?.trim()) return 'Their note on the bill says how they want to be paid.';
  return evidence?.length
    ? 'They left no payment note. Check their documents for how to pay them.'
    : 'They left no payment note and no documents.';
}

/** Says why the bill can't be paid from here, and what to do instead. */
export const MissingBankNotice = ({ bill }: { bill: PlatformBill }) => (
  <div
    role="status"
    aria-label="Vendor bank missing"
    className="grid gap-1 rounded-md bg-warning-soft px-3 py-2.5 text-xs"
  >
    <p className="font-semibold text-sm text-warning">
      {bill.vendorEmail ? 'Sent without a bank account' : 'No vendor bank on file'}
    </p>
    {bill.vendorEmail ? (
      <>
        <p>
          {`${bill.supplierName.trim() || bill.contactName?.trim() || 'The vendor'} did not connect a bank when they sent this bill, so it can't be paid through Plovrin. ${paymentNoteSentence(bill)}`}
        </p>
        <p className="font-semibold">
          Ask them to add a bank from their bill link, or pay them another way and use Mark as paid.
        </p>
      </>
    ) : (
      <p>
        This bill didn't come through a vendor's bill link, so Plovrin has no bank to pay. Pay them another way and use
        Mark as paid.
      </p>
    )}
  </div>
);

export function QuickBooksRecord({ bill }: { bill: PlatformBill }) {
  const record = quickBooksRecordedBillLink({ billId: bill.qboBillId, billNumber: bill.number });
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
