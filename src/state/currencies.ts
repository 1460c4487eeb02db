export const CURRENCY_OPTIONS = [
  { code: 'USD', name: 'US Dollar', symbol: '$' },
  { code: 'EUR', name: 'Euro', symbol: '€' },
  { code: 'GBP', name: 'British Pound', symbol: '£' },
  { code: 'CAD', name: 'Canadian Dollar', symbol: 'CA$' },
  { code: 'AUD', name: 'Australian Dollar', symbol: 'A$' },
  { code: 'JPY', name: 'Japanese Yen', symbol: '¥' },
  { code: 'CNY', name: 'Chinese Yuan', symbol: '¥' },
  { code: 'MXN', name: 'Mexican Peso', symbol: 'MX$' },
  { code: 'INR', name: 'Indian Rupee', symbol: '₹' },
  { code: 'SGD', name: 'Singapore Dollar', symbol: 'S$' },
] as const;

export const CURRENCY_SELECT_OPTIONS = CURRENCY_OPTIONS.map(({ code, name }) => ({
  value: code,
  label: `${code} · ${name}`,
}));

const codeOf = (currency?: string | null) => (currency || 'USD').toUpperCase();

/** What stands before an amount: "$", "€" or "CHF ". */
export function currencySign(currency?: string | null): string {
  const code = codeOf(currency);
  return CURRENCY_OPTIONS.find((option) => option.code === code)?.symbol ?? `${code} `;
}

/** Whether a sign can stand for a currency: "£" and "GBP" for pounds, "C$" for Canadian dollars, and "CN¥" for yuan. */
export function isSignOf(sign: string, currency: string): boolean {
  const own = currencySign(currency).trim();
  const known = [currency, own, { INR: 'Rs', JPY: '円' }[currency]];
  const bare = sign.normalize('NFKC').replace(/\.$/, '');
  return known.includes(bare) || (bare.endsWith(own.slice(-1)) && currency.startsWith(bare.slice(0, -1)));
}

/** An amount in its own currency, for documents and e-mails: "$1,234.50", "¥4,620" or "CHF 1,200.00". */
export function formatMoney(amount: number, currency?: string | null, decimals = 2): string {
  const digits = codeOf(currency) === 'JPY' ? 0 : decimals;
  const text = amount.toLocaleString('en-US', { minimumFractionDigits: digits, maximumFractionDigits: digits });
  return currencySign(currency) + text;
}

/** An invoice's amount on the screens, in its own currency: "-$12.50", "€40.00", or "—" while it is unknown. */
export function formatInvoiceMoney(amount: number, currency?: string | null, decimals?: number): string {
  if (Number.isNaN(amount)) return '—';
  const text = formatMoney(Math.abs(amount), currency, decimals);
  // An amount that rounds to nothing shows no minus sign.
  return amount < 0 && /[1-9]/.test(text) ? `-${text}` : text;
}

/** The same in whole units, for overviews: "€1,235". */
export const formatWholeInvoiceMoney = (amount: number, currency?: string | null) =>
  formatInvoiceMoney(amount, currency, 0);
