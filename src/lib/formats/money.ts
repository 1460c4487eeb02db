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

// While a typed number is unreadable, the sums that need it are not known.
const known = (format: Intl.NumberFormat) => (amount: number) => (Number.isNaN(amount) ? '—' : format.format(amount));

/** Formats whole dollars, for overviews: "$1,235". */
export const formatMoney = known(whole);
/** Formats dollars and cents, for amounts owed and paid: "$1,234.50". */
export const formatMoneyExact = known(exact);
