import { readTypedNumber } from '../../../lib/formats/typed-number';
import {
  billedAmount,
  isMoney,
  isNumber,
  makesAmount,
  percentIn,
  priceIn,
  quantityIn,
  type SheetRow,
} from './sheet-rows';
import { isSumName } from './sheet-sums';

/** What the rows of a sheet show together, where one alone leaves it open. */
type SheetKind = {
  /** With "Logo design | 1200" in it, "Hosting | 50" is an item and its price too, and no quantity. */
  isPriceList: boolean;
  /** A lone number behind the price is the amount, and no discount. */
  endsInAmounts: boolean;
};

/** "A12 | 5" is an item and its quantity, "Logo design | 1200" an item and its price. */
function readPair(cells: string[], isPriceList: boolean): SheetRow {
  const [first = '', second = ''] = cells;
  const isQuantity = !isPriceList && Number.isFinite(Number(second)) && !/\s/.test(first);
  return isQuantity
    ? { sku: first, qty: quantityIn(second, cells) }
    : { description: first, unitPrice: priceIn(second, cells) };
}

const isItemWithPrice = (cells: string[]) =>
  cells.length === 2 && !cells.some(isSumName) && Number.isFinite(readPair(cells, false).unitPrice);

/** "540", "$1,200.00" or "1.428,00 €", but no percentage, date or note. */
const AMOUNT = /^[^\d%]{0,4}\d+(?:[.,'’ ]\d{3})*(?:[.,]\d\d?)?[^\d%]{0,4}$/;

/** Reads the cells behind the price. The amount among them tells whether a percentage is a discount or a tax. */
function readRates(row: SheetRow, rest: string[], cells: string[], endsInAmounts: boolean): SheetRow {
  const [only = ''] = rest;
  const hasPercent = rest.some((cell) => cell.endsWith('%'));
  if (rest.length < 2 && !hasPercent) {
    const number = priceIn(only, cells);
    return endsInAmounts ? { amount: number } : { discountPct: number };
  }
  const amountAt = rest.findLastIndex((cell) => AMOUNT.test(cell));
  const [first, second] = rest.filter((_, at) => at !== amountAt).map(percentIn);
  const amount = priceIn(rest[amountAt], cells);
  if (amount === undefined) return { discountPct: first };
  // Nothing tells what the percentage is, and so what the row costs.
  if (Number.isNaN(amount)) return { unitPrice: amount };
  // The second number may also be the tax as an amount.
  const meanings = [{ discountPct: first, tax: second }, { tax: first, discountPct: second }, { tax: first }];
  const meant = meanings.find((rates) => billedAmount({ ...row, ...rates }, amount) !== undefined);
  // "10 | 8" may also be a discount and a tax without an amount behind them.
  const areRates = !meant && !hasPercent && !endsInAmounts && amount <= 100;
  return areRates ? { discountPct: first } : { ...meant, amount };
}

/** "1 | 1200 | 1200": a quantity, a price and their amount, but no item. */
function namesNoItem(cells: string[]) {
  const [qty, unitPrice, amount] = cells.map((cell) => readTypedNumber(cell));
  return cells.length === 3 && makesAmount({ qty, unitPrice, amount });
}

/** "3 h" or "2 days" is a quantity that can't be read, and no description in front of one. */
const IN_UNITS = /^[\d.,]+ ?(?:h|hrs?|hours?|days?|pcs|std)\.?$/i;

function readCells(cells: string[], { isPriceList, endsInAmounts }: SheetKind): SheetRow {
  const [first = '', second = ''] = cells;
  if (cells.length === 1) return { description: first };
  if (cells.length === 2) return readPair(cells, isPriceList);
  if (namesNoItem(cells)) return {};
  const hasDescription = cells.length > 3 && !isNumber(second) && !IN_UNITS.test(second);
  const numbers = cells.slice(hasDescription ? 2 : 1);
  // An amount of money is no quantity: without one, the price comes first.
  if (isMoney(numbers[0])) numbers.unshift('');
  const [qty = '', price = '', ...rest] = numbers;
  const unitPrice = priceIn(price, cells);
  // In "Widget | 0 | n/a", the 0 is as wrong as the price, and does not stand for one piece.
  const isZeroWrong = cells.length === 3 && Number.isNaN(unitPrice);
  const row = {
    sku: first,
    description: hasDescription ? second : undefined,
    qty: isZeroWrong ? readTypedNumber(qty) : quantityIn(qty, cells),
    unitPrice,
  };
  return { ...row, ...readRates(row, rest.filter(Boolean), cells, endsInAmounts) };
}

/** Guesses what a row's cells mean from how many there are, from their numbers, and from the sheet's other rows. */
export function readerByCount(rows: string[][]) {
  const isPriceList = rows.some(isItemWithPrice);
  const endsInAmounts = rows.some((cells) => makesAmount(readCells(cells, { isPriceList, endsInAmounts: true })));
  return (cells: string[]) => readCells(cells, { isPriceList, endsInAmounts });
}
