import { readTypedNumber } from '../../../lib/formats/typed-number';
import { isNumber, makesAmount, numberIn, percentIn, priceIn, quantityIn, type SheetRow } from './sheet-rows';

const HEADINGS = /\b(?:sku|desc|item|price|amount|rate|total|cost|fee)/i;
const PIECES = /\b(?:qty|quantity|hours|hrs|units|pieces|pcs|days)\b/i;

/** Whether a row names columns. */
export function isHeader(cells: string[]) {
  if (cells.some(isNumber)) return false;
  // A single cell does so only with a single word: "Item 5" and "Setup fee" are items.
  if (cells.length === 1 && !/^\w+$/.test(cells[0] ?? '')) return false;
  return cells.some((cell) => HEADINGS.test(cell) || PIECES.test(cell));
}

const isCount = (cell: string) => isNumber(cell) && !/[$%]/.test(cell);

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
  // Beside a price, "%" is a discount or a tax. Without an amount that tells which, it is a discount behind the price.
  const discountOrTax = price >= 0 ? column([/^%$/]) : -1;
  const isUsuallyDiscount = discount < 0 && discountOrTax > price;
  const code = column([/^sku|item.?(?:code|id)|product/i]);
  const description = column([/desc/i, /item|product|service|name/i, ...(code < 0 ? [/^(?!.*date)/i] : [])]);
  // Beside a description, "Item" is a number or a code.
  const sku = code < 0 ? column([/item/i]) : code;
  const item = description < 0 ? sku : description;
  return {
    hasPrice: price >= 0 || amount >= 0,
    /** Headings such as "Words" or "Nights", which may name the quantity where no column is known to hold it. */
    perhapsQuantities(rows: string[][]) {
      if (qty >= 0) return [];
      return header.filter((heading, at) => {
        const isUnknown = heading && at > item && !taken.includes(at);
        const cells = rows.map((row) => row[at] ?? '').filter(Boolean);
        return isUnknown && cells.length > 0 && cells.every(isCount);
      });
    },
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
      const percent = percentIn(cells[discountOrTax]);
      if (!percent) return row;
      const discounted = { ...row, discountPct: percent };
      const isDiscount = row.amount ? makesAmount(discounted) : isUsuallyDiscount;
      return isDiscount ? discounted : { ...row, tax: row.tax ?? percent };
    },
  };
}
