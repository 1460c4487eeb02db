import {
  areShares,
  type Cells,
  isCount,
  isMoney,
  isNumber,
  makesAmount,
  numberIn,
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
  /** "Deposit | $3,000 | 30%" ends in the price's share of the whole, and in no discount. */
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
  return isQuantity ? { sku: name, qty: numberIn(cells[1]) } : { description: name, unitPrice: priceIn(cells[1]) };
}

const isItemWithPrice = (row: Cells) =>
  row.cells.length === 2 && !row.written.some(isSumName) && Number.isFinite(readPair(row, false).unitPrice);

/** Reads a quantity, a price and what is behind them, if the amount among them proves what they are. */
function readProven([qty = '', price = '', ...rest]: string[]): SheetRow | undefined {
  const amountAt = rest.findLastIndex((cell) => isMoney(cell) || isCount(cell));
  const [first, second] = rest.filter((_, at) => at !== amountAt).map(percentIn);
  // "3 yards" may be 3, but "Lamp" no single piece.
  const quantity = quantityIn(/^\d/.test(qty) ? withoutUnit(qty) : qty);
  const figures = { qty: quantity, unitPrice: priceIn(price), amount: priceIn(rest[amountAt]) };
  // A number without "%" is the amount of a tax, which tells no rate.
  const taxOf = (tax?: number) => ({ tax, taxPct: tax === 0 || rest.includes(`${tax}%`) ? tax : undefined });
  const withDiscount = { discountPct: first, ...taxOf(second) };
  const meanings = second === undefined ? [taxOf(first), withDiscount] : [withDiscount, taxOf(first)];
  return meanings.map((rates): SheetRow => ({ ...figures, ...rates })).find(makesAmount);
}

/** Reads a quantity, a price and what is behind them, where nothing proves it. */
function readUnproven([qty, price, ...rest]: string[], endsInAmounts: boolean): SheetRow {
  const unitPrice = priceIn(price);
  const figures = { qty: numberIn(qty), unitPrice };
  const hasPercent = rest.some((cell) => cell.endsWith('%'));
  const amount = priceIn(rest.findLast((cell) => isMoney(cell) || (isCount(cell) && (endsInAmounts || hasPercent))));
  // Nothing tells what a percentage is beside an amount that can't be read, and so what the row costs.
  if (Number.isNaN(amount)) return { ...figures, unitPrice: amount };
  if (amount !== undefined) return { ...figures, amount };
  const [discount = '', tax = ''] = rest;
  const taxPct = percentIn(tax);
  return { ...figures, discountPct: hasPercent ? percentIn(discount) : priceIn(discount), tax: taxPct, taxPct };
}

/** Reads the cells behind the names. The quantity comes first, or right behind a price. */
function readNumbers(numbers: string[], kind: SheetKind): SheetRow {
  const [first = '', second = '', ...rest] = numbers;
  if (numbers.length === 1) return { unitPrice: priceIn(first) };
  if (!isMoney(first) && !kind.isPriceRepeated) return readProven(numbers) ?? readUnproven(numbers, kind.endsInAmounts);
  const swapped = [second, first, ...rest];
  if (isCount(second) && numbers.length === 2 && !kind.isPriceRepeated) return readUnproven(swapped, false);
  const withoutQuantity = ['', ...numbers];
  return readProven(swapped) ?? readProven(withoutQuantity) ?? readUnproven(withoutQuantity, kind.endsInAmounts);
}

/** "3 h" or "900 words" is a quantity that can't be read, but "2x4 lumber" an item. */
const IN_UNITS = /^[\d.]+ ?\p{L}+\.?$/u;

/** Whether the second cell describes the item. It may also be the quantity or the price. */
function hasDescription({ cells, written }: Cells, hasRowNumbers: boolean) {
  const [first, second = ''] = cells;
  if (cells.length === 3) {
    // "2 | Banner | $40" may begin with the quantity.
    const mayCount = isCount(first) && !hasRowNumbers;
    return /\p{L}{3}/u.test(second) && !IN_UNITS.test(second) && !mayCount;
  }
  // "R19" and "TOP 5" are names, and no money.
  return /^\p{L}+ ?\d+$/u.test(written[1] ?? '') || !(isNumber(second) || IN_UNITS.test(second));
}

/** "2 | Logo | 500 | 1000" */
const readCountedFirst = ([qty = '', , ...numbers]: string[]) => readProven([qty, ...numbers]);

function readCells({ cells, written }: Cells, kind: SheetKind): SheetRow {
  const [first = '', second] = written;
  if (cells.length === 1) return { description: first };
  if (cells.length === 2) return readPair({ cells, written }, kind.isPriceList);
  // "1 | 1200 | 1200" names no item.
  if (cells.length === 3 && !/\p{L}/u.test(first) && readProven(cells)) return {};
  if (kind.beginsWithQuantity && isCount(cells[0])) return { description: second, ...readCountedFirst(cells) };
  const [, ...others] = kind.hasShares ? cells.slice(0, -1) : cells;
  const row = { sku: first, ...readNumbers(others, kind) };
  if (makesAmount(row) || !hasDescription({ cells, written }, kind.hasRowNumbers)) return row;
  const numbers = readNumbers(others.slice(1), kind);
  // "Audit | March 2026 | 90" has two names, and "A12 | Lamp | 90" a code and a name.
  const hasTwoNames = cells.length === 3 && !/^\S*\d\S*$/.test(first);
  return hasTwoNames
    ? { description: `${first}, ${second}`, ...numbers }
    : { sku: first, description: second, ...numbers };
}

/** Guesses what a row's cells mean from how many there are, from their numbers, and from the sheet's other rows. */
export function readerByCount(rows: Cells[]) {
  const cellsAt = (at: number) => rows.map(({ cells }) => cells[at] ?? '');
  const pairs = rows.map(({ cells }) => cells).filter(({ length, 1: number }) => length === 3 && isNumber(number));
  const isPriceRepeated = pairs.length > 1 && pairs.every(([, price, amount]) => price === amount);
  const countedFirst = rows.filter(({ cells }) => cells.length === 4 && isCount(cells[0]));
  const kind = {
    // Beside rows with a quantity and a price, "Paint | 40" has a price too.
    isPriceList: rows.some((row) => row.cells.length > 2 || isItemWithPrice(row)),
    endsInAmounts: true,
    isPriceRepeated,
    hasShares: areShares(cellsAt(2), cellsAt(1)),
    beginsWithQuantity: countedFirst.length > 0 && countedFirst.every(({ cells }) => readCountedFirst(cells)),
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
