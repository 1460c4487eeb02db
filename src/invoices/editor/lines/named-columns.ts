import {
  type HeadingTest,
  includesTax,
  isAmount,
  isNetAmount,
  isPrice,
  isQuantity,
  isSellingPrice,
  isTax,
  isTaxRate,
  names,
} from './headings';
import {
  type Cells,
  isCount,
  isNumber,
  makesAmount,
  numberIn,
  percentIn,
  priceIn,
  quantityIn,
  type SheetRow,
} from './sheet-rows';

const NO_TAX = /^$|exempt|zero|free|frei|exon|^(?:nil|non?e?|n\/a|n|reverse charge|outside scope|out of scope)\b/i;

/** What the tax columns of a row say. An amount of tax tells no rate, unless it is 0. */
function readTaxes(cells: string[]): Pick<SheetRow, 'tax' | 'taxPct'> {
  const rates = cells.filter((cell) => /^[\d.]+%/.test(cell));
  const numbers = (rates.length > 0 ? rates : cells).map((cell) =>
    NO_TAX.test(cell) ? 0 : Number.parseFloat(cell.replace('$', '')),
  );
  const tax = numbers.reduce((sum, number) => sum + number, 0);
  return { tax, taxPct: rates.length > 0 || tax === 0 ? tax : undefined };
}

const MAY_INCLUDE_TAX = 'The amounts may include the tax, which the invoice adds itself. Check them.';

/** "6hrs" and "$95/h" may be 6 and 95. The row's amount has to prove it. */
const withoutUnit = (cell = '') => cell.replace(/[^\d.]+$/, '');

/** "3", "0:45" or "12pcs", but not "5-Jan". */
const LIKE_QUANTITY = /^\d+(?:\.\d+|(?::\d+)+)?(?:[a-z]{1,4}\.?)?$/i;

/**
 * Reads rows by the columns that a header names. A header of one cell tells nothing about the others. `rows` have plain
 * numbers, and `written` has the same rows as they were written.
 */
