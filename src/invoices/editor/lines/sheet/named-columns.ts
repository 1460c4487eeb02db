import { roundToCents } from '../../../../lib/formats/cents';
import { chooseColumns } from './choose-columns';
import { undueRows, unusedPercentages } from './doubtful-columns';
import { type HeadingTest, isCost, isNetAmount, isPrice, names } from './headings';
import { currenciesIn } from './plain-numbers';
import {
  billedAmount,
  type Cells,
  makesAmount,
  netOf,
  numberIn,
  priceIn,
  quantityIn,
  type ReadRow,
  type SheetRow,
  withoutUnit,
} from './sheet-rows';
import { IMPORT_AGAIN, namesUnread } from './unread-columns';

const MAY_INCLUDE_TAX = 'The amounts may include the tax, which the invoice adds itself. Check them.';

/** "Cost" or "Price". Beside "Hours" it may be that of one hour or of all, unlike "Unit cost" or "Price per hour". */
const isPriceOfAny = names(/^(?!.*(?:rate|unit|per|each|hour|piece|stück|\/|\b(?:ea|pro|par|por|je)\b))/i);
/** "Cost" or "Fee". Behind "Qty" it may be that of one piece or of all, unlike "Price". */
const isCostOfAny: HeadingTest = (heading, at) =>
  isPriceOfAny(heading, at) && isCost(heading, at) && !isPrice(heading, at);
