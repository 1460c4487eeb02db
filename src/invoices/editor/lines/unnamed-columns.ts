import { readTypedNumber } from '../../../lib/formats/typed-number';
import {
  billedAmount,
  type Cells,
  isCount,
  isMoney,
  isNumber,
  makesAmount,
  percentIn,
  priceIn,
  quantityIn,
  type ReadRow,
  type SheetRow,
  withoutUnit,
} from './sheet-rows';
import { isSumName } from './sheet-sums';

const GUESSED_DISCOUNTS = 'The numbers behind the prices were read as discounts in percent. Check the lines.';
const GUESSED_QUANTITIES = 'Numbers such as 2026 were read as quantities. Check the lines.';

/** What the rows of a sheet show together, where one alone leaves it open. */
type SheetKind = {
  /** With "Logo design | 1200" in it, "Hosting | 50" is an item and its price too, and no quantity. */
  isPriceList: boolean;
  /** A lone number behind the price is the amount, and no discount. */
  endsInAmounts: boolean;
  /** "Logo | 500 | 500" has a price and its amount, if both are the same in each row. */
  isPriceRepeated: boolean;
  /** The percentages right behind the prices add up to the whole, and are no discounts. */
  hasShares: boolean;
  /** "2 | Logo | 500 | 1000" begins with the quantity, if that holds for all such rows. */
  beginsWithQuantity: boolean;
  /** "1 | Logo | 500" and "2 | Map | 90" begin with the number of the row. */
  hasRowNumbers: boolean;
};

/** "A12 | 5" is an item and its quantity, "Logo design | 1200" an item and its price. */
function readPair({ cells, written }: Cells, isPriceList: boolean): SheetRow {
  const [name = '', number = ''] = written;
  const isQuantity = !isPriceList && Number.isFinite(Number(number)) && !/\s/.test(name);
  return isQuantity ? { sku: name, qty: quantityIn(cells[1]) } : { description: name, unitPrice: priceIn(cells[1]) };
}

const isItemWithPrice = (row: Cells) =>
  row.cells.length === 2 && !row.written.some(isSumName) && Number.isFinite(readPair(row, false).unitPrice);

/** Reads the cells behind the price. The amount among them tells whether a percentage is a discount or a tax. */
function readRates(row: SheetRow, rest: string[], endsInAmounts: boolean): SheetRow {
  const cells = rest.filter(Boolean);
  const [only = ''] = cells;
  const hasPercent = cells.some((cell) => cell.endsWith('%'));
  if (cells.length < 2 && !hasPercent) {
    const number = priceIn(only);
    return endsInAmounts || isMoney(only) ? { amount: number } : { discountPct: number };
  }
  const amountAt = rest.findLastIndex((cell) => isMoney(cell) || isCount(cell));
  // A number without "%" is the amount of a tax, which tells no rate.
  const taxOf = (tax = 0) => ({ tax, taxPct: tax === 0 || rest.includes(`${tax}%`) ? tax : undefined });
  const [first, second] = rest.filter((_, at) => at !== amountAt).map(percentIn);
  const amount = priceIn(rest[amountAt]);
  if (amount === undefined) return { discountPct: first, ...taxOf(second) };
  // Nothing tells what the percentage is, and so what the row costs.
  if (Number.isNaN(amount)) return { unitPrice: amount };
  // The second number may also be the tax as an amount.
  const meanings = [{ discountPct: first, tax: second }, { tax: first }];
  const meant = meanings.find((rates) => billedAmount({ ...row, ...rates }, amount) !== undefined);
  // "10 | 8" may also be a discount and a tax without an amount behind them.
  const areRates = !meant && !hasPercent && !endsInAmounts && amount <= 100;
  return areRates ? { discountPct: first } : { ...meant, amount, ...taxOf(meant?.tax) };
}

/** "1 | 1200 | 1200": a quantity, a price and their amount, but no item. */
function namesNoItem(cells: string[]) {
  const [qty, unitPrice, amount] = cells.map((cell) => readTypedNumber(cell));
  return cells.length === 3 && makesAmount({ qty, unitPrice, amount });
}

/** "1", "A12" or "5-Jan" in front of words names no item. */
const CODE = /^\S*\d\S*$/;
const WORD = /\p{L}{3}/u;

/** "3 h" or "2 days" is a quantity that can't be read, and no description in front of one. */
const IN_UNITS = /^[\d.]+(?:h|hrs?|hours?|days?|pcs|ea|units?|boxes|std)\.?$/i;

/** Behind a price, the quantity comes next or nowhere. */
function quantityFirst([price = '', next = '', ...rest]: string[]): string[] {
  const row = { qty: quantityIn(next), unitPrice: priceIn(price), amount: priceIn(rest[0]) };
  const isQuantity = rest.length === 0 ? isMoney(price) && isCount(next) : makesAmount(row);
  return isQuantity ? [next, price, ...rest] : ['', price, next, ...rest];
}