export function readerByHeader(header: string[], rows: string[][], written: string[][]) {
  if (header.length < 2) return;
  const positionsOf = (test: HeadingTest) => header.flatMap((heading, at) => (test(heading, at) ? at : []));
  const taken = positionsOf(includesTax);
  /** The first free column that passes one of the tests. The tests are tried in turn. */
  function column(...tests: HeadingTest[]) {
    const free = tests.map((test) => positionsOf(test).find((at) => !taken.includes(at)));
    const found = free.find((at) => at !== undefined) ?? -1;
    taken.push(found);
    return found;
  }

  const discount = column(names(/disc|descuento|rabatt|remise/i));
  // "Start (PST)" names a time zone.
  const tellsTax = (at: number) =>
    rows.some(({ [at]: cell = '' }) => cell && (/^\$?[\d.]+(?:%|$)/.test(cell) || NO_TAX.test(cell)));
  const namedTaxes = positionsOf(isTax).filter((at) => !taken.includes(at));
  const taxes = namedTaxes.filter(tellsTax);
  taken.push(...namedTaxes);
  const namedQty = column(isQuantity);
  const amount = column(isNetAmount, isAmount);
  // "Cost" is the price only without a better name, and beside a price "Unit" is the unit of measure.
  const price = column(
    isSellingPrice,
    isPrice,
    names(/rate/i),
    names(/cost(?! ?(?:code|cent))|\bfee/i),
    (heading, at) => /unit/i.test(heading) && rows.some((row) => isNumber(row[at])),
  );
  // Beside a price, "%" is a discount or a tax. Without an amount that tells which, it is a discount behind the price.
  const discountOrTax = price >= 0 ? column(names(/^%$/)) : -1;
  const isUsuallyDiscount = discount < 0 && discountOrTax > price;
  const code = column(names(/^sku|item.?(?:code|id)|product/i));
  const isNotDate = names(/^(?!.*date)/i);
  const holdsWords: HeadingTest = (heading, at) =>
    isNotDate(heading, at) && written.every((row) => /\p{L}{3}/u.test(row[at] ?? ''));
  const isCodeProduct = /product/i.test(header[code] ?? '');
  const description = column(
    names(/desc/i),
    names(/item|product|service/i),
    ...(isCodeProduct ? [] : [names(/task|activity|milestone/i)]),
    names(/name/i),
    ...(code < 0 ? [holdsWords, isNotDate] : []),
  );
  // Beside a description, "Item" is a number or a code.
  const sku = code < 0 ? column(names(/item/i)) : code;
  const item = description < 0 ? sku : description;

  /** Whether the numbers of a column behind the item, times the price, make the amounts. */
  const isProvenQuantity: HeadingTest = (_, at) =>
    at > item &&
    rows.some((row) => {
      const counted = { qty: quantityIn(row[at]), unitPrice: priceIn(row[price]), amount: numberIn(row[amount]) };
      return (counted.qty ?? 1) !== 1 && makesAmount(counted);
    });
  const qty = namedQty >= 0 ? namedQty : column(isProvenQuantity);

  return {
    /** The columns of prices and amounts. */
    prices: [price, amount].filter((at) => at >= 0),
    /** What the person has to judge, because the sheet doesn't tell it. */
    questions(items: (Cells & { row: SheetRow })[]) {
      // Prices and amounts prove each other.
      if (price >= 0 && amount >= 0) return [];
      if (amount >= 0 && taxes.length > 0) {
        const isTotal = taxes.some((at) => at < amount) && !isNetAmount(header[amount] ?? '', amount);
        const hasAmountOfTax = items.some(({ row }) => row.tax && row.taxPct === undefined);
        return isTotal && hasAmountOfTax ? [MAY_INCLUDE_TAX] : [];
      }
      // "Words" or "Nights" may be the quantity, and a second price the one that is meant.
      const unread = header.filter((heading, at) => {
        const isSecond = [isQuantity, isPrice, isAmount].some((test) => test(heading, at));
        const mayCount = isSecond || (qty < 0 && price >= 0);
        const cells = items.map((one) => one.cells[at]?.replace('$', '') ?? '').filter(Boolean);
        const areNumbers = cells.length > 0 && cells.every((cell) => LIKE_QUANTITY.test(cell));
        return heading && at > item && !taken.includes(at) && mayCount && areNumbers;
      });
      const advice = qty < 0 ? 'If it is the quantity, name it “Qty”.' : 'Check the lines.';
      return unread.map((heading) => `“${heading}” was not read. ${advice}`);
    },
    read({ cells, written }: Cells): SheetRow {
      const unitPrice = priceIn(cells[price]);
      // Beside a price, the amount is only compared with it. An unreadable one would let any price through.
      const amountKind = unitPrice === undefined ? 'price' : 'number';
      const taxCells = taxes.map((at) => {
        const cell = cells[at] ?? '';
        return isTaxRate(header[at]) && isCount(cell) ? `${cell}%` : cell;
      });
      const plain = {
        sku: written[sku],
        description: written[description],
        qty: quantityIn(cells[qty]),
        unitPrice,
        discountPct: percentIn(cells[discount]),
        ...readTaxes(taxCells),
        amount: numberIn(cells[amount], amountKind),
      };
      const bare = {
        ...plain,
        qty: quantityIn(withoutUnit(cells[qty])),
        unitPrice: priceIn(withoutUnit(cells[price])),
      };
      const row = makesAmount(bare) ? bare : plain;
      const percent = percentIn(cells[discountOrTax]);
      if (!percent) return row;
      const discounted = { ...row, discountPct: percent };
      const isDiscount = row.amount ? makesAmount(discounted) : isUsuallyDiscount;
      return isDiscount ? discounted : { ...row, tax: row.tax || percent, taxPct: row.taxPct || percent };
    },
  };
}
