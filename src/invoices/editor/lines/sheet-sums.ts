import { billedAmount, type SheetRow, withPrice } from './sheet-rows';

/** "Subtotal", "Total due", "Grand total (USD)" or "Total incl. VAT: $1,700", but not "Total rebrand". */
const SUM =
  /^(?:(?:sub|grand|invoice|net|gross)[ -]?)?(?:totals?|amount due|balance due)(?:[\s:()$€£\d.,%]|due|amount|payable|usd|eur|gbp|incl|excl|uding|before|after|tax|vat|hours)*$/i;
export const isSumName = (cell: string) => SUM.test(cell);

/** "Total labor" or "Zwischensumme" may be a sum, but "Total rebrand" an item, and "sum" a unit. Their amounts tell. */
const PERHAPS_SUM =
  /\b(?:\w*total[es]?|sum|montant (?:ht|ttc)|base imponible|(?:zwischen|netto|brutto|end)?summe|gesamt\w*|(?:netto|brutto|rechnungs|end)betrag|net à payer)\b/i;
/** "Sales tax (8%)", "19 % USt" or "TVA 20 %", but not "Tax return". */
const TAX =
  /^(?:[\d\W]|sales|state|plus|zzgl|montant|total)*(?:tax|vat|[ghp]st|ust|mwst|umsatzsteuer|mehrwertsteuer|tva|iva)\b(?!\W+(?:return|prep|filing|plan|advi|consult|service|regist|voranmeldung))/i;

/** What a row adds to a sum: without tax, with a tax in percent, and with one that is an amount. */
type Addends = [number, number, number];

function addendsOf(row: SheetRow): Addends {
  const { qty = 1, unitPrice = 0, discountPct = 0, tax = 0, amount = Number.NaN } = withPrice(row);
  const worked = qty * unitPrice * (1 - discountPct / 100);
  const net = Number.isNaN(amount) ? worked : (billedAmount(row, amount) ?? amount);
  return [net, net * (1 + tax / 100), net + tax];
}

/**
 * Whether an amount is the sum of the rows, with or without their tax. A sheet adds up exact numbers and shows each one
 * rounded, to cents or to whole dollars. So the sum can be off by half of that for each row.
 */
function isSumOf(rows: Addends[], amount: number | undefined) {
  if (!amount) return false;
  return ([0, 1, 2] as const).some((way) => {
    const values = rows.map((addends) => addends[way]);
    const sum = values.reduce((all, value) => all + value, 0);
    const unit = [...values, amount].every(Number.isInteger) ? 1 : 0.01;
    return Math.abs(sum - amount) <= (rows.length * unit) / 2 + 0.006;
  });
}

/** The amount of a row without a price of its own. In a sheet without amounts it stands among the prices. */
function amountAlone({ qty = 0, unitPrice = Number.NaN, amount }: SheetRow) {
  if (Number.isNaN(unitPrice)) return amount;
  return qty > 0 ? undefined : unitPrice;
}

/** A row's cells, and what they say. */
type ReadRow = { cells: string[]; row: SheetRow };

/** Names the sums of a sheet and its taxes, which are no items. Above all sums, only a percentage tells a tax. */
export function findSums(sheet: ReadRow[]): (string | undefined)[] {
  const hasMoney = sheet.some(({ row }) => row.unitPrice || row.amount);
  const above: Addends[] = [];
  /** How many rows stood above the last sum. */
  let summed: number | undefined;
  /** Items with names such as "Total rebrand", which a time sheet repeats. */
  const items: string[] = [];

  const addsUp = (amount?: number) => isSumOf(above, amount) || isSumOf(above.slice(summed), amount);

  return sheet.map(({ cells, row }) => {
    // A sheet without money adds up its hours.
    const counted = hasMoney ? row : { amount: row.qty };
    const perhapsSum = cells.find((cell) => PERHAPS_SUM.test(cell) && !items.includes(cell));
    const sum = cells.find(isSumName) ?? (addsUp(amountAlone(counted)) ? perhapsSum : undefined);
    if (sum) {
      summed = above.length;
      return sum;
    }
    if (perhapsSum) items.push(perhapsSum);

    const addends = addendsOf(counted);
    // Behind an item's name, "20% VAT" is the item's own tax.
    const name = cells.find((cell) => /\p{L}/u.test(cell)) ?? '';
    const isTax = TAX.test(name) && (summed !== undefined || name.includes('%'));
    // Headings and a price such as "on request" add nothing.
    if (Number.isFinite(addends[0])) above.push(addends);
    return isTax ? name : undefined;
  });
}
