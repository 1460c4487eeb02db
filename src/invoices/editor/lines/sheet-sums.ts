import { roundToCents } from '../../../lib/formats/cents';
import { billedAmount, type Cells, netOf, priceIn, type SheetRow, TAXES, withPrice } from './sheet-rows';

/** "Subtotal", "Total due", "Grand total (USD)" or "Total incl. VAT: $1,700", but not "Total rebrand". */
const SUM =
  /^(?:(?:sub|grand|invoice|net|gross)[ -]?)?(?:totals?|amount due|balance due)(?:[\s:()$€£\d.,%]|due|amount|payable|usd|eur|gbp|incl|excl|uding|before|after|tax|vat|hours)*$/i;
export const isSumName = (cell: string) => SUM.test(cell);

/** "Total labor" or "Zwischensumme" may be a sum, but "Total rebrand" an item, and "sum" a unit. Their amounts tell. */
const PERHAPS_SUM =
  /\b(?:\w*tota+l\w*|sum|montant (?:ht|ttc)|base imponible|(?:zwischen|netto|brutto|end)?summe|gesamt\w*|(?:netto|brutto|rechnungs|end|rest)betrag|(?:net|reste) à payer)\b/i;

/** "VAT", "Sales tax (8%)" or "19 % USt", but not "Tax return". */
const TAX_ALONE = new RegExp(`^[\\d\\W]*(?:(?:sales|state|plus|zzgl|total) )?(?:${TAXES})[\\d\\W]*$`, 'i');
/** "Estimated tax" or "NY sales tax (8.875%)". */
const TAX_AT_END = new RegExp(`(?<![a-z])(?:${TAXES})[\\d\\W]*$`, 'i');
/** "Montant TVA" or "VAT at 20%" may be a tax, and "Tax preparation" is none. */
const PERHAPS_TAX = new RegExp(
  `^(?:[\\d\\W]|sales|state|plus|zzgl|montant|total)*(?:${TAXES})\\b(?!.*(?:return|prep|filing|plan|advi|consult|service|regist|voranmeldung))`,
  'i',
);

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
export type ReadRow = Cells & { row: SheetRow };
/** Why a row is no item. Unless it `isLeftOut`, it may be one after all. */
type Finding = { why: string; isLeftOut: boolean };

const nameIn = (cells: string[] = []) => cells.find((cell) => /\p{L}/u.test(cell));
const inWords = (amount: number) =>
  amount.toLocaleString('en-US', { minimumFractionDigits: Number.isInteger(amount) ? 0 : 2 });

function whySum(name: string, above: Addend[], amount: number | undefined, addsUp: boolean) {
  const made = roundToCents(above.reduce((sum, { net }) => sum + net, 0));
  if (addsUp || !amount || !made) return `“${name}” adds up other rows, and was left out`;
  return `“${name}” is ${inWords(amount)}, but the rows above make ${inWords(made)}. Check their amounts`;
}

/** The rows with an amount that stand below the last end, or deduct something below the first one, each with that end. */
function rowsBelow(ends: ReadRow[], sheet: ReadRow[]) {
  const [first] = ends;
  const last = ends.at(-1);
  if (!first || !last) return [];
  const firstAt = sheet.indexOf(first);
  const lastAt = sheet.indexOf(last);
  return sheet.flatMap((found, at): [ReadRow, ReadRow][] => {
    const { net } = addendOf(found.row);
    if (net && at > lastAt) return [[found, last]];
    return net < 0 && at > firstAt ? [[found, first]] : [];
  });
}

/** Finds the sums of a sheet and its taxes, which are no items, and whatever else may be none. */
export function findSums(sheet: ReadRow[]) {
  const findings = new Map<ReadRow, Finding>();
  const hasMoney = sheet.some(({ row }) => row.unitPrice || row.amount);
  const hasNames = nameIn(sheet[0]?.written) !== undefined;
  const above: Addend[] = [];
  /** The rows above that are surely no sums. */
  const single: Addend[] = [];
  /** The rows since the last sum. Undefined above all sums. */
  let sinceSum: Addend[] | undefined;
  /** Items with names such as "Total rebrand", which a time sheet repeats. */
  const items: string[] = [];
  /** The totals and the taxes on all. */
  const ends: ReadRow[] = [];

  for (const found of sheet) {
    const { cells, written } = found;
    // A sheet without money adds up its hours.
    const row = hasMoney ? found.row : { amount: found.row.qty };
    const name = nameIn(written);
    const isOnlyTax = name !== undefined && above.length > 0 && TAX_ALONE.test(name);
    const isOnlySum = name?.replace(PERHAPS_SUM, '').trim() === '';
    const sumName = isOnlyTax ? undefined : (written.find(isSumName) ?? (isOnlySum ? name : undefined));
    const ownAmount = sumName ? (row.amount ?? row.unitPrice) : amountAlone(row);
    const amount = cells.length === 1 ? priceIn(cells[0]) : ownAmount;
    const added = amount ? [above, single, sinceSum ?? []].find((rows) => isSumOf(rows, amount)) : undefined;
    // Below named items, a row of mere numbers may hold the sums of their columns.
    const namelessSum = hasNames && !name ? written.at(-1) : undefined;
    const perhapsSum = written.find((cell) => PERHAPS_SUM.test(cell) && !items.includes(cell));
    const sum = sumName ?? (added ? (perhapsSum ?? namelessSum) : undefined);
    if (sum) {
      findings.set(found, { why: whySum(sum, above, amount, added !== undefined), isLeftOut: true });
      sinceSum = [];
      if (sumName && !/^sub/i.test(sumName)) ends.push(found);
      continue;
    }
    if (perhapsSum) items.push(perhapsSum);

    // Behind an item's name, "20% VAT" is the item's own tax. Above all sums, "Tax return 2026" may be an item.
    const isPerhapsTax = name && (PERHAPS_TAX.test(name) || TAX_AT_END.test(name));
    const isTax = isOnlyTax || (isPerhapsTax && (sinceSum || name.includes('%')));
    const mayBeSum = !isTax && added !== undefined && added.length > 1;
    const item = found.row.description || name;
    if (isTax) {
      findings.set(found, { why: `“${name}” is a tax, and was left out`, isLeftOut: true });
      ends.push(found);
    }
    if (mayBeSum) {
      findings.set(found, { why: `“${item}” may add up the rows above it. If so, remove it`, isLeftOut: false });
      sinceSum = [];
    }
    const addend = addendOf(row);
    // Headings and a price such as "on request" add nothing.
    if (!addend.net) continue;
    above.push(addend);
    if (mayBeSum) continue;
    single.push(addend);
    sinceSum?.push(addend);
  }

  // A deposit or the number of a bank account looks like an item there.
  for (const [found, end] of rowsBelow(ends, sheet)) {
    if (findings.has(found)) continue;
    const why = `“${found.row.description || nameIn(found.written)}” stands below “${nameIn(end.written)}”. If it is no item, remove it`;
    findings.set(found, { why, isLeftOut: false });
  }
  return findings;
}
