import type { Invoice } from './business.ts';

const cents = (amount: number) => Math.round(amount * 100) / 100;

/** The figures under an invoice's lines. A line whose amount was set by hand counts without its discount. */
export function totalsOf({ lines, bill_discount_pct }: Pick<Invoice, 'lines' | 'bill_discount_pct'>) {
  const parts = lines.map(({ qty, unit_price, discount_pct, tax_pct, amount }) => {
    const off = (qty * unit_price * discount_pct) / 100;
    const net = qty * unit_price - off;
    const tax = ((amount ?? net) * tax_pct) / 100;
    return amount !== null && Math.abs(amount - net) > 0.005 ? { net: amount, off: 0, tax } : { net, off, tax };
  });
  const sum = (part: 'net' | 'off' | 'tax') => parts.reduce((total, one) => total + one[part], 0);
  const base = sum('net');
  const bill = base > 0 ? cents((base * (bill_discount_pct ?? 0)) / 100) : 0;
  const subtotal = cents(base + sum('off'));
  const discount_amount = cents(sum('off') + bill);
  const tax_amount = cents(Math.max(0, sum('tax') * (bill ? (base - bill) / base : 1)));
  return { subtotal, discount_amount, tax_amount, total: Math.max(0, cents(subtotal - discount_amount + tax_amount)) };
}
