import {
  compareFigures,
  type Figures,
  findProduct,
  findProductOfCents,
  isNoProduct,
  needsSecondCount,
} from './find-product';
import {
  type HeadingTest,
  includesTax,
  isAmount,
  isCost,
  isDiscount,
  isDutchTotal,
  isLabel,
  isMany,
  isNetAmount,
  isPerPiece,
  isPlainAmount,
  isPrice,
  isQuantity,
  isRate,
  isSellingPrice,
  isTax,
  names,
} from './headings';
import { ratesReader, tellsTax } from './row-rates';
import { areShares, holdsMoney, isCount, isNumber, withoutUnit } from './sheet-rows';

/** The columns of a header, which are taken one after the other. Those that the sheet doesn't have are at -1. */
function columnsOf(header: string[]) {
  const taken: number[] = [];
  /** The free columns that pass a test. The tests are tried in turn. */
  function all(...tests: HeadingTest[]) {
    const passing = tests.flatMap((test) => header.flatMap((heading, at) => (test(heading, at) ? at : [])));
    return [...new Set(passing)].filter((at) => !taken.includes(at));
  }
  function take(...tests: HeadingTest[]) {
    const [at = -1] = all(...tests);
    taken.push(at);
    return at;
  }
  return { taken, all, take };
}
type Columns = ReturnType<typeof columnsOf>;

/** Finds the columns whose headings tell what their numbers are. The likeliest come first. */
function namedFigures({ taken, all, take }: Columns, cellsAt: (at: number) => string[]) {
  const discount = take(isDiscount);
  const withTax = all(includesTax);
  taken.push(...withTax);
  const namedTaxes = all(isTax);
  taken.push(...namedTaxes);

  const quantities = all(names(/^qty$/i), isQuantity);
  const [net = -1] = all(isNetAmount);
  // What an "Amount" behind the net has on top is the tax or, in a sheet without taxes, a markup that is billed too.
  const hasMarkup: HeadingTest = (heading, at) => isPlainAmount(heading, at) && at > net && namedTaxes.length === 0;
  // In front of other numbers, or behind "Van" and "Tot", the Dutch "Totaal" may count hours.
  const holdsTimes: HeadingTest = (_, at) => cellsAt(at).some((cell) => /^\d+:\d\d/.test(cell));
  const countsHours = all(holdsTimes).length > 1 && all(isRate, isPrice).length === 0;
  const isLastTotal: HeadingTest = (heading, at) => {
    const behind = all((_, other) => other > at && cellsAt(other).some(isNumber));
    return isDutchTotal(heading) && behind.length === 0 && (!countsHours || holdsMoney(heading, cellsAt(at)));
  };
  const amounts = all(hasMarkup, isNetAmount, isPlainAmount, isAmount, isLastTotal);
  // "Cost" is the price only without a better name, and beside a price "Unit" is the unit of measure.
  const isUnitPrice: HeadingTest = (heading, at) => /unit/i.test(heading) && cellsAt(at).some(isNumber);
  const isCharged: HeadingTest = (heading, at) => isPerPiece(heading, at) && holdsMoney(heading, cellsAt(at));
  const prices = all(names(/^price$/i), isSellingPrice, isPrice, isRate, isCharged, isCost, isUnitPrice).filter(
    (at) => !amounts.includes(at) && !quantities.includes(at),
  );
  return {
    quantities,
    prices,
    amounts,
    discount,
    /** Behind "Gross amount" and "Less" stands what is left. */
    isDiscounted: withTax.some((at) => at < discount),
    taxes: namedTaxes.filter((at) => cellsAt(at).some(tellsTax)),
  };
}

type Found = {
  /** The columns of which quantity × price makes the amount. */
  product?: Figures;
  /** The columns that hold money. */
  money: number[];
  isAmountMeant: boolean;
  isDiscounted: boolean;
};

/** Chooses between the named columns and those that the numbers tell. */
function chooseFigures(named: Figures, { product, money, isAmountMeant, isDiscounted }: Found) {
  if (product && isAmountMeant && product.amount !== named.amount)
    return { ...product, price: -1, amount: named.amount };
  if (product) return product;
  const [only = -1] = money;
  if (named.price >= 0 || named.amount >= 0 || money.length !== 1) return named;
  // The only money is the price. Beside a quantity it may as well be the amount, and behind a discounted one it is.
  return named.qty >= 0 || isDiscounted ? { ...named, amount: only } : { ...named, price: only };
}

