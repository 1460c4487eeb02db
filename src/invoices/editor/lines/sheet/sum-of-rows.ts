import { billedBy, type SheetRow } from './sheet-rows';

/** A sheet may add up its rows without their tax or with it. The tax is a percentage or an amount. */
const WAYS_TO_ADD = [
  (net: number) => net,
  (net: number, tax: number) => net * (1 + tax / 100),
  (net: number, tax: number) => net + tax,
];

/** Adds up rows one by one, and tells whether a later amount is their sum. */
export function sumOfRows() {
  const sums = WAYS_TO_ADD.map((add) => ({ add, made: 0, isWhole: true }));
  let count = 0;
  return {
    count: () => count,
    /** The sum without taxes. */
    net: () => sums[0]?.made ?? 0,
    add(row: SheetRow) {
      count++;
      for (const sum of sums) {
        const value = sum.add(billedBy(row), row.tax ?? 0);
        sum.made += value;
        sum.isWhole &&= Number.isInteger(value);
      }
    },
    /**
     * A sheet adds up exact numbers and shows each one rounded, to cents or to whole dollars. So the sum can be off by
     * half of that for each row.
     */
    is(amount: number) {
      return sums.some(({ made, isWhole }) => {
        const unit = isWhole && Number.isInteger(amount) ? 1 : 0.01;
        return Math.abs(made - amount) <= (count * unit) / 2 + 0.006;
      });
    },
  };
}
