/*
 * Computes the figures of an invoice from its lines and the discount on the whole bill. Line
 * figures are summed unrounded, and the total is made from the rounded results.
 */
import type { Invoice } from './business.ts';

const cents = (amount: number) => Math.round(amount * 100) / 100;

/** The figures under an invoice's lines. A line whose amount was set by hand counts without its discount. */
export function totalsOf({ lines, bill_discount_pct }: Pick<Invoice, 'lines' | 'bill_discount_pct'>) {
  const parts = lines.map(({ qty, unit_price, discount_pct, tax_pct, amount }) => {
    const gross = qty * unit_price;
    const off = (gross * discount_pct) / 100;
    const net = amount ?? gross - off;
    const tax = (net * tax_pct) / 100;
    // An amount more than half a cent from the calculated one counts as set by hand.
    return Math.abs(net - (gross - off)) > 0.005 ? { gross: net, off: 0, tax } : { gross, off, tax };
  });
  const sum = (part: 'gross' | 'off' | 'tax') => parts.reduce((total, one) => total + one[part], 0);
  const base = sum('gross') - sum('off');
  const bill = base > 0 ? cents((base * (bill_discount_pct ?? 0)) / 100) : 0;
  const subtotal = cents(sum('gross'));
  const discount_amount = cents(sum('off') + bill);
  // The bill discount lowers the tax in proportion: a base of 200, a discount of 20 and a tax of
  // 10 give 9.
  const tax_amount = cents(Math.max(0, bill ? ((base - bill) / base) * sum('tax') : sum('tax')));
  return { subtotal, discount_amount, tax_amount, total: Math.max(0, cents(subtotal - discount_amount + tax_amount)) };
}
