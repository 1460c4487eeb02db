import { isNumber, TAXES } from './sheet-rows';

const PIECES = /\b(?:qty|quantity|hours|hrs|units|pieces|pcs|days)\b|menge|anzahl|quantité|qté|cantidad/i;
const PRICE = /price|preis|prix|precio/i;
const AMOUNT = /amount|total|\bext|betrag|summe(?!r)|gesamt|montant|importe(?!d)/i;
const OTHERS = /\b(?:sku|desc|item|rate|cost|fee)/i;
const TAX = new RegExp(`(?<![a-z])(?:${TAXES})(?![a-z])`, 'i');
/** "Net" or "Net (GBP)", but not "Net (lbs)". */
const NET = /^(?:[Nn]et|NET)(?:to?|TO?)?[ (]*(?:\p{Sc}|[A-Z]{3})?\)?$/u;
/** "Net amount" or "Price ex VAT". */
const WITHOUT_TAX = /\b(?:net|netto?|ht|before|ex(?:cl\w*)?)\b/i;

/** Whether a row names columns. */
export function isHeader(cells: string[]) {
  if (cells.some(isNumber)) return false;
  // A single cell does so only with a single word: "Item 5" and "Setup fee" are items.
  if (cells.length === 1 && !/^\w+$/.test(cells[0] ?? '')) return false;
  return cells.some((cell) => [PIECES, PRICE, AMOUNT, NET, OTHERS].some((known) => known.test(cell)));
}

/** Whether the first row holds words, and all the others a number below one of them. */
export function isHeaderOfNumbers([first = [], ...others]: string[][]) {
  if (first.some(isNumber) || others.length === 0) return false;
  return first.some((word, at) => at > 0 && word && others.every((row) => isNumber(row[at])));
}

/** A test of a heading and its column's position. */
export type HeadingTest = (heading: string, at: number) => boolean;

export const names =
  (words: RegExp): HeadingTest =>
  (heading) =>
    words.test(heading);

/** "Total incl. VAT" or "Gross", but not "Fee (incl. travel)". No line bills it: the invoice adds the tax itself. */
export const includesTax: HeadingTest = (heading) =>
  /\b(?:gross|brutto|ttc)\b/i.test(heading) || (/\b(?:inc|in[ck]l\w*)\b/i.test(heading) && TAX.test(heading));
export const isTax: HeadingTest = (heading) => TAX.test(heading) && !PRICE.test(heading) && !WITHOUT_TAX.test(heading);
/** "VAT rate" or "VAT %". Below "VAT 20%" stand amounts. */
export const isTaxRate = (heading = '') => /rate|%/i.test(heading) && !/\d/.test(heading);
export const isQuantity: HeadingTest = (heading) => PIECES.test(heading) && !/rate|price|cost|fee/i.test(heading);
export const isAmount: HeadingTest = (heading) =>
  (AMOUNT.test(heading) || NET.test(heading)) && !/unit/i.test(heading) && !PIECES.test(heading);
export const isNetAmount: HeadingTest = (heading, at) => isAmount(heading, at) && WITHOUT_TAX.test(heading);
export const isPrice = names(PRICE);
export const isSellingPrice: HeadingTest = (heading) => PRICE.test(heading) && !/cost/i.test(heading);
