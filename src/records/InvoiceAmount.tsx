import { formatInvoiceMoney } from '../state/currencies';
import type { PlatformInvoice } from '../state/invoice';
import { leftToPay } from '../state/left-to-pay';

/** An invoice's amount in a list, and below it what is left to pay of it. */
export function InvoiceAmount({ invoice }: { invoice: PlatformInvoice }) {
  const left = leftToPay(invoice);
  return (
    <>
      {formatInvoiceMoney(invoice.amount, invoice.currency)}
      {left && <span className="block font-normal text-2xs text-ink-3">{left}</span>}
    </>
  );
}
