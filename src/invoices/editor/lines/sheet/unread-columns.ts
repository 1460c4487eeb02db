import { changePrice } from './doubtful-columns';
import { allHeadings, isAmount, isCost, isLabel, isMeasure, isPlainAmount, isPrice, isRate, names } from './headings';
import {
  areNumbers,
  billedAmount,
  billedBy,
  holdsMoney,
  makesAmount,
  numberIn,
  type ReadRow,
  type SheetRow,
  withPrice,
} from './sheet-rows';

export const IMPORT_AGAIN = 'and import again with “Replace”.';

/** The positions of the columns that were read. Those that the sheet doesn't have are -1. */
type ReadColumns = {
  taken: number[];
  description: number;
  qty: number;
  price: number;
  amount: number;
  discount: number;
};
type Column = { heading: string; at: number; cells: string[]; numbers: number[] };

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

/** "3", "0:45", "12pcs", "2h 30m" or "4 visits", but not "5-Jan" and "30min". */
const LIKE_QUANTITY = /^\$?\d+(?:\.\d+|(?::\d+)+)?(?: ?(?!min)[a-z][a-z. ]*(?:\d+ ?m(?:in)?)?)?$/i;

/** Whether a column may hold the quantities, as "Words" or "Nights" do. The numbers of the rows are none. */
function mayCount({ at, cells, numbers }: Column) {
  const filled = cells.filter(Boolean);
  const areRowNumbers = at === 0 && numbers.every((number, row) => number === row + 1);
  return (
    !areRowNumbers && filled.some((cell) => /[1-9]/.test(cell)) && filled.every((cell) => LIKE_QUANTITY.test(cell))
  );
}

/** "Bill rate" or "Retail each", but not "Weight each" */
const isPriceLike = names(/price|preis|rate|cost|fee|charge|bill|sell|sale|retail|trade|client|customer/i);
/** "Cost total" or "Pay rate", and list prices, which nobody pays */
const isNotPaid = names(
  /[ck]ost|^(?:buy|pay|purchase|list|old|last|rrp|retail|trade|sub|einkauf)\b|supplier|\bek\b|wage|labou?r|expense|profit|margin|saving/i,
);

/** Names the columns that were not read, although they may say what to bill. */
export function namesUnread(header: string[], items: ReadRow[], read: ReadColumns) {
  const { taken, description, qty, price, amount, discount } = read;
  const columns = allHeadings(header, items).map((heading, at): Column => {
    const cells = items.map((one) => one.cells[at] ?? '');
    return { heading, at, cells, numbers: cells.map((cell) => numberIn(cell) || 0) };
  });
  /** The column has what is billed, with its tax or without. In front of a discount, it may also be without that. */
  function repeats({ at, numbers }: Column) {
    return items.every(({ row }, item) => {
      const priced = withPrice(row);
      const undiscounted = at < discount ? { ...priced, discountPct: 0, off: 0 } : priced;
      return [priced, undiscounted].some((one) => billedAmount(one, numbers[item] ?? 0) !== undefined);
    });
  }
  /** Amounts in front of a discount are billed without it. */
  const isDiscountIgnored = price < 0 && amount >= 0 && amount < discount;
  const others = columns.filter((column) => {
    const { heading, at, cells } = column;
    const isIgnored = at === discount && isDiscountIgnored;
    // Percentages have a question of their own.
    const isTold = taken.includes(at) || changePrice(heading, cells);
    return (isIgnored || !isTold) && !isLabel(heading, at) && !repeats(column);
  });
  const numeric = others.filter(({ cells }) => areNumbers(cells));
  const billed = items.map(({ row }) => billedBy(row));
  const parts = partsOf(billed, numeric);
  const isCostBilled = /[ck]ost/i.test(header[price] ?? '');
  const isSubtotalBilled = /^sub/i.test(header[amount] ?? '');

  /** "Total to date", a "Balance" that each row adds to, or the total of all in each row. */
  function addsUpRows({ heading, numbers }: Column) {
    const sum = sumOf(billed);
    const isTotal = numbers.every((number) => Math.abs(number - sum) < 0.011);
    const isRunning = billed.every((amount, row) => {
      const before = numbers[row - 1] ?? 0;
      return Math.abs((numbers[row] ?? 0) - before - amount) < 0.011;
    });
    return isRunning || isTotal || /running|to date|cumulat/i.test(heading);
  }

  /** "Bill total" behind "Pay total": the quantity and another price make it. */
  function isOtherTotal(column: Column) {
    const billedHeading = header[amount] ?? '';
    if (column.at < amount || isPlainAmount(billedHeading, amount)) return false;
    return numeric.some((each) => {
      const headings = [column.heading, each.heading];
      const isUnpaid = headings.some(isNotPaid) && !isNotPaid(billedHeading, amount);
      if (each === column || isUnpaid || !isPriceLike(each.heading, each.at)) return false;
      const known = items.flatMap(({ row: { qty } }, item): SheetRow[] => {
        const [unitPrice, amount] = [each.numbers[item], column.numbers[item]];
        return unitPrice && amount ? [{ qty, unitPrice, amount }] : [];
      });
      return known.filter(makesAmount).length > known.length / 2;
    });
  }

  /** Whether the customer may pay this, although quantity × price makes another amount. */
  function mayBePaid(column: Column) {
    const { heading, at, numbers } = column;
    if (isMeasure(heading, at) || addsUpRows(column)) return false;
    if (isOtherTotal(column)) return true;
    if (isCostBilled && isPrice(heading, at)) {
      // "Price per sq ft" is less than the "Cost per box" that it makes.
      return items.some(({ row }, item) => (numbers[item] ?? 0) > (row.unitPrice ?? 0));
    }
    const isLarger = isAmount(heading, at) && billed.every((amount, row) => amount < (numbers[row] ?? 0) + 0.011);
    return isLarger && (isCostBilled || (isSubtotalBilled && at > amount));
  }

  function isDoubtful(column: Column) {
    const { heading, at, cells, numbers } = column;
    if (isDiscountIgnored && at >= discount && cells.some((cell) => /[1-9]/.test(cell))) return true;
    // An item without a price would cost nothing, although the sheet has an amount for it.
    const isMissed = items.some(
      ({ row }, item) => row.unitPrice === undefined && row.amount === undefined && numbers[item],
    );
    if (isMissed && !isMeasure(heading, at)) return true;
    if (parts.has(column) || holdsMoney(heading, cells)) return true;
    if (price < 0) return [isPrice, isRate, isCost, isAmount].some((test) => test(heading, at)) && mayCount(column);
    // Quantity × price makes the amounts, so no other number counts the items.
    if (amount >= 0) return numeric.includes(column) && mayBePaid(column);
    const isOfItem = qty >= 0 && (at < description || isMeasure(heading, at));
    return !isOfItem && mayCount(column);
  }
  const unread = others.filter(isDoubtful);
  if (unread.length === 0) return;
  const inQuotes = (headings: string[]) => headings.map((heading) => `“${heading}”`).join(', ');
  const sources = amount >= 0 ? [amount] : [qty, price];
  const told = price >= 0 || amount >= 0 ? `Billed: ${inQuotes(header.filter((_, at) => sources.includes(at)))}. ` : '';
  return `${told}Not read: ${inQuotes(unread.map(({ heading }) => heading))}. To use another column, name only that one “Amount”, “Price” or “Qty”, ${IMPORT_AGAIN}`;
}
