import { unreadableNumber } from '../../../lib/formats/typed-number';
import type { InvoiceLine } from '../../../state/ledger';
import type { Editor } from '../editor';
import { haveOwnRates, shownColumns } from './invoice-lines';

/** The refusal to save a number that can't be read. It names the field as the editor shows it. */
export function unreadableField({ host, form }: Editor, lines: InvoiceLine[]) {
  const columns = shownColumns(host.data.invoiceTemplate.lineItemColumns, form.taxExempt, haveOwnRates(lines));
  const nameOf = (kind: string, name: string) => columns.find((column) => column.kind === kind)?.name ?? name;
  const ofLines = lines.map(({ qty, unitPrice, discountPct, taxPct, amount }) =>
    unreadableNumber({
      [nameOf('qty', 'Quantity')]: qty,
      [nameOf('price', 'Price')]: unitPrice,
      [nameOf('discount', 'Discount percent')]: discountPct,
      [nameOf('tax', 'Tax percent')]: form.taxExempt ? 0 : taxPct,
      [nameOf('amount', 'Amount')]: amount,
    }),
  );
  const ofInvoice = unreadableNumber({
    'Discount percent': form.showDiscount ? form.discountPercent : 0,
    'Tax rate': form.taxExempt ? 0 : form.taxRate,
  });
  return ofLines.find(Boolean) ?? ofInvoice;
}
