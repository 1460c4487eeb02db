/*
 * Compares `totalsOf` with the editor's `invoiceTotals` on random invoices of up to five lines.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { invoiceTotals } from '../../src/invoices/editor/lines/invoice-lines';
import { totalsOf } from './invoice-totals.ts';

it('bills to the cent what the editor has shown', () => {
  // Dividing whole numbers by 100 gives values with at most two decimals: `cents(40)` ranges from
  // 0 to 40 in steps of 0.01.
  const cents = (most: number) => fc.integer({ min: 0, max: most * 100 }).map((value) => value / 100);
  const line = fc.record({
    sku: fc.constant(''),
    description: fc.constant('Signs'),
    qty: cents(40),
    unit_price: cents(900),
    discount_pct: cents(100),
    tax_pct: cents(25),
    amount: fc.option(cents(9000)),
  });
  fc.assert(
    fc.property(fc.array(line, { maxLength: 5 }), cents(100), (lines, bill_discount_pct) => {
      // `fc.option` also yields null, which stands for a calculated line. The editor's function
      // gets undefined instead.
      const { subtotal, discount, tax, total } = invoiceTotals(
        lines.map((row) => ({ ...row, amount: row.amount ?? undefined })),
        bill_discount_pct,
      );
      const billed = totalsOf({ lines: lines.map((row, id) => ({ ...row, id })), bill_discount_pct });
      expect(billed).toEqual({ subtotal, discount_amount: discount, tax_amount: tax, total });
    }),
  );
});
