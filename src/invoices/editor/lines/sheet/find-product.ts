import { makesAmount, netOf, numberIn, priceIn, quantityIn, rounding, type SheetRow, withoutUnit } from './sheet-rows';

/** Enough rows to see what a sheet's columns are. */
const SAMPLE = 50;

export type Figures = { qty: number; price: number; amount: number };
type Choices = { quantities: number[]; prices: number[]; amounts: number[] };

/**
 * Compares the columns of a sheet: `fits` tells whether quantity × price makes a row's amount. `ratesOf` reads the discount
 * and the taxes of a row, in each way that they may be meant.
 */
export function compareFigures(rows: string[][], ratesOf: (cells: string[]) => SheetRow[]) {
  const sample = rows.slice(0, SAMPLE).map((cells) => ({
    rates: ratesOf(cells),
    quantities: cells.map((cell) => quantityIn(withoutUnit(cell))),
    prices: cells.map((cell) => priceIn(withoutUnit(cell))),
    amounts: cells.map((cell) => numberIn(cell)),
  }));
  return (columns: Figures) =>
    sample.map(({ rates, quantities, prices, amounts }) => {
      const row = {
        qty: quantities[columns.qty],
        unitPrice: prices[columns.price],
        amount: amounts[columns.amount],
      };
      return { ...row, fits: () => rates.some((one) => makesAmount({ ...row, ...one })) };
    });
}
type Compare = ReturnType<typeof compareFigures>;

/** Finds three columns of which quantity × price makes the amount in most rows. The choices are tried in their order. */
export function findProduct(compare: Compare, choices: Choices) {
  function isProduct(columns: Figures) {
    // One piece proves nothing, and neither does a price of a few cents, which may be rounded by much.
    const known = compare(columns).filter(
      ({ qty = 1, unitPrice = 0, amount }) =>
        qty > 0 && qty !== 1 && amount && Math.abs(unitPrice) > 99 * rounding(unitPrice),
    );
    return known.filter(({ fits }) => fits()).length > known.length / 2;
  }
  for (const amount of choices.amounts) {
    for (const price of choices.prices) {
      const others = choices.quantities.filter((at) => at !== price && at !== amount);
      const qty = price === amount ? undefined : others.find((at) => isProduct({ qty: at, price, amount }));
      if (qty !== undefined) return { qty, price, amount };
    }
  }
}

/**
 * Finds the same where the price is a few cents, as for each word of a text. The amounts behind it must fit to the cent,
 * and no others may be near, such as those with a small fee on top.
 */
export function findProductOfCents(compare: Compare, { quantities, prices, amounts }: Choices) {
  function areWithin(tolerance: (row: SheetRow) => number, columns: Figures) {
    const known = compare(columns).filter(({ qty = 1, unitPrice, amount }) => qty !== 1 && unitPrice && amount);
    const within = known.filter((row) => Math.abs(netOf(row) - (row.amount ?? 0)) < 0.006 + tolerance(row));
    return within.length > known.length / 2;
  }
  const products = [...new Set(quantities)].flatMap((qty) =>
    [...new Set(prices)].flatMap((price) => {
      const behind = amounts.filter((amount) => qty !== price && amount > qty && amount > price);
      return behind.map((amount): Figures => ({ qty, price, amount }));
    }),
  );
  const near = products.filter((columns) =>
    areWithin(({ qty = 1, unitPrice = 0 }) => qty * rounding(unitPrice), columns),
  );
  return near.length === 1 ? near.find((columns) => areWithin(() => 0, columns)) : undefined;
}

/** Whether quantity × price makes none of several amounts. */
export function isNoProduct(compare: Compare, columns: Figures) {
  const known = compare(columns).filter(({ unitPrice, amount }) => unitPrice && amount);
  return known.length > 1 && !known.some(({ fits }) => fits());
}

/** Whether it takes a second count to make the amounts, as in "Qty × Days × Rate". */
export function needsSecondCount(compare: Compare, columns: Figures, counts: number[]) {
  const rows = compare(columns).map((row, at) => ({ ...row, at }));
  const known = rows.filter(({ unitPrice, amount }) => unitPrice && amount);
  if (known.every(({ fits }) => fits())) return false;
  return counts.some((second) => {
    const others = compare({ ...columns, qty: second });
    return known.every(({ at, qty = 1, unitPrice = 0, amount = 0 }) => {
      const times = others[at]?.qty ?? 1;
      return Math.abs(qty * times * unitPrice - amount) < 0.011;
    });
  });
}
