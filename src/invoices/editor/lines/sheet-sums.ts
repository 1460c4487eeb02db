import { billedAmount, netOf, priceIn, type SheetRow, withPrice } from './sheet-rows';

/** "Subtotal", "Total due", "Grand total (USD)" or "Total incl. VAT: $1,700", but not "Total rebrand". */
const SUM =
  /^(?:(?:sub|grand|invoice|net|gross)[ -]?)?(?:totals?|amount due|balance due)(?:[\s:()$€£\d.,%]|due|amount|payable|usd|eur|gbp|incl|excl|uding|before|after|tax|vat|hours)*$/i;
export const isSumName = (cell: string) => SUM.test(cell);

/** "Total labor" or "Zwischensumme" may be a sum, but "Total rebrand" an item, and "sum" a unit. Their amounts tell. */
const PERHAPS_SUM =
  /\b(?:\w*total[es]?|sum|montant (?:ht|ttc)|base imponible|(?:zwischen|netto|brutto|end)?summe|gesamt\w*|(?:netto|brutto|rechnungs|end|rest)betrag|(?:net|reste) à payer)\b/i;
/** "Sales tax (8%)", "19 % USt" or "TVA 20 %", but not "Tax return". */
const TAX =
  /^(?:[\d\W]|sales|state|plus|zzgl|montant|total)*(?:tax|vat|[ghp]st|ust|mwst|umsatzsteuer|mehrwertsteuer|tva|iva)\b(?!\W+(?:return|prep|filing|plan|advi|consult|service|regist|voranmeldung))/i;

/** What a row adds to a sum. Its tax is a percentage or an amount. */
type Addend = { net: number; tax: number };

function addendOf(row: SheetRow): Addend {
  const priced = withPrice(row);
  const { amount = Number.NaN, tax = 0 } = priced;
  const net = Number.isNaN(amount) ? netOf(priced) : (billedAmount(priced, amount) ?? amount);
  return { net, tax };
}

/** A sheet may add up its rows without their tax or with it. */
const WAYS_TO_ADD = [
  ({ net }: Addend) => net,
  ({ net, tax }: Addend) => net * (1 + tax / 100),
  ({ net, tax }: Addend) => net + tax,
];

/**
 * Whether an amount is the sum of the rows. A sheet adds up exact numbers and shows each one rounded, to cents or to
 * whole dollars. So the sum can be off by half of that for each row.
 */
function isSumOf(rows: Addend[], amount: number) {
  return WAYS_TO_ADD.some((way) => {
    const values = rows.map(way);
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

const nameIn = (cells: string[] = []) => cells.find((cell) => /\p{L}/u.test(cell));

/** Finds the sums of a sheet and its taxes, which are no items, and names each. */
export function findSums(sheet: ReadRow[]) {
  const names = new Map<ReadRow, string>();
  const hasMoney = sheet.some(({ row }) => row.unitPrice || row.amount);
  const hasNames = nameIn(sheet[0]?.cells) !== undefined;
  const above: Addend[] = [];
  /** The rows since the last sum. Undefined above all sums. */
  let sinceSum: Addend[] | undefined;
  /** Items with names such as "Total rebrand", which a time sheet repeats. */
  const items: string[] = [];

  for (const found of sheet) {
    const { cells } = found;
    // A sheet without money adds up its hours.
    const row = hasMoney ? found.row : { amount: found.row.qty };
    const amount = cells.length === 1 ? priceIn(cells[0], cells) : amountAlone(row);
    const addsUp = amount && (isSumOf(above, amount) || isSumOf(sinceSum ?? [], amount));
    const name = nameIn(cells);
    // Below named items, a row of mere numbers may hold the sums of their columns.
    const namelessSum = hasNames && !name ? cells.at(-1) : undefined;
    const perhapsSum = cells.find((cell) => PERHAPS_SUM.test(cell) && !items.includes(cell));
    const sum = cells.find(isSumName) ?? (addsUp ? (perhapsSum ?? namelessSum) : undefined);
    if (sum) {
      names.set(found, sum);
      sinceSum = [];
      continue;
    }
    if (perhapsSum) items.push(perhapsSum);

    // Behind an item's name, "20% VAT" is the item's own tax. Above all sums, only a percentage tells a tax from an item.
    if (name && TAX.test(name) && (sinceSum || name.includes('%'))) names.set(found, name);

    const addend = addendOf(row);
    // Headings and a price such as "on request" add nothing.
    if (!Number.isFinite(addend.net)) continue;
    above.push(addend);
    sinceSum?.push(addend);
  }
  return names;
}
