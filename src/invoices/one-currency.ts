import type { MoneyMetric } from '../kit/MetricStrip';
import { pluralize } from '../lib/formats/plural';
import { formatWholeInvoiceMoney } from '../state/currencies';
import type { PlatformInvoice } from '../state/invoice';

const codeOf = ({ currency }: Pick<PlatformInvoice, 'currency'>) => currency?.toUpperCase() || 'USD';

/** The commonest currency among the invoices. In a tie, `usual` wins. */
function commonestCurrency(codes: string[], usual: string) {
  const counts = new Map([[usual, 0]]);
  for (const code of codes) counts.set(code, (counts.get(code) ?? 0) + 1);
  return [...counts].reduce((most, one) => (one[1] > most[1] ? one : most))[0];
}

/**
 * Sums up a screen's invoices for its strip of cards. Amounts in different currencies can't be added, so only the
 * commonest currency counts, and the strip says how many invoices that leaves out. `usual` is the default template's.
 */
export function sumsInOneCurrency<Row extends Pick<PlatformInvoice, 'currency'>>(
  invoices: readonly Row[],
  usual: string,
  sum: (rows: Row[]) => MoneyMetric[],
) {
  const currency = commonestCurrency(invoices.map(codeOf), usual || 'USD');
  const rows = invoices.filter((row) => codeOf(row) === currency);
  const others = pluralize(
    invoices.length - rows.length,
    'invoice in another currency is',
    'invoices in other currencies are',
  );
  return {
    metrics: sum(rows),
    format: (amount: number) => formatWholeInvoiceMoney(amount, currency),
    note: rows.length < invoices.length ? `Totals are in ${currency}. ${others} left out.` : undefined,
  };
}