/** Finds the columns of numbers. */
function findFigures(columns: Columns, header: string[], rows: string[][]) {
  const { taken, all } = columns;
  const cellsAt = (at: number) => rows.map((row) => row[at] ?? '');
  const { quantities, prices, amounts, discount, isDiscounted, taxes } = namedFigures(columns, cellsAt);
  const [qty = -1] = quantities;
  const [price = -1] = prices;
  const [amount = -1] = amounts;
  // Behind a price, "%" is a discount or a tax.
  const behindPrice = price < 0 ? [] : all(names(/^%$/)).filter((at) => at > price);
  const percentage = behindPrice.find((at) => !areShares(cellsAt(at), cellsAt(price)));
  const ratesOf = ratesReader(header, { discount, taxes, percentage });

  const holdsNumbers: HeadingTest = (heading, at) =>
    !isLabel(heading, at) && cellsAt(at).some((cell) => isNumber(withoutUnit(cell)));
  const numeric = all(holdsNumbers);
  const free = numeric.filter((at) => !quantities.includes(at));
  const money = free.filter((at) => holdsMoney(header[at] ?? '', cellsAt(at)));
  // "$50" counts nothing.
  const counts = numeric.filter((at) => cellsAt(at).some((cell) => isCount(withoutUnit(cell))));
  // "Guests" and mere ones are no prices. Where no heading tells, the count stands in front of the price.
  const isCounted = (at: number) => isMany(header[at] ?? '', at) || cellsAt(at).every((cell) => /^1?$/.test(cell));
  const numbers = free.toReversed().filter((at) => !isCounted(at));
  const unnamedPrices = [...all(isPerPiece, names(/^value$/i)), ...money.toReversed(), ...numbers];
  // Two may cost as much as one is sold for, and "length × width" makes no amount of money.
  const unnamedAmounts = price < 0 ? money : free.filter((at) => !/unit|sell/i.test(header[at] ?? ''));
  // Whoever calls a column "Amount" means that one, whatever else quantity × price makes, unless its discount follows.
  const isAmountMeant = isPlainAmount(header[amount] ?? '', amount) && amount > discount;
  const likelyAmounts = amount < 0 ? unnamedAmounts : amounts;

  const compare = compareFigures(rows, ratesOf);
  const choices = {
    quantities: [...quantities, ...counts.filter((at) => !prices.includes(at))],
    prices: price < 0 ? unnamedPrices : prices,
    amounts: price < 0 ? likelyAmounts : [...amounts, ...unnamedAmounts],
  };
  const centAmounts = isAmountMeant ? [amount] : likelyAmounts;
  const product =
    findProduct(compare, choices) ??
    // Beside a discount, nothing tells which of the amounts a price of a few cents makes.
    (discount < 0 ? findProductOfCents(compare, { ...choices, amounts: centAmounts }) : undefined);

  // Where all amounts are others, as behind a share of the price or in "Qty × Days × Rate", the price says nothing.
  const named = { qty, price, amount };
  const isOtherAmount = isAmountMeant && isNoProduct(compare, named);
  if (isOtherAmount || (!product && needsSecondCount(compare, named, counts))) named.price = -1;
  const figures = chooseFigures(named, { product, money, isAmountMeant, isDiscounted });
  taken.push(figures.qty, figures.price, figures.amount);
  return {
    ...figures,
    taxes,
    discount,
    ratesOf,
    /** Nothing tells whether the only money is the price of one or the amount for all. */
    isAmountGuessed: !product && figures.amount !== amount,
    isOnlyMoney: money.length === 1 && numeric.length === 1,
    isProven: product !== undefined,
  };
}

/** Finds the columns that say what an item is. */
function findTexts({ all, take }: Columns, header: string[], written: string[][]) {
  const countWords = (at: number) => written.filter((row) => /\p{L}{3}/u.test(row[at] ?? '')).length;
  /** "Service fee" and "Product cost" are called like items, but mostly hold money. */
  const isCalled =
    (words: RegExp): HeadingTest =>
    (heading, at) =>
      words.test(heading) && !(isCost(heading, at) && countWords(at) === 0);
  const sku = take(isCalled(/^sku|item.?(?:code|id)|product/i));
  const isProduct = /product/i.test(header[sku] ?? '');
  const [wordiest] = all(names(/^(?!.*date)/i)).toSorted((one, other) => countWords(other) - countWords(one));
  const description = take(
    names(/desc/i),
    isCalled(/item|product|service/i),
    (heading) => !isProduct && /task|activity|milestone/i.test(heading),
    names(/name/i),
    (_, at) => sku < 0 && at === wordiest,
  );
  // Beside a description, "Item" is a number or a code.
  return { description, sku: sku < 0 ? take(names(/item/i)) : sku };
}

/**
 * Finds out what the columns below a header hold. `rows` have plain numbers, and `written` has them as they were written.
 */
export function chooseColumns(header: string[], rows: string[][], written: string[][]) {
  const columns = columnsOf(header);
  const figures = findFigures(columns, header, rows);
  const texts = findTexts(columns, header, written);
  return { ...figures, ...texts, taken: columns.taken };
}
