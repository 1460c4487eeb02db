import { makesAmount, numberIn, priceIn, quantityIn, rounding, type SheetRow, withoutUnit } from './sheet-rows';

/** Enough rows to see what a sheet's columns are. */
const SAMPLE = 50;

type Choices = { quantities: number[]; prices: number[]; amounts: number[] };

/**
 * Finds three columns of which quantity × price makes the amount in most rows. The choices are tried in their order.
 * `ratesOf` reads the discount and the taxes of a row, in each way that they may be meant.
 */
export function findProduct(rows: string[][], ratesOf: (cells: string[]) => SheetRow[], choices: Choices) {
  const sample = rows.slice(0, SAMPLE).map((cells) => ({
    rates: ratesOf(cells),
    quantities: cells.map((cell) => quantityIn(withoutUnit(cell))),
    prices: cells.map((cell) => priceIn(withoutUnit(cell))),
    amounts: cells.map((cell) => numberIn(cell)),
  }));
  function isProduct(qty: number, price: number, amount: number) {
    const figures = sample.map((row) => ({
      rates: row.rates,
      qty: row.quantities[qty],
      unitPrice: row.prices[price],
      amount: row.amounts[amount],
    }));
    // One piece proves nothing, and neither does a price of a few cents, which may be rounded by much.
    const known = figures.filter(
      ({ qty = 1, unitPrice = 0, amount }) =>
        qty > 0 && qty !== 1 && amount && Math.abs(unitPrice) > 99 * rounding(unitPrice),
    );
    const proven = known.filter(({ rates, ...row }) => rates.some((one) => makesAmount({ ...row, ...one })));
    return proven.length > known.length / 2;
  }
  for (const amount of choices.amounts) {
    for (const price of choices.prices) {
      const others = choices.quantities.filter((at) => at !== price && at !== amount);
      const qty = price === amount ? undefined : others.find((at) => isProduct(at, price, amount));
      if (qty !== undefined) return { qty, price, amount };
    }
  }
}
