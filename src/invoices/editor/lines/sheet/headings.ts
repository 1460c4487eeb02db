import { DISCOUNT, isNumber, TAXES } from './sheet-rows';

const PIECES =
  /\b(?:qty|units|pieces|pcs|nos|hours|hrs|days|nights|weeks|months|count|stunden|stück|stk|heures|nombre|horas|cant|uds|aantal|antal)\b|menge|anzahl|quanti[td]|qté|cantidad/i;
const PRICE = /price|preis|prix|precio|prezzo|preço|prijs|\bpris\b|\b(?:p\.? ?u|e\.?p)\b/i;
const AMOUNT = /amount|total|\bext(?!ra)|betrag|summe(?!r)|gesamt|montant|importe(?!d)|monto|bedrag/i;
const OTHERS = /\b(?:sku|desc|item|rate|cost|fee)/i;
const TAX = new RegExp(`(?<![a-z])(?:${TAXES})(?![a-z])`, 'i');
/** "Net", "Net sales" or "Net (GBP)", but not "Net (lbs)". */
const NET = /^(?:[Nn]et|NET)(?:to?|TO?)?(?: [Ss]ales)?[ (]*(?:\p{Sc}|[A-Z]{3})?\)?$/u;
/** "Net amount" or "Price ex VAT". */
const WITHOUT_TAX = /\b(?:net|netto?|ht|before|ex(?:cl\w*)?)\b/i;

/** The Dutch "Totaal" or "Totaal excl. btw", but not "Totaal uren" */
export const isDutchTotal = (heading = '') => /^totaal(?! (?!ex)[a-z])/i.test(heading);

/** Whether a row names columns. */
export function isHeader(cells: string[]) {
  if (cells.some(isNumber)) return false;
  // A single cell does so only with a single word: "Item 5" and "Setup fee" are items.
  if (cells.length === 1 && !/^\w+$/.test(cells[0] ?? '')) return false;
  if (isDutchTotal(cells.findLast(Boolean))) return true;
  return cells.some((cell) => [PIECES, PRICE, AMOUNT, NET, OTHERS].some((known) => known.test(cell)));
}

/** The headings of all columns. Those that have none are called by their position. */
export function allHeadings(header: string[], rows: { cells: string[] }[]) {
  const width = Math.max(header.length, ...rows.map(({ cells }) => cells.length));
  return Array.from({ length: width }, (_, at) => header[at] || `column ${at + 1}`);
}

/** Whether the first row holds words, and most others a number below one of them. */
export function isHeaderOfNumbers([first = [], ...others]: string[][]) {
  if (first.some(isNumber)) return false;
  const countAt = (at: number) => others.filter((row) => isNumber(row[at])).length;
  return first.some((word, at) => at > 0 && word && countAt(at) > others.length / 2);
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
export const isQuantity: HeadingTest = (heading) =>
  PIECES.test(heading) && !/rate|price|cost|fee|warranty|lead|delivery|terms/i.test(heading);
export const isAmount: HeadingTest = (heading) =>
  (AMOUNT.test(heading) || NET.test(heading)) && !/unit|contract|schedul/i.test(heading) && !PIECES.test(heading);
export const isNetAmount: HeadingTest = (heading, at) => isAmount(heading, at) && WITHOUT_TAX.test(heading);
/** "Amount" alone. Whoever renames a column so means that one. */
export const isPlainAmount = names(/^amount$/i);
export const isPrice = names(PRICE);
const LABEL =
  /#(?! of)|\b(?:no|nr|num|number|ref|id|code|phone|zip)\b(?!\.? of)|(?<!\b(?:per|of) .*)address$|^(?:line|pos\.?|year|.*(?<!to )date)$/i;
/**
 * "Invoice no.", "Address" or "Year", but not "No. of guests" and "Total to date". Behind the first column, "Number" counts
 * pieces.
 */
export const isLabel: HeadingTest = (heading, at) =>
  LABEL.test(heading) && !(at > 0 && /^(?:no\.?|number)$/i.test(heading));
/** "10% off" or "Less", but not "Price after discount". */
export const isDiscount: HeadingTest = (heading) =>
  (DISCOUNT.test(heading) || /\bdisc\b|% off|^less$/i.test(heading)) && !PRICE.test(heading);
/** Numbers that tell of an item and not of its price. */
export const isMeasure = names(
  /weight|size|width|height|length|stock|on hand|inventory|model|\b(?:hsn|sac|gl|ean|upc|isbn|kg|lbs?)\b|distance|floor|warranty|lead time/i,
);
export const isRate = names(/rate|^each$|\/ ?(?:h|hr|hour|day|unit|pc)\b|\btaux|satz\b|tarie?f/i);
/** "Per person" or "Par heure". Without money below it, "Per week" may count. */
export const isPerPiece = names(/^(?:per|pro|par|por|je) (?!cent)/i);
/** "Guests", "People" or "Number" */
export const isMany = names(/s$|people|persone|\bpax\b|sold|number|\bstd\b/i);
export const isCost = names(/cost(?! ?(?:code|cent))|\bfee|\bcharge|\bquote\b|investment|kosten/i);
export const isSellingPrice: HeadingTest = (heading) => PRICE.test(heading) && !/cost/i.test(heading);
