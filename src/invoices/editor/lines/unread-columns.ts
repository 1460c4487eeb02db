import { isAmount, isLabel, isPrice, isQuantity } from './headings';
import { currenciesIn } from './plain-numbers';
import { billedAmount, billedBy, isMoney, numberIn, type ReadRow, withPrice } from './sheet-rows';

export const IMPORT_AGAIN = 'and import again with “Replace”.';

/** The positions of the columns that were read. Those that the sheet doesn't have are -1. */
type ReadColumns = { taken: number[]; qty: number; price: number; amount: number };
type Column = { heading: string; at: number; cells: string[]; numbers: number[] };

const isUnreadable = (cell: string) => /\d/.test(cell) && Number.isNaN(numberIn(cell));
const areNumbers = (cells: string[]) => cells.some((cell) => numberIn(cell)) && !cells.some(isUnreadable);

/** Whether a column holds money: its cells or its heading name a currency. */
export const holdsMoney = (heading: string, cells: string[]) =>
  areNumbers(cells) && (cells.some(isMoney) || currenciesIn(heading).length > 0);

const sumOf = (numbers: number[]) => numbers.reduce((sum, number) => sum + number, 0);

/** The neighbouring columns that add up to what is billed, and the pairs that differ by it. */
function partsOf(billed: number[], columns: Column[]) {
  const makeBilled = (make: (row: number) => number) =>
    billed.every((amount, row) => Math.abs(make(row) - amount) < 0.011);
  const parts = new Set<Column>();
  for (const [from, first] of columns.entries()) {
    for (const [more, last] of columns.slice(from + 1).entries()) {
      const run = columns.slice(from, from + more + 2);
      const isSum = makeBilled((row) => sumOf(run.map(({ numbers }) => numbers[row] ?? 0)));
      const isDifference = makeBilled((row) => Math.abs((first.numbers[row] ?? 0) - (last.numbers[row] ?? 0)));
      for (const part of isSum ? run : []) parts.add(part);
      for (const part of isDifference ? [first, last] : []) parts.add(part);
    }
  }
  return parts;
}

/** "3", "0:45" or "12pcs", but not "5-Jan" and "30min". */
const LIKE_QUANTITY = /^\$?\d+(?:\.\d+|(?::\d+)+)?(?:(?!min)[a-z]{1,4}\.?)?$/i;

/** Whether a column may hold discounts, as "Less" does. Shares of the whole are none. */
function mayDiscount({ cells }: Column) {
  const percentages = cells.filter((cell) => cell.endsWith('%')).map(Number.parseFloat);
  return percentages.some(Boolean) && sumOf(percentages) !== 100;
}

/** Whether a column may hold the quantities, as "Words" or "Nights" do. The numbers of the rows are none. */
function mayCount({ cells, numbers }: Column) {
  const filled = cells.filter(Boolean);
  const isNothing = filled.every((cell) => !/[1-9]/.test(cell));
  const areRowNumbers = numbers.length > 2 && numbers.every((number, row) => number === row + 1);
  return filled.every((cell) => LIKE_QUANTITY.test(cell)) && !isNothing && !areRowNumbers;
}

/** Names the columns that were not read, although they may say what to bill. */
export function namesUnread(header: string[], items: ReadRow[], { taken, qty, price, amount }: ReadColumns) {
  const columns = header.map((heading, at): Column => {
    const cells = items.map((one) => one.cells[at] ?? '');
    return { heading, at, cells, numbers: cells.map((cell) => numberIn(cell) || 0) };
  });
  /** The column has what is billed, with its tax or without. */
  const repeats = ({ numbers }: Column) =>
    items.every(({ row }, at) => billedAmount(withPrice(row), numbers[at] ?? 0) !== undefined);
  const others = columns.filter(
    (column) => column.heading && !isLabel(column.heading, column.at) && !taken.includes(column.at) && !repeats(column),
  );
  const numeric = others.filter(({ cells }) => areNumbers(cells));
  const billed = items.map(({ row }) => billedBy(row));
  const parts = partsOf(billed, numeric);

  function isDoubtful(column: Column) {
    if (parts.has(column) || holdsMoney(column.heading, column.cells)) return true;
    // Quantity × price makes the amounts, so no other number does.
    if (price >= 0 && amount >= 0) return false;
    const isSecond = [isQuantity, isPrice, isAmount].some((test) => test(column.heading, column.at));
    const isQuantityOpen = qty < 0 && price >= 0;
    return ((isSecond || isQuantityOpen) && mayCount(column)) || (price >= 0 && mayDiscount(column));
  }
  const unread = others.filter(isDoubtful);
  if (unread.length === 0) return;
  const inQuotes = (headings: string[]) => headings.map((heading) => `“${heading}”`).join(', ');
  const sources = amount >= 0 ? [amount] : [qty, price];
  const read = header.filter((_, at) => sources.includes(at) && (price >= 0 || amount >= 0));
  const told = read.length > 0 ? `Billed: ${inQuotes(read)}. ` : '';
  return `${told}Not read: ${inQuotes(unread.map(({ heading }) => heading))}. To use another column, name only that one “Amount”, “Price” or “Qty”, ${IMPORT_AGAIN}`;
}
