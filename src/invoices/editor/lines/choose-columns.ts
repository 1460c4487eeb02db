import { findProduct } from './find-product';
import {
  type HeadingTest,
  includesTax,
  isAmount,
  isCost,
  isDiscount,
  isLabel,
  isNetAmount,
  isPlainAmount,
  isPrice,
  isQuantity,
  isRate,
  isSellingPrice,
  isTax,
  names,
} from './headings';
import { ratesReader, tellsTax } from './row-rates';
import { holdsMoney, isNumber, withoutUnit } from './sheet-rows';

type Figures = {
  qty: number;
  price: number;
  amount: number;
  /** Nothing tells whether the only money is the price of one or the amount for all. */
  isAmountGuessed?: boolean;
};

/**
 * Finds out what the columns below a header hold: by their names, and by quantity × price, which makes the amount. The
 * columns that the sheet doesn't have are at -1. `rows` have plain numbers, and `written` has them as they were written.
 */
export function chooseColumns(header: string[], rows: string[][], written: string[][]) {
  const cellsAt = (at: number) => rows.map((row) => row[at] ?? '');
  const taken: number[] = [];
  /** The free columns that pass a test. The tests are tried in turn. */
  function columns(...tests: HeadingTest[]) {
    const passing = tests.flatMap((test) => header.flatMap((heading, at) => (test(heading, at) ? at : [])));
    return [...new Set(passing)].filter((at) => !taken.includes(at));
  }
  function take(at = -1) {
    taken.push(at);
    return at;
  }
  const column = (...tests: HeadingTest[]) => take(columns(...tests)[0]);

  taken.push(...columns(includesTax));
  const discount = column(isDiscount);
  const namedTaxes = columns(isTax);
  const taxes = namedTaxes.filter((at) => cellsAt(at).some(tellsTax));
  taken.push(...namedTaxes);
  const ratesOf = ratesReader(header, discount, taxes);

  const quantities = columns(names(/^qty$/i), isQuantity);
  const amounts = columns(isNetAmount, isPlainAmount, isAmount);
  // "Cost" is the price only without a better name, and beside a price "Unit" is the unit of measure.
  const isUnitPrice: HeadingTest = (heading, at) => /unit/i.test(heading) && cellsAt(at).some(isNumber);
  const prices = columns(names(/^price$/i), isSellingPrice, isPrice, isRate, isCost, isUnitPrice).filter(
    (at) => !amounts.includes(at) && !quantities.includes(at),
  );
  const holdsNumbers: HeadingTest = (heading, at) =>
    !isLabel(heading, at) && cellsAt(at).some((cell) => isNumber(withoutUnit(cell)));
  const numeric = columns(holdsNumbers);
  const money = numeric.filter((at) => holdsMoney(header[at] ?? '', cellsAt(at)));

  // Quantity × price may make a column with any name. "Length × width" makes no amount of money.
  const unnamed = prices.length > 0 ? numeric : money;
  const product = findProduct(rows, ratesOf, {
    quantities: [...quantities, ...numeric],
    prices: prices.length > 0 ? prices : numeric.filter((at) => !quantities.includes(at)),
    amounts: prices.length > 0 || amounts.length === 0 ? [...amounts, ...unnamed] : amounts,
  });

  function chooseFigures() {
    const [qty = -1] = quantities;
    const [price = -1] = prices;
    const [amount = -1] = amounts;
    // Whoever calls a column "Amount" means that one, whatever else quantity × price makes.
    const isMeant = isPlainAmount(header[amount] ?? '', amount);
    if (product && isMeant && product.amount !== amount) return { ...product, price: -1, amount };
    if (product) return product;
    if (price >= 0 || amount >= 0 || money.length !== 1) return { qty, price, amount };
    // The only money is the price. Beside a quantity it may as well be the amount.
    const [only = -1] = money;
    return qty < 0 ? { qty, price: only, amount } : { qty, price, amount: only, isAmountGuessed: true };
  }
  const figures: Figures = chooseFigures();
  const { qty, price, amount } = figures;
  taken.push(qty, price, amount);

  // Beside a price, "%" is a discount or a tax. Without an amount that tells which, it is a discount behind the price.
  const discountOrTax = price >= 0 ? column(names(/^%$/)) : -1;
  const code = column(names(/^sku|item.?(?:code|id)|product/i));
  const isNotDate = names(/^(?!.*date)/i);
  const countWords = (at: number) => written.filter((row) => /\p{L}{3}/u.test(row[at] ?? '')).length;
  const [wordiest] = columns(isNotDate).toSorted((one, other) => countWords(other) - countWords(one));
  const isCodeProduct = /product/i.test(header[code] ?? '');
  const description = column(
    names(/desc/i),
    names(/item|product|service/i),
    ...(isCodeProduct ? [] : [names(/task|activity|milestone/i)]),
    names(/name/i),
    (_, at) => code < 0 && at === wordiest,
  );
  // Beside a description, "Item" is a number or a code.
  const sku = code < 0 ? column(names(/item/i)) : code;
  return {
    taken,
    sku,
    description,
    ...figures,
    discount,
    taxes,
    discountOrTax,
    isUsuallyDiscount: discount < 0 && discountOrTax > price,
    isOnlyMoney: money.length === 1 && numeric.length === 1,
    isProven: product !== undefined,
    ratesOf,
  };
}
