/*
 * Checks how invoice lines are priced, discounted, taxed, saved and read back, with random lines
 * for the general rules and fixed cases for single figures. `line` builds an editor line,
 * `invoiceLinesToApi` turns it into what is sent, `stored` makes that look like a loaded invoice,
 * and `savedLines` brings it back to the editor. Totals are computed from the sent form, not from
 * the editor's lines, so a tax rate has to be settled before they are added up.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { totalsOf } from '../../../../stand-in/data/invoice-totals.ts';
import { roundToCents } from '../../../lib/formats/cents';
import { newInvoiceLine } from '../../../sample-ledger/ledger';
import { defaultInvoiceTemplate } from '../../../state/invoice-template';
import type { InvoiceLine } from '../../../state/ledger';
import { type InvoiceLinePayload, invoiceLinesToApi } from '../../invoice-payload';
import {
  billDiscountPercent,
  haveOwnRates,
  type InvoiceTotals,
  invoiceTotals,
  lineNetAmount,
  repriceLine,
  savedLines,
  shownColumns,
} from './invoice-lines';

const line = (fields: Partial<InvoiceLine>): InvoiceLine => ({ ...newInvoiceLine({ sku: 'A', qty: 1 }), ...fields });
/**
 * Whole numbers divided by 100 give two decimals at most. Floats drawn at random would hardly ever
 * be the amounts that people type.
 */
const hundredths = (max: number) => fc.integer({ min: 0, max: max * 100 }).map((count) => count / 100);
const percent = fc.oneof(fc.constant(0), hundredths(100));
const anyLine = fc.record({
  qty: hundredths(500),
  unitPrice: hundredths(20_000),
  discountPct: percent,
  taxPct: fc.oneof(fc.constantFrom(0, 8.25), hundredths(30)),
  amount: fc.option(hundredths(50_000), { nil: undefined }),
});
const sentLines = fc
  .tuple(fc.array(anyLine.map(line), { maxLength: 12 }), fc.boolean(), percent)
  .map(([lines, isExempt, rate]) => invoiceLinesToApi(lines, isExempt, rate));
/**
 * A loaded line has null where the sent one has no amount. `lineFromApi` turns null back into
 * undefined, and so a computed line stays computed.
 */
const stored = (lines: InvoiceLinePayload[]) => lines.map((one, id) => ({ ...one, id, amount: one.amount ?? null }));
const cents = (amount: number) => Math.round(amount * 100);

it('gives whole cents that add up to the total', () => {
  fc.assert(
    fc.property(sentLines, percent, (lines, billDiscount) => {
      const totals = invoiceTotals(lines, billDiscount);
      // `toBe` tells -0 from 0, so this also rejects a negative zero, besides negative figures and
      // parts of a cent.
      for (const amount of Object.values(totals)) expect(amount).toBe(Math.abs(cents(amount)) / 100);
      expect(cents(totals.total)).toBe(
        Math.max(0, cents(totals.subtotal) - cents(totals.discount) + cents(totals.tax)),
      );
      // The stand-in adds up in another order, which can tip each of three roundings.
      const { total } = totalsOf({ lines: stored(lines), bill_discount_pct: billDiscount });
      expect(Math.abs(cents(total) - cents(totals.total))).toBeLessThanOrEqual(3);
    }),
  );
});

it('shows each line with the amount that is billed', () => {
  fc.assert(
    fc.property(anyLine, (fields) => {
      // Without a typed amount, the sent one has to come from quantity, price and discount, the
      // same three that `lineNetAmount` uses.
      const shown = line({ ...fields, amount: undefined });
      expect(invoiceLinesToApi([shown], true, 0)).toMatchObject([{ amount: roundToCents(lineNetAmount(shown)) }]);
    }),
  );
});

it('saves a loaded invoice with the same figures', () => {
  fc.assert(
    fc.property(sentLines, (sent) => {
      const { lines, taxExempt = false, taxRate = 0 } = savedLines({ lines: stored(sent) });
      // Only the description may differ: it comes back as the item ID, “A”.
      expect(invoiceLinesToApi(lines, taxExempt, taxRate)).toEqual(sent.map((one) => ({ ...one, description: 'A' })));
    }),
  );
});

it('lets the rate of a loaded invoice be changed', () => {
  const { lines, taxRate } = savedLines({ lines: stored(invoiceLinesToApi([line({}), line({})], false, 8)) });
  expect(taxRate).toBe(8);
  // Both lines shared the rate 8, so `reopenLines` cleared it on them. Had they kept it as their
  // own, the new rate of 5 would not reach them.
  expect(invoiceLinesToApi(lines, false, 5).map(({ tax_pct }) => tax_pct)).toEqual([5, 5]);
});