/** "Price per 1,000", "Preis je 100", "Price/1k" or "Price (cents)" */
const IN_OTHER_UNITS =
  /(?:\b(?:per|je|pro|par|pour|por)|\/) ?(?:10*[.,' ]?0+|1?k|'?000|hundred|thou(?:sand)?|tausend|mille|millar)\b|\bcents?\b/i;
/** "Price/M" is that of a thousand, and "Price/m" or "PRICE/M" that of a metre. */
const PER_THOUSAND = /[a-z] ?(?:\/|\bper) ?M(?![\w²³])/;
/** What may stand for the amount of a row that costs nothing. */
const WAIVED = /\b(?:waived|no charge|free|n\/[ac]|comp|complimentary|void|gratis|kostenlos|included)\b/i;
const timeIn = (heading = '') =>
  /(hour|hr|day|night|week|month)s/i.exec(heading)?.[1]?.replace('hr', 'hour').toLowerCase();

/**
 * Reads rows by the columns that a header names. Nothing is read where it doesn't tell them, such as a header of one
 * cell. `rows` have plain numbers, and `written` has the same rows as they were written.
 */
export function readerByHeader(header: string[], rows: string[][], written: string[][], isKnown: boolean) {
  if (header.length < 2) return;
  const columns = chooseColumns(header, rows, written);
  const { qty, price, amount, taxes } = columns;
  if (!isKnown && !columns.isProven && !columns.isOnlyMoney) return;

  /** Tells how the price of several hours or pieces was read, where nothing proves it. */
  function guessedPrice(items: ReadRow[]) {
    const several = items.filter(({ row }) => (row.qty ?? 1) !== 1);
    if (several.length === 0) return;
    if (columns.isAmountGuessed)
      return `“${header[amount]}” was read as the amount for all. If it is the price of one, name it “Price”, ${IMPORT_AGAIN}`;
    const heading = header[price] ?? '';
    const isOfMany = IN_OTHER_UNITS.test(heading) || PER_THOUSAND.test(heading);
    if (isOfMany && !several.every(({ row }) => makesAmount(row)))
      return `“${heading}” was read as the price of one. Correct the prices.`;
    if (price < 0 || amount >= 0) return;
    const time = timeIn(header[qty]);
    const mayBeForAll = time ? isPriceOfAny(heading, price) : price > qty && isCostOfAny(heading, price);
    const one = time ? `one ${time}` : 'one';
    if (mayBeForAll)
      return `“${heading}” was read as the price of ${one}. If it is for all, name it “Amount”, ${IMPORT_AGAIN}`;
  }

  /** Tells how discounts such as "5.00" were read, where no amount proves it. */
  function guessedDiscount(items: ReadRow[]) {
    const heading = header[columns.discount] ?? '';
    const isLikeMoney = ({ written, row }: ReadRow) =>
      row.discountPct && row.amount === undefined && /^0?[.,]|[.,]\d\d+$/.test(written[columns.discount] ?? '');
    if (!heading.includes('%') && items.some(isLikeMoney))
      return `“${heading}” was read in percent. If it holds amounts, write them as “$5”, ${IMPORT_AGAIN}`;
  }

  /** Asks about amounts of which nothing tells whether they are with the tax. */
  function includedTax(items: ReadRow[]) {
    const isAlone = ({ row }: ReadRow) => row.unitPrice === undefined && row.amount && row.tax;
    const isTotal = /total/i.test(header[amount] ?? '') || taxes.some((at) => at < amount);
    const isNet = isNetAmount(header[amount] ?? '', amount);
    return isTotal && !isNet && !areWithTax && items.some(isAlone) ? MAY_INCLUDE_TAX : undefined;
  }

  function readRow({ cells, written }: Cells): SheetRow {
    const unitPrice = priceIn(cells[price]);
    // Beside a price, the amount is only compared with it. An unreadable one would let any price through.
    const amountKind = unitPrice === undefined ? 'price' : 'number';
    const isAmountAlone = unitPrice === undefined && !columns.isAmountGuessed && Boolean(numberIn(cells[amount]));
    const quantity = quantityIn(cells[qty]);
    // An amount is for all pieces, however they are written.
    const needsNoQuantity = isAmountAlone && Number.isNaN(quantity);
    const plain = {
      sku: written[columns.sku],
      description: written[columns.description],
      qty: needsNoQuantity ? undefined : quantity,
      unitPrice,
      amount: numberIn(cells[amount], amountKind),
      waived: WAIVED.exec(written[amount] ?? '')?.[0],
    };
    const bare = {
      ...plain,
      qty: quantityIn(withoutUnit(cells[qty])),
      unitPrice: priceIn(withoutUnit(cells[price])),
    };
    const rates = columns.ratesOf(cells);
    const meanings = [plain, bare].flatMap((figures) => rates.map((one): SheetRow => ({ ...figures, ...one })));
    const proven = meanings.find(makesAmount);
    if (proven) return proven;
    // Without an amount, 0 hours are none.
    return { ...plain, ...rates[0], qty: isAmountAlone ? plain.qty : numberIn(cells[qty]) };
  }

  /** The rows whose price proves that the amount is with the tax. */
  const taxed = (taxes.length > 0 ? rows : [])
    .map((cells, at) => readRow({ cells, written: written[at] ?? [] }))
    .filter((row) => row.unitPrice && makesAmount(row) && billedAmount(row, row.amount ?? 0) !== row.amount);
  const areWithTax = taxed.length > 0;
  /** How far the amounts are from what the rows make with their tax. Rounded hours never make them to the cent. */
  const distanceTo = (withTax: (net: number, tax: number) => number) =>
    taxed.reduce((sum, row) => sum + Math.abs(withTax(netOf(row), row.tax ?? 0) - (row.amount ?? 0)), 0);
  const fromAmounts = distanceTo((net, tax) => net + tax);
  const fromRates = distanceTo((net, tax) => net * (1 + tax / 100));
  /**
   * A tax of "18" is a rate, unless it is what the amounts have on top. Around a price of 100 both fit, so without an exact
   * match, amounts must come twice as near.
   */
  const areAmountsOfTax = fromAmounts < 0.011 * taxed.length || fromAmounts * 2 <= fromRates;

  return {
    /** Whether the numbers prove what the headings leave open. */
    isProven: columns.isProven || currenciesIn(header[price] ?? '').length > 0,
    /** The columns of prices and amounts. */
    prices: [price, amount].filter((at) => at >= 0),
    /** What the person has to judge, because the sheet doesn't tell it. */
    questions(items: ReadRow[]) {
      const questions = [
        namesUnread(header, items, columns),
        guessedPrice(items),
        guessedDiscount(items),
        includedTax(items),
        ...unusedPercentages(header, items, columns.taken),
        ...undueRows(header, items, columns.taken),
      ];
      return questions.filter((question) => question !== undefined);
    },
    read(found: Cells): SheetRow {
      const row = readRow(found);
      const { unitPrice, amount, tax = 0, taxPct } = row;
      if (!areWithTax || unitPrice !== undefined || !amount) return row;
      const net = taxPct === undefined && areAmountsOfTax ? amount - tax : amount / (1 + tax / 100);
      return { ...row, amount: roundToCents(net) };
    },
  };
}
