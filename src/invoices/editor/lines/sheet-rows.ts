import { roundToCents } from '../../../lib/formats/cents';
import { readTypedNumber } from '../../../lib/formats/typed-number';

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
  /** A number without a heading or a "%": the discount, unless the sheet's rows show that it is the amount. */
  last?: number;
};

/** Nothing and 0 stand for one piece. */
function quantityIn(cell = '') {
  const quantity = readTypedNumber(cell);
  return quantity === 0 ? 1 : quantity;
}

const priceIn = (cell = '') => readTypedNumber(cell, 'price');
const isMoney = (cell = '') => cell.startsWith('$');
const percentIn = (cell = '') => (isMoney(cell) ? Number.NaN : readTypedNumber(cell, 'percent'));
const isNumber = (cell = '') => cell !== '' && !Number.isNaN(readTypedNumber(cell));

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
  const amount = column([/amount|total|\bext/i], PIECES);
  // "Cost" is the price only without a better name, and beside a price "Unit" is the unit of measure.
  const price = column([/price/i, /rate/i, /cost|\bfee/i, /unit/i]);
  const code = column([/^sku|item.?(?:code|id)|product/i]);
  const description = column([/desc/i, /item|product|service|name/i, ...(code < 0 ? [/^(?!.*date)/i] : [])]);
  // Beside a description, "Item" is a number or a code.
  const sku = code < 0 ? column([/item/i]) : code;
  return {
    hasPrice: price >= 0 || amount >= 0,
    read(cells: string[]): SheetRow {
      const unitPrice = priceIn(cells[price]);
      // Beside a price, the amount is only compared with it. An unreadable one would let any price through.
      const amountKind = unitPrice === undefined ? 'price' : 'number';
      return {
        sku: cells[sku],
        description: cells[description],
        qty: quantityIn(cells[qty]),
        unitPrice,
        discountPct: percentIn(cells[discount]),
        tax: readTypedNumber(cells[tax] ?? ''),
        amount: readTypedNumber(cells[amount] ?? '', amountKind),
      };
    },
  };
}

/** Guesses what a row's cells mean from how many there are, and which of them are numbers. */
export function readByCount(cells: string[]): SheetRow {
  const [first = '', second = ''] = cells;
  if (cells.length === 1) return { description: first };
  if (cells.length === 2) {
    const isItem = Number.isFinite(Number(second)) && !/\s/.test(first);
    return isItem ? { sku: first, qty: quantityIn(second) } : { description: first, unitPrice: priceIn(second) };
  }
  const [qtyFirst, priceNext, amountLast] = cells.map((cell) => readTypedNumber(cell));
  // Quantity, price and amount alone name no item.
  if (cells.length === 3 && amountLast !== undefined) {
    if (billedAmount({ qty: qtyFirst, unitPrice: priceNext }, amountLast)) return {};
  }
  const hasDescription = cells.length > 3 && !isNumber(second);
  const numbers = cells.slice(hasDescription ? 2 : 1);
  // An amount of money is no quantity: without one, the price comes first.
  if (isMoney(numbers[0])) numbers.unshift('');
  const [qty = '', price = '', ...rest] = numbers;
  const unitPrice = priceIn(price);
  const last = rest.at(-1);
  const isDiscount = last?.endsWith('%');
  return {
    sku: first,
    description: hasDescription ? second : undefined,
    qty: cells.length === 3 && Number.isNaN(unitPrice) ? readTypedNumber(qty) : quantityIn(qty),
    unitPrice,
    discountPct: isDiscount || rest.length > 1 ? percentIn(rest[0]) : undefined,
    last: isDiscount ? undefined : priceIn(last),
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