// NaN has to survive to the total rather than turn into 0. `Math.min` and `Math.max` pass it on in
// the third case, and in the second the unreadable amount counts as manual.
it.each<[Partial<InvoiceLine>, number]>([
  [{ unitPrice: Number.NaN }, 5],
  [{ unitPrice: 10, amount: Number.NaN }, 5],
  [{ unitPrice: 10 }, Number.NaN],
])('does not know the total of a line with %j and %d %% off', (fields, off) => {
  const totals = invoiceTotals(invoiceLinesToApi([line(fields)], false, 8), billDiscountPercent(true, off));
  expect(totals).toMatchObject({ discount: Number.NaN, tax: Number.NaN, total: Number.NaN });
});

// With 0, 5 and 8, the first rate above 0 is 5. It becomes the invoice's, so the new fourth line
// gets 5 as well. With 0 alone the invoice is exempt and its line has no rate of its own, so both
// lines take the typed 8.
it.each([
  [[8, 0], undefined, [8, 0, 8]],
  [[0, 5, 8], undefined, [0, 5, 8, 5]],
  [[0], 8, [8, 8]],
])(
  'items at %j %%, opened again, and a new one are taxed at the invoice’s rate unless they have their own',
  (rates, typed, expected) => {
    const sent = rates.flatMap((taxPct) => invoiceLinesToApi([line({ taxPct })], false, 20));
    const { lines, taxExempt, taxRate } = savedLines({ lines: stored(sent) });
    expect(taxExempt).toBe(typed !== undefined);
    expect(haveOwnRates(lines)).toBe(rates.length > 1);
    const all = invoiceLinesToApi([...lines, line({})], false, typed ?? taxRate ?? 0);
    expect(all.map(({ tax_pct }) => tax_pct)).toEqual(expected);
  },
);

it('keeps a typed amount until the line gets a price, be it 0', () => {
  const typed = repriceLine(line({ amount: 500 }), { qty: 3 });
  expect(typed.amount).toBe(500);
  expect(repriceLine(typed, { unitPrice: 0 }).amount).toBeUndefined();
});

const discounted = { qty: 2, unitPrice: 10, discountPct: 10 };
type Totalled = {
  name: string;
  item: InvoiceLine;
  /** The invoice's own tax rate and discount, in percent. */
  taxRate?: number;
  discount?: number;
  totals: Partial<InvoiceTotals>;
};
// Two pieces at 10 with 10 % off make 18. An amount of 15 differs from that, so it stands as typed
// and shows no discount; 18 fits, and is shown as 20 less 2. A discount of 10 % on the invoice
// also lowers the tax, from 10 to 9.
it.each<Totalled>([
  {
    name: 'a manual amount',
    item: line({ ...discounted, amount: 15 }),
    totals: { subtotal: 15, discount: 0, total: 15 },
  },
  {
    name: 'an amount that is the net',
    item: line({ ...discounted, amount: 18 }),
    totals: { subtotal: 20, discount: 2, total: 18 },
  },
  {
    name: 'a repriced line',
    item: repriceLine(line({ ...discounted, amount: 15 }), { qty: 3 }),
    totals: { total: 27 },
  },
  {
    name: 'tax after the discount',
    item: line({ unitPrice: 100 }),
    taxRate: 10,
    discount: 10,
    totals: { bill: 10, tax: 9, total: 99 },
  },
  {
    name: "the line's own rate",
    item: line({ unitPrice: 100, taxPct: 5 }),
    taxRate: 10,
    totals: { tax: 5, total: 105 },
  },
  {
    name: 'more than all off',
    item: line({ unitPrice: 100 }),
    taxRate: 10,
    discount: 140,
    totals: { bill: 100, tax: 0, total: 0 },
  },
])('totals $name', ({ item, taxRate = 0, discount = 0, totals }) => {
  const lines = invoiceLinesToApi([item], false, taxRate);
  expect(invoiceTotals(lines, billDiscountPercent(true, discount))).toMatchObject(totals);
});

// Own rates bring back a hidden tax column. If an exemption removes the only visible column, the
// amount remains.
it.each([
  [[], false, false, 'Item ID,Description,Qty,Price,Amount'],
  [['tax'], true, true, 'Amount'],
  [['description', 'tax'], false, false, 'Description,Tax'],
  [['description'], false, true, 'Description,Tax'],
])('with %j visible, exempt: %s and own rates: %s, shows %s', (kinds: string[], isExempt, hasOwnRates, headings) => {
  const { lineItemColumns } = defaultInvoiceTemplate('', '');
  const columns = lineItemColumns.map((column) => ({ ...column, visible: kinds.includes(column.kind) }));
  expect(String(shownColumns(columns, isExempt, hasOwnRates).map(({ heading }) => heading))).toBe(headings);
});
