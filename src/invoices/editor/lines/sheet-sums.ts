import { roundToCents } from '../../../lib/formats/cents';
import { amountAlone, nameIn, nameOf } from './row-names';
import { billedBy, priceIn, type ReadRow, TAXES } from './sheet-rows';
import { sumOfRows } from './sum-of-rows';
import { sumsOnTop } from './sums-on-top';

/** "Subtotal", "Total due", "Grand total (USD)" or "Total incl. VAT: $1,700", but not "Total rebrand". */
const SUM =
  /^(?:(?:sub|grand|invoice|net|gross)[ -]?)?(?:totals?|amount due|balance due)(?:[\s:()$€£\d.,%]|due|amount|payable|usd|eur|gbp|incl|excl|uding|before|after|tax|vat|hours)*$/i;
export const isSumName = (cell: string) => SUM.test(cell);

/** "Total labor" or "Balance" may be a sum, but "Total rebrand" an item, and "sum" a unit. Their amounts tell. */
const PERHAPS_SUM =
  /\b(?:\w*tota+l\w*|sum|balance|due|payable|montant (?:ht|ttc)|base imponible|(?:zwischen|netto|brutto|end)?summe|gesamt\w*|(?:netto|brutto|rechnungs|end|rest)betrag|(?:net|reste) à payer)\b/i;

/** "Order total" or "Total sin IVA", but not "Total rebrand". */
const LIKE_TOTAL = new RegExp(`\\btotal(?: (?:price|cost|value))?[\\W\\d]*$|^total\\b.*\\b(?:${TAXES})\\b`, 'i');

/** "VAT", "Sales tax (8%)" or "19 % USt", but not "Tax return". */
const TAX_ALONE = new RegExp(`^[\\d\\W]*(?:(?:sales|state|plus|zzgl|total) )?(?:${TAXES})[\\d\\W]*$`, 'i');
/** "Estimated tax" or "NY sales tax (8.875%)". */
const TAX_AT_END = new RegExp(`(?<![a-z])(?:${TAXES})[\\d\\W]*$`, 'i');
/** "Montant TVA" or "VAT at 20%" may be a tax, and "Tax preparation" is none. */
const PERHAPS_TAX = new RegExp(
  `^(?:[\\d\\W]|sales|state|plus|zzgl|montant|total)*(?:${TAXES})\\b(?!.*(?:return|prep|filing|plan|advi|consult|service|regist|voranmeldung))`,
  'i',
);

/** Why a row is no item. Unless it `isLeftOut`, it may be one after all. */
type Finding = { why: string; isLeftOut: boolean };

const inWords = (amount: number) =>
  amount.toLocaleString('en-US', { minimumFractionDigits: Number.isInteger(amount) ? 0 : 2 });

function whySum(name: string, made: number, amount: number | undefined, addsUp: boolean) {
  if (addsUp || !amount || !made) return `“${name}” adds up other rows, and was left out`;
  return `“${name}” is ${inWords(amount)}, but the rows above make ${inWords(made)}. Check their amounts`;
}

/** "Deposit paid" or "1st payment". */
const PAYMENT = /payment|deposit|\bpaid\b|anzahlung|acompte/i;

const isNear = (one: number, other: number) => Math.abs(one - other) < 0.011;
const netOfAll = (rows: ReadRow[]) => rows.reduce((sum, { row }) => sum + (billedBy(row) || 0), 0);

/** The last of the payments that have left an amount of what the rows above make. */
function paymentsBefore(left: number, made: number, payments: ReadRow[]) {
  let paid = 0;
  const from = payments.findLastIndex(({ row }) => {
    paid += billedBy(row);
    return isNear(made - 2 * paid, left);
  });
  return from < 0 ? [] : payments.slice(from);
}

/** The rows with an amount that stand below the last end, or deduct something below the first one, each with that end. */
function rowsBelow(ends: ReadRow[], sheet: ReadRow[]) {
  const [first] = ends;
  const last = ends.at(-1);
  if (!first || !last) return [];
  const firstAt = sheet.indexOf(first);
  const lastAt = sheet.indexOf(last);
  return sheet.flatMap((found, at): [ReadRow, ReadRow][] => {
    const net = billedBy(found.row);
    if (net && at > lastAt) return [[found, last]];
    return net < 0 && at > firstAt ? [[found, first]] : [];
  });
}

/** What the names in a row tell. The first row of a sheet has nothing that a tax could be on. */
function readNames({ written }: ReadRow, isFirst: boolean) {
  const name = nameIn(written) ?? '';
  const isTax = !isFirst && TAX_ALONE.test(name);
  const isOnlySum = name !== '' && name.replace(PERHAPS_SUM, '').trim() === '';
  return {
    name,
    isTax,
    mayBeTax: PERHAPS_TAX.test(name) || TAX_AT_END.test(name),
    sumName: isTax ? undefined : (written.find(isSumName) ?? (isOnlySum ? name : undefined)),
    perhapsSum: written.find((cell) => PERHAPS_SUM.test(cell)),
  };
}

