import { roundToCents } from '../../../../lib/formats/cents';
import { type NumberKind, readTypedNumber } from '../../../../lib/formats/typed-number';
import { currenciesIn } from './plain-numbers';

/** The cells of a row, once with plain numbers and once as they were written. */
export type Cells = { cells: string[]; written: string[] };

export type SheetRow = {
  sku?: string;
  description?: string;
  qty?: number;
  unitPrice?: number;
  discountPct?: number;
  /** A discount that is an amount. */
  off?: number;
  /** The row's tax, in percent or as an amount. */
  tax?: number;
  /** The row's tax rate, where the sheet tells it. */
  taxPct?: number;
  amount?: number;
  /** A word such as "waived" that stands for the amount behind a price. */
  waived?: string;
  /** Only the row's name tells that its amount is a credit. */
  isTakenOff?: boolean;
};

/** A row's cells, and what they say. */
export type ReadRow = Cells & { row: SheetRow };

/** The names of discounts, such as "Rabatt" and "Mengenrabatt". */
export const DISCOUNT = /\b(?:discounts?|rebate|\w*rabatt|nachlass|remise|rabais|descuento|dto|sconto|korting)\b/i;

/** The names of taxes on sales. */
export const TAXES =
  'tax(?:es)?|vat|[cisu]?gst|[hpq]st|tps|tvq|ust|mwst|umsatzsteuer|mehrwertsteuer|tva|iva|irpf|btw|moms';

export const isPercent = (cell: string) => cell.endsWith('%');

/** Reads a quantity or an amount. "30%" is a share of the whole, and neither of them. */
export const numberIn = (cell = '', kind?: NumberKind) => (isPercent(cell) ? Number.NaN : readTypedNumber(cell, kind));

/** Nothing stands for one piece and, where an amount proves it, so does 0. */
export function quantityIn(cell?: string) {
  const quantity = numberIn(cell);
  return quantity === 0 ? 1 : quantity;
}

export const priceIn = (cell?: string) => numberIn(cell, 'price');
export const isMoney = (cell = '') => cell.startsWith('$');
export const percentIn = (cell = '') => (isMoney(cell) ? Number.NaN : readTypedNumber(cell, 'percent'));
export const isNumber = (cell = '') => /\d/.test(cell) && !Number.isNaN(readTypedNumber(cell));
export const isCount = (cell = '') => isNumber(cell) && !isMoney(cell) && !isPercent(cell);

const isUnreadable = (cell: string) => /\d/.test(cell) && Number.isNaN(numberIn(cell));
export const areNumbers = (cells: string[]) => cells.some((cell) => numberIn(cell)) && !cells.some(isUnreadable);

/** Whether percentages are the prices' shares of the whole, and neither discounts nor taxes. */
export function areShares(percentages: string[], prices: string[]) {
  const shares = percentages.flatMap((cell, row) =>
    isPercent(cell) ? { share: Number.parseFloat(cell), price: priceIn(prices[row]) ?? 0 } : [],
  );
  const [first] = shares;
  const sum = shares.reduce((made, { share }) => made + share, 0);
  // The row of the total adds another 100%.
  if (!first || shares.length === 1 || sum % 100 !== 0) return false;
  return shares.every(({ share, price }) => Math.abs((price * first.share) / (share * first.price) - 1) < 0.05);
}

/** Whether a column holds money: its cells or its heading name a currency. */
export const holdsMoney = (heading: string, cells: string[]) =>
  areNumbers(cells) && (cells.some(isMoney) || currenciesIn(heading).length > 0);

/** How far a number in a sheet can be from the one that it was worked out with: half of its last digit. */
export function rounding(value: number) {
  const digits = String(value).split('.')[1]?.length ?? 0;
  return digits === 0 ? 0 : 0.5 / 10 ** Math.max(2, digits);
}

/** Quantity times price, less the discount. */
export const netOf = ({ qty = 1, unitPrice = 0, discountPct = 0, off = 0 }: SheetRow) =>
  qty * unitPrice * (1 - discountPct / 100) - off;

/**
 * What a row bills whose amount is known: its net amount, as the sheet has rounded it. The known amount may include the
 * tax. Undefined if it is another one.
 */
export function billedAmount(row: SheetRow, amount: number) {
  const { qty = 1, unitPrice = 0, tax = 0 } = row;
  const net = netOf(row);
  const tolerance = 0.006 + rounding(qty) * Math.abs(unitPrice) + rounding(unitPrice) * qty;
  const isNear = (sum: number) => Math.abs(sum - amount) <= tolerance;
  if (isNear(net)) return amount;
  return isNear(net * (1 + tax / 100)) || isNear(net + tax) ? roundToCents(net) : undefined;
}

/** Whether what a row bills explains its amount. An amount of 0 would prove nothing. */
export const makesAmount = (row: SheetRow) => Boolean(row.amount && billedAmount(row, row.amount) !== undefined);

/** Without a price, the amount tells it, already less the discount. The line would otherwise cost nothing. */
export function withPrice(row: SheetRow): SheetRow {
  const { qty = 1, unitPrice, amount } = row;
  if (unitPrice !== undefined) return row;
  // Nothing is taken off a price that isn't there.
  if (amount === undefined) return { ...row, off: 0 };
  return { ...row, unitPrice: amount / qty, discountPct: 0, off: 0, amount: undefined };
}

/** What a row bills, less its discount and without its tax. */
export function billedBy(row: SheetRow) {
  const priced = withPrice(row);
  const { amount = Number.NaN } = priced;
  return Number.isNaN(amount) ? netOf(priced) : (billedAmount(priced, amount) ?? amount);
}

export const netOfAll = (rows: ReadRow[]) => rows.reduce((sum, { row }) => sum + (billedBy(row) || 0), 0);

/** "6hrs" and "$95/h" may be 6 and 95. The row's amount has to prove it. */
export const withoutUnit = (cell = '') => cell.replace(/[^\d%]+$/, '');