/** Whether the row's amount proves a quantity. It may be "3 yards", or blank for one piece. */
function isProvenQuantity(cell: string, unitPrice?: number, amount?: number) {
  const isWord = cell !== '' && !/^\d/.test(cell);
  return !isWord && makesAmount({ qty: quantityIn(withoutUnit(cell)), unitPrice, amount });
}

/** "2 | Logo | 500 | 1000" */
const readWithQuantityFirst = ({ cells: [qty, , price, amount], written }: Cells): SheetRow => ({
  description: written[1],
  qty: quantityIn(qty),
  unitPrice: priceIn(price),
  amount: priceIn(amount),
});

function readCells({ cells, written }: Cells, kind: SheetKind): SheetRow {
  const [, second = '', third, fourth] = cells;
  const [first = ''] = written;
  if (cells.length === 1) return { description: first };
  if (cells.length === 2) return readPair({ cells, written }, kind.isPriceList);
  if (!/\p{L}/u.test(first) && namesNoItem(cells)) return {};
  if (kind.beginsWithQuantity && isCount(cells[0])) return readWithQuantityFirst({ cells, written });
  const isCode = CODE.test(first) && (kind.hasRowNumbers || !isCount(cells[0]));
  const isCodeInFront = cells.length === 3 && isCode && WORD.test(second) && !IN_UNITS.test(second);
  if (isCodeInFront && isNumber(third)) return { sku: first, description: written[1], unitPrice: priceIn(third) };

  // "R19" and "TOP 5" are names, unless they make the amount.
  const priced = { unitPrice: priceIn(second), qty: quantityIn(third), amount: priceIn(fourth) };
  const isName = /^\p{L}+ ?\d+$/u.test(written[1] ?? '') && !makesAmount(priced);
  const isQuantity =
    isNumber(second) || IN_UNITS.test(second) || isProvenQuantity(second, priceIn(third), priceIn(fourth));
  const hasDescription = cells.length > 3 && (isName || !isQuantity);
  const numbers = cells.slice(hasDescription ? 2 : 1);
  const [qty = '', price = '', ...rest] =
    isMoney(numbers[0]) || kind.isPriceRepeated ? quantityFirst(numbers) : numbers;
  const unitPrice = priceIn(price);
  // In "Widget | 0 | n/a", the 0 is as wrong as the price, and does not stand for one piece.
  const isZeroWrong = cells.length === 3 && Number.isNaN(unitPrice);
  const isProven = isProvenQuantity(qty, unitPrice, priceIn(rest[0]));
  const row = {
    sku: first,
    description: hasDescription ? written[1] : undefined,
    qty: isZeroWrong ? readTypedNumber(qty) : quantityIn(isProven ? withoutUnit(qty) : qty),
    unitPrice,
  };
  return { ...row, ...readRates(row, kind.hasShares ? rest.slice(0, -1) : rest, kind.endsInAmounts) };
}

/** Guesses what a row's cells mean from how many there are, from their numbers, and from the sheet's other rows. */
export function readerByCount(rows: Cells[]) {
  const pairs = rows.map(({ cells }) => cells).filter(({ length, 1: number }) => length === 3 && isNumber(number));
  const isPriceRepeated = pairs.length > 1 && pairs.every(([, price, amount]) => price === amount);
  const shares = rows.map(({ cells }) =>
    cells.length === 3 && cells[2]?.endsWith('%') ? Number.parseFloat(cells[2]) : Number.NaN,
  );
  const hasShares = rows.length > 1 && shares.reduce((sum, share) => sum + share, 0) === 100;
  const countedFirst = rows.filter(({ cells }) => cells.length === 4 && isCount(cells[0]));
  const kind = {
    // Beside rows with a quantity and a price, "Paint | 40" has a price too.
    isPriceList: rows.some((row) => row.cells.length > 2 || isItemWithPrice(row)),
    endsInAmounts: true,
    isPriceRepeated,
    hasShares,
    beginsWithQuantity: countedFirst.length > 0 && countedFirst.map(readWithQuantityFirst).every(makesAmount),
    hasRowNumbers: rows.every(({ cells }, at) => !isCount(cells[0]) || cells[0] === String(at + 1)),
  };
  const endsInAmounts = rows.some((row) => makesAmount(readCells(row, kind)));
  return {
    prices: undefined,
    read: (row: Cells) => readCells(row, { ...kind, endsInAmounts }),
    questions(items: ReadRow[]) {
      const unproven = items.map(({ row }) => row).filter((row) => !makesAmount(row));
      const hasDiscount = unproven.some(({ discountPct }) => discountPct);
      const hasYear = unproven.some(({ qty, unitPrice }) => unitPrice && /^20[1-4]\d$/.test(String(qty)));
      return [hasDiscount && GUESSED_DISCOUNTS, hasYear && GUESSED_QUANTITIES].filter((one) => typeof one === 'string');
    },
  };
}
