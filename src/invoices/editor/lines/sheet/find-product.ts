import { makesAmount, numberIn, priceIn, quantityIn, rounding, type SheetRow, withoutUnit } from './sheet-rows';

/** Enough rows to see what a sheet's columns are. */
const SAMPLE = 50;

type Choices = { quantities: number[]; prices: number[]; amounts: number[] };

/**
 * Finds the columns of which quantity × price makes the amount in most rows. The choices are tried in their order, and last
 * of all whether the price makes the amount alone: `qty` is -1 then. `ratesOf` reads the discount and the taxes of a row, in
 * each way that they may be meant.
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
      qty: row.quantities[qty] ?? 1,
      unitPrice: row.prices[price],
      amount: row.amounts[amount],
    }));
    // A price of a few cents proves nothing, since it may be rounded by much.
    const known = figures.filter(
      ({ qty, unitPrice = 0, amount }) => qty > 0 && amount && Math.abs(unitPrice) > 99 * rounding(unitPrice),
    );
    const fits = ({ rates, ...row }: (typeof known)[number]) => rates.some((one) => makesAmount({ ...row, ...one }));
    const mostFit = (some: typeof known) => some.filter(fits).length > some.length / 2;
    // Single pieces prove less: any number beside the price may repeat it.
    const several = known.filter(({ qty, unitPrice }) => qty !== 1 && unitPrice !== 1);
    return several.length > 0 ? mostFit(several) && mostFit(known) : known.length > 0 && known.every(fits);
  }
  for (const amount of choices.amounts) {
    for (const price of choices.prices) {
      const others = [...choices.quantities, -1].filter((at) => at !== price && at !== amount);
      const qty = price === amount ? undefined : others.find((at) => isProduct(at, price, amount));
      if (qty !== undefined) return { qty, price, amount };
    }
  }
}