/** Finds the sums of a sheet and its taxes, which are no items, and whatever else may be none. */
export function findSums(sheet: ReadRow[]) {
  const findings = new Map<ReadRow, Finding>();
  const leaveOut = (found: ReadRow, why: string) => findings.set(found, { why, isLeftOut: true });
  const ask = (found: ReadRow, why: string) => findings.set(found, { why, isLeftOut: false });

  const hasMoney = sheet.some(({ row }) => row.unitPrice || row.amount);
  const hasPrices = sheet.some(({ row }) => row.unitPrice !== undefined);
  const hasNames = nameIn(sheet[0]?.written) !== undefined;
  const last = sheet.findLast(({ row }) => billedBy(row));
  const onTop = sumsOnTop(sheet);
  /** The rows above that are no sums, and those since the last sum. */
  const above = sumOfRows();
  let sinceSum: typeof above | undefined;
  const payments: ReadRow[] = [];
  /** Items with names such as "Total rebrand", which a time sheet repeats. */
  const items = new Set<string>();
  /** The totals and the taxes on all. */
  let ends: ReadRow[] = [];

  /** Why a row with a name of its own may be no item after all. */
  function doubtAbout(found: ReadRow, mayBeTax: boolean) {
    const name = nameOf(found) ?? '';
    if (found.row.isTakenOff) return `“${name}” was taken off`;
    if (found === sheet[0]) return;
    if (found === last && LIKE_TOTAL.test(name)) return `“${name}” may add up other rows. If so, remove it`;
    if (found !== last && mayBeTax && !/total|excl|before/i.test(name) && billedBy(found.row))
      return `“${name}” may be a tax, which the invoice adds itself. If so, remove it`;
  }

  for (const found of sheet) {
    const { cells, written } = found;
    // A sheet without money adds up its hours.
    const row = hasMoney ? found.row : { amount: found.row.qty };
    const { name, isTax, mayBeTax, sumName, perhapsSum } = readNames(found, above.count() === 0);
    const ownAmount = sumName ? (row.amount ?? row.unitPrice) : amountAlone(row);
    const amount = cells.length === 1 ? priceIn(cells[0]) : ownAmount;

    const mayBeLeft = amount && (sumName || found === last) && above.count() > payments.length;
    const paid = mayBeLeft ? paymentsBefore(amount, above.net(), payments) : [];
    if (paid.length > 0) {
      const names = paid.map((payment) => `“${nameOf(payment)}”`).join(', ');
      ask(found, `“${nameOf(found)}” may be what is left after ${names}. If so, remove it, and give ${names} a minus`);
      continue;
    }

    const added = amount ? [above, sinceSum].find((rows) => rows?.is(amount)) : undefined;
    // Below named items, a row of mere numbers may hold the sums of their columns.
    const namelessSum = hasNames && !name ? written.at(-1) : undefined;
    const provenSum = perhapsSum && !items.has(perhapsSum) ? perhapsSum : namelessSum;
    const sum = sumName ?? (added && provenSum);
    // "Subtotal" may head an invoice that goes on with fees, and is what they come on top of.
    const isFirst = found === sheet[0] && amount !== undefined && !isNear(amount, netOfAll(sheet) - amount);
    if (sum && !isFirst) {
      leaveOut(found, whySum(sum, roundToCents(above.net()), amount, added !== undefined));
      sinceSum = sumOfRows();
      // A sum of all proves the rows above it.
      if (added === above) ends = [];
      if (sumName && !/^sub/i.test(sumName)) ends.push(found);
      continue;
    }
    if (perhapsSum) items.add(perhapsSum);

    // Behind an item's name, "20% VAT" is the item's own tax. Above all sums, "Tax return 2026" may be an item.
    const isOnAll = isTax || (mayBeTax && !row.isTakenOff && (sinceSum !== undefined || name.includes('%')));
    // Among prices alone, two that are the same prove nothing.
    const isUnpriced = found === last && hasPrices && row.unitPrice === undefined;
    const isBelowParts = !isOnAll && added !== undefined && (added.count() > 1 || isUnpriced);
    if (isBelowParts || onTop.has(found)) {
      ask(found, `“${nameOf(found)}” may add up the rows ${isBelowParts ? 'above' : 'below'} it. If so, remove it`);
      sinceSum = sumOfRows();
      continue;
    }
    const doubt = isOnAll ? undefined : doubtAbout(found, mayBeTax);
    if (isOnAll) {
      leaveOut(found, `“${name}” is a tax, and was left out`);
      ends.push(found);
    } else if (doubt) {
      ask(found, doubt);
    } else if (PAYMENT.test(nameOf(found) ?? '') && billedBy(row) > 0) {
      payments.push(found);
    }
    // Headings and a price such as "on request" add nothing.
    if (!billedBy(row)) continue;
    above.add(row);
    sinceSum?.add(row);
  }

  // A deposit or the number of a bank account looks like an item there.
  for (const [found, end] of rowsBelow(ends, sheet)) {
    if (!findings.has(found))
      ask(found, `“${nameOf(found)}” stands below “${nameIn(end.written)}”. If it is no item, remove it`);
  }
  return findings;
}
