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
export function numberIn(cell = '', row: string[], kind?: NumberKind) {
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

/** How far a number in a sheet can be from the one that it was worked out with. */
const rounding = (value: number) => (Number.isInteger(value) ? 0 : 0.005);

/** Quantity times price, less the discount. */
export const netOf = ({ qty = 1, unitPrice = 0, discountPct = 0 }: SheetRow) =>
  qty * unitPrice * (1 - discountPct / 100);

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
  if (unitPrice !== undefined || amount === undefined) return row;
  return { ...row, unitPrice: amount / qty, discountPct: 0, amount: undefined };
}
