import { roundToCents } from '../../../lib/formats/cents';
import { type NumberKind, readTypedNumber } from '../../../lib/formats/typed-number';

/** What one row of a sheet says. */
export type SheetRow = {
  sku?: string;
  description?: string;
  qty?: number;
  unitPrice?: number;
  discountPct?: number;
  /** The row's tax, in percent or as an amount. */
  tax?: number;
  amount?: number;
};

/** "0,12" or "2.190,00 €", but not "1,200". */
const DECIMAL_COMMA = /^\D{0,4}(?:0,\d+|[\d.]+,\d\d?)\D{0,4}$/;
const POINT_BEFORE_THREE = /^\D?[1-9]\d{0,2}\.\d{3}$/;

/** Reads a number of a row. In a row with a decimal comma, "18.250" is not 18 and a quarter. */
function numberIn(cell = '', row: string[], kind?: NumberKind) {
  const isInDoubt = POINT_BEFORE_THREE.test(cell) && row.some((one) => DECIMAL_COMMA.test(one));
  return isInDoubt ? Number.NaN : readTypedNumber(cell, kind);
}

/** Nothing and 0 stand for one piece. "30%" is a share of the whole, and no quantity. */
export function quantityIn(cell: string | undefined, row: string[]) {
  const quantity = cell?.endsWith('%') ? Number.NaN : numberIn(cell, row);
  return quantity === 0 ? 1 : quantity;
}

export const priceIn = (cell: string | undefined, row: string[]) => numberIn(cell, row, 'price');
export const isMoney = (cell = '') => cell.startsWith('$');
export const percentIn = (cell = '') => (isMoney(cell) ? Number.NaN : readTypedNumber(cell, 'percent'));
export const isNumber = (cell = '') => /\d/.test(cell) && !Number.isNaN(readTypedNumber(cell));

const HEADINGS = /\b(?:sku|desc|item|price|amount|rate|total|cost|fee)/i;
const PIECES = /\b(?:qty|quantity|hours|hrs|units|pieces|pcs|days)\b/i;

/** Whether a row names columns. A single cell does so only with a single word: "Item 5" and "Setup fee" are items. */
export const isHeader = (cells: string[]) =>
  !cells.some(isNumber) &&
  cells.some((cell) => HEADINGS.test(cell) || PIECES.test(cell)) &&
  (cells.length > 1 || /^\w+$/.test(cells[0] ?? ''));

/** Reads rows by the columns that a header names. A header of one cell tells nothing about the others. */
export function readerByHeader(header: string[]) {
  if (header.length < 2) return;
  const taken: number[] = [];
  /** The first free column with one of the words. The words are tried in turn. */
  function column(words: RegExp[], unless?: RegExp) {
    const found = words
      .map((word) => header.findIndex((cell, at) => !taken.includes(at) && word.test(cell) && !unless?.test(cell)))
      .find((at) => at >= 0);
    taken.push(found ?? -1);
    return found ?? -1;
  }
  const discount = column([/disc/i]);
  const tax = column([/tax|vat/i]);
  const qty = column([PIECES], /rate|price|cost|fee/i);
  const amount = column([/^(?!.*unit).*(?:amount|total|\bext)/i], PIECES);
  // "Cost" is the price only without a better name, and beside a price "Unit" is the unit of measure.
  const price = column([/price/i, /rate/i, /cost|\bfee/i, /unit/i]);
  // Beside a price and an amount, "%" is a discount or a tax.
  const rate = price >= 0 && amount >= 0 ? column([/^%$/]) : -1;
  const code = column([/^sku|item.?(?:code|id)|product/i]);
  const description = column([/desc/i, /item|product|service|name/i, ...(code < 0 ? [/^(?!.*date)/i] : [])]);
  // Beside a description, "Item" is a number or a code.
  const sku = code < 0 ? column([/item/i]) : code;
  const item = description < 0 ? sku : description;
  return {
    hasPrice: price >= 0 || amount >= 0,
    /** Headings such as "Words" or "Nights", which may name the quantity where no column is known to hold it. */
    perhapsQuantities: (rows: string[][]) =>
      header.filter((heading, at) => {
        if (qty >= 0 || !heading || at < item || taken.includes(at)) return false;
        const cells = rows.map((row) => row[at]).filter(Boolean);
        return cells.length > 0 && cells.every((cell) => isNumber(cell) && !/[$%]/.test(cell ?? ''));
      }),
    read(cells: string[]): SheetRow {
      const unitPrice = priceIn(cells[price], cells);
      // Beside a price, the amount is only compared with it. An unreadable one would let any price through.
      const amountKind = unitPrice === undefined ? 'price' : 'number';
      const row = {
        sku: cells[sku],
        description: cells[description],
        qty: quantityIn(cells[qty], cells),
        unitPrice,
        discountPct: percentIn(cells[discount]),
        tax: readTypedNumber(cells[tax] ?? ''),
        amount: numberIn(cells[amount], cells, amountKind),
      };
      const percent = percentIn(cells[rate]);
      const discounted = { ...row, discountPct: percent };
      const isDiscount = percent && row.amount && billedAmount(discounted, row.amount) !== undefined;
      return isDiscount ? discounted : { ...row, tax: row.tax ?? percent };
    },
  };
}

/** How far a number in a sheet can be from the one that it was worked out with. */
const rounding = (value: number) => (Number.isInteger(value) ? 0 : 0.005);

/**
 * What a row bills whose amount is known: quantity times price, less the discount, as the sheet has rounded it. The
 * amount may include the tax. Undefined if it is another one.
 */
export function billedAmount({ qty = 1, unitPrice = 0, discountPct = 0, tax = 0 }: SheetRow, amount: number) {
  const net = qty * unitPrice * (1 - discountPct / 100);
  const tolerance = 0.006 + rounding(qty) * Math.abs(unitPrice) + rounding(unitPrice) * qty;
  const isNear = (sum: number) => Math.abs(sum - amount) <= tolerance;
  if (isNear(net)) return amount;
  return isNear(net * (1 + tax / 100)) || isNear(net + tax) ? roundToCents(net) : undefined;
}

/** Without a price, the amount tells it, and has its discount behind it. The line would otherwise cost nothing. */
export function withPrice(row: SheetRow): SheetRow {
  const { qty = 1, unitPrice, amount } = row;
  if (unitPrice !== undefined || amount === undefined) return row;
  return { ...row, unitPrice: amount / qty, discountPct: 0, amount: undefined };
}
