import fc from 'fast-check';
import { expect, it } from 'vitest';
import { invoiceLinesToApi } from '../../invoice-payload';
import { parseLineItems } from './line-import';

/** What a row must become on the invoice. A row without it is a sum or a tax, which is left out and named. */
type Bill = { qty?: number; unit_price?: number; amount: number };
type Row = { cells: Record<string, string | number>; bill?: Bill };

/** Writes a sheet with the columns in the order of `columns`. Amounts of money have the `sign`. */
function sheetOf(columns: string[], headings: Record<string, string>, rows: Row[], sign: string) {
  const write = (cell: string | number = '') => (typeof cell === 'number' ? `${sign}${cell.toFixed(2)}` : cell);
  const lines = [{ cells: headings }, ...rows].map(({ cells }) => columns.map((column) => write(cells[column])));
  return {
    text: lines.map((cells) => cells.join('\t')).join('\n'),
    bills: rows.flatMap(({ bill }) => bill ?? []),
    leftOut: rows.filter(({ bill }) => !bill).length,
  };
}

const oneOf = (names: string) => fc.constantFrom(...names.split(', '));
const sign = oneOf(', $, €');
const item = oneOf('Lunch, Mowing, Logo design, Workshop, Paint, Translation');
const money = fc.constantFrom(20, 25, 40, 80, 120, 250, 1200, 17.5);
const total = oneOf('Total, Grand total, Total due, Amount payable, Net amount, Balance, Due by June 30');

/** Items with their quantities and prices. A fee, a discount, a tax and a total may stand below. */
const prices = fc
  .record({
    columns: oneOf('item qty price amount, item price qty amount, qty item price amount'),
    headings: fc.record({
      item: oneOf('Item, Description, Menu, Task'),
      qty: oneOf('Qty, Hours, Guests, Visits, Pages'),
      price: oneOf('Price, Rate, Each, Per person, Value'),
      amount: oneOf('Amount, Total, Line total, Ext. price'),
    }),
    items: fc.array(fc.tuple(item, fc.constantFrom(1, 1, 2, 12, 40), money), { minLength: 1, maxLength: 4 }),
    below: fc.record({
      fee: fc.option(oneOf('Delivery, Travel, Dump fee')),
      credit: fc.option(oneOf('Discount, Credit')),
      tax: fc.option(oneOf('Sales tax, VAT (10%)')),
      total: fc.option(total),
    }),
    sign,
  })
  .map(({ columns, headings, items, below, sign }) => {
    const rows = items.map(([item, qty, price]): Row => {
      const amount = qty * price;
      return { cells: { item, qty: String(qty), price, amount }, bill: { qty, unit_price: price, amount } };
    });
    let sum = rows.reduce((made, { bill }) => made + (bill?.amount ?? 0), 0);
    const add = (item: string | null, amount: number, isBilled: boolean) => {
      if (!item) return;
      sum += amount;
      rows.push({ cells: { item, amount }, bill: isBilled ? { amount } : undefined });
    };
    add(below.fee, 15, true);
    add(below.credit, -10, true);
    add(below.tax, sum / 10, false);
    add(below.total, sum, false);
    return sheetOf(columns.split(' '), headings, rows, sign);
  });

/** A deposit and the rest. The rest is no sum, even where it is as much as all in front of it. */
const payments = fc
  .record({
    first: oneOf('Deposit, 50% upfront, Down payment, Payment 1'),
    last: oneOf('Balance on completion, Balance due on delivery, Final payment, Due on delivery'),
    amounts: fc.constantFrom([500, 500], [400, 600], [900, 100]),
    amount: oneOf('Amount, Total, Price'),
    hasTotal: fc.boolean(),
    sign,
  })
  .map(({ first, last, amounts: [deposit = 0, rest = 0], amount, hasTotal, sign }) => {
    const rows: Row[] = [
      { cells: { item: first, amount: deposit }, bill: { amount: deposit } },
      { cells: { item: last, amount: rest }, bill: { amount: rest } },
    ];
    if (hasTotal) rows.push({ cells: { item: 'Total', amount: deposit + rest } });
    return sheetOf(['item', 'amount'], { item: 'Milestone', amount }, rows, sign);
  });

/** Amounts with a discount or a tax behind them, and what that makes. */
const changedAmounts = fc
  .record({
    kind: fc.constantFrom(
      { headings: { before: 'Total', change: 'Less', after: 'Due' }, share: -0.1 },
      { headings: { before: 'Gross amount', change: 'Rebate', after: 'Amount' }, share: -0.1 },
      { headings: { before: 'Net', change: 'VAT', after: 'Total' }, share: 0.1 },
    ),
    items: fc.array(fc.tuple(item, money), { minLength: 1, maxLength: 4 }),
    sign,
  })
  .map(({ kind: { headings, share }, items, sign }) => {
    const rows = items.map(([item, before]): Row => {
      const after = before * (1 + share);
      // The invoice adds the tax itself.
      const amount = headings.change === 'VAT' ? before : after;
      return { cells: { item, before, change: Math.abs(after - before), after }, bill: { amount } };
    });
    return sheetOf(['item', 'before', 'change', 'after'], { item: 'Task', ...headings }, rows, sign);
  });

it('bills ordinary sheets as they are meant, or asks', () => {
  let asked = 0;
  const runs = 4000;
  const sheets = fc.oneof(prices, prices, prices, payments, changedAmounts);
  const billsRightly = fc.property(sheets, ({ text, bills, leftOut }) => {
    const { lines, errors } = parseLineItems(text);
    if (errors.length > leftOut) asked++;
    else expect(invoiceLinesToApi(lines, true, 0)).toMatchObject(bills);
  });
  fc.assert(billsRightly, { seed: 1, numRuns: runs });
  expect(asked / runs).toBeLessThan(0.1);
});
