/** A currency as it is written beside an amount: "€", "CA$", "kr." or "CHF". */
const SIGN = /^(?:[A-Z]{0,3}(?!¢)\p{Sc}|R[sMp]?|S\/|K[Ss]h|Fr|[Kk]r|zł|Kč|Ft|円)\.?$/u;
const CODES = Intl.supportedValuesOf('currency');
const isCurrency = (text: string) => SIGN.test(text) || CODES.includes(text);

const DASH = '[-–—−]';
const ANY_DASH = new RegExp(DASH);
/** "45,000/-" and "50.–" are whole amounts. */
const NO_CENTS = new RegExp(`[./,]${DASH}$`);
/** "59.40-" and "(100.00)" are credits. */
const DASH_BEHIND = new RegExp(`^(.*\\d)${DASH}$`);
const IN_BRACKETS = /^([^\d()]*)\(([^()]*)\)$/;
/** What stands before a number, its digits with their marks, and what stands behind it. */
const NUMBER = /^(\D*?)([.,]?\d(?:[\d.,]|[\s'’](?=\d))*)(\D*)$/;
/** Digits with a decimal point, and those with a decimal comma. "1,200" and "1.200" may be either. */
const WITH_POINT = /^(?:\d*|[1-9]\d{0,2}(?:,\d{2,3})*,\d{3})(?:\.\d*)?$/;
const WITH_COMMA = /^(?:\d*|[1-9]\d{0,2}(?:\.\d{3})+)(?:,\d*)?$/;

/** The number in a cell. `unit` is "%", or whatever else stands behind it, such as "hrs". */
type Found = { isNegative: boolean; currency: string; digits: string; unit: string };

function findNumber(cell: string): Found | undefined {
  const minusFirst = cell
    .replace(/^[~≈] ?/, '')
    .replace(NO_CENTS, '')
    .replace(DASH_BEHIND, '-$1')
    .replace(IN_BRACKETS, '-$1$2');
  const [, before = '', marked = '', after = ''] = NUMBER.exec(minusFirst) ?? [];
  const digits = marked.replace(/[\s'’](?=\d{3}(?!\d))/g, '');
  const inFront = before.replace(ANY_DASH, '').trim();
  const behind = after.trim();
  if (!marked || !(WITH_POINT.test(digits) || WITH_COMMA.test(digits))) return;
  if (inFront && !isCurrency(inFront)) return;
  const isCurrencyBehind = isCurrency(behind);
  return {
    isNegative: ANY_DASH.test(before),
    currency: isCurrencyBehind ? behind : inFront,
    digits,
    unit: isCurrencyBehind ? '' : behind,
  };
}

/** Whether numbers show that their decimal mark is a comma. "10,12" may be a list, and "1.10" the number of a section. */
function haveDecimalComma(numbers: Found[]) {
  const digits = numbers.map((number) => number.digits);
  const countOf = (mark: RegExp) => digits.filter((one) => mark.test(one)).length;
  if (countOf(/,\d{3}\./) > 0) return false;
  // Beside "1,200", "1,5" may be a list too.
  const commas = countOf(/,\d{3}$/) > 0 ? countOf(/^0,\d|,\d\d$/) : countOf(/^0,\d|,\d\d?$/);
  return commas > 0 && commas >= countOf(/\.\d\d$/);
}

/**
 * Writes every number of a sheet in one way: "1200.5", "20%", "3hrs", and "$1200.5" for money of any currency. The whole
 * sheet tells what "1.200" is. Where it doesn't, the number stays as it is.
 */
export function withPlainNumbers(rows: string[][]) {
  const numbers = rows.flat().flatMap((cell) => findNumber(cell) ?? []);
  const pure = numbers.filter(({ unit }) => unit === '' || unit === '%');
  const hasMoneyWithPoint = pure.some(({ currency, digits }) => currency && !WITH_COMMA.test(digits));
  const hasDecimalComma = !hasMoneyWithPoint && haveDecimalComma(pure);

  function plainDigits({ currency, digits }: Found) {
    const isEither = WITH_POINT.test(digits) && WITH_COMMA.test(digits);
    const isEuroWithPoint = /€|EUR/.test(currency) && digits.includes('.') && !hasMoneyWithPoint;
    const isWithComma = isEither ? hasDecimalComma || isEuroWithPoint : WITH_COMMA.test(digits);
    return isWithComma ? String(Number(digits.replaceAll('.', '').replace(',', '.'))) : digits.replaceAll(',', '');
  }
  function write(cell: string) {
    const found = findNumber(cell);
    // In a column of money, "$ -" is nothing.
    if (!found) return ANY_DASH.test(cell) && isCurrency(cell.replace(ANY_DASH, '').trim()) ? '$0' : cell;
    const sign = found.currency ? '$' : '';
    const minus = found.isNegative ? '-' : '';
    return sign + minus + plainDigits(found) + found.unit;
  }
  return rows.map((row) => row.map(write));
}

/** The currencies that a heading names: "Total (USD)" or "Preis in €". */
export const currenciesIn = (heading: string) =>
  (heading.match(/[A-Z]{0,2}\p{Sc}|\b[A-Z]{3}\b/gu) ?? []).filter(isCurrency);

/** The currency of prices, as they or their headings write it. "$" alone stands for several currencies, and tells none. */
export function currencyOf(prices: string[], headings: string[]) {
  const beside = prices.map((price) => findNumber(price)?.currency ?? '');
  return [...beside, ...headings.flatMap(currenciesIn)].find((currency) => currency !== '' && currency !== '$');
}
