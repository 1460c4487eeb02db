// A dollar amount that rounds to nothing shows no minus sign: "-$0" would look like a debt.
const dollars = (digits: number) =>
  new Intl.NumberFormat('en-US', {
    style: 'currency',
    currency: 'USD',
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
    signDisplay: 'negative',
  });
const whole = dollars(0);
const exact = dollars(2);

/** Formats whole dollars, for overviews: "$1,235". */
export const formatMoney = (amount: number) => whole.format(amount);
/** Formats dollars and cents, for amounts owed and paid: "$1,234.50". */
export const formatMoneyExact = (amount: number) => exact.format(amount);
