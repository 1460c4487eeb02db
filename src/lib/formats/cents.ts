/** An amount in whole cents: 12.34 gives 1234. */
export const centsOf = (amount: number) => Math.round(amount * 100);

export const roundToCents = (amount: number) => centsOf(amount) / 100;
