import { roundToCents } from '../../../../lib/formats/cents';
import { isCalledPayment, isDueLater, isFirstPayment, isShareOfWhole } from './payments';
import { amountAlone, isLikeTax, nameIn, nameOf } from './row-names';
import { billedBy, isNumber, netOfAll, priceIn, type ReadRow, type SheetRow, TAXES } from './sheet-rows';
import { sumOfRows } from './sum-of-rows';
import { sumsOnTop } from './sums-on-top';

/** "Subtotal", "Total due", "Grand total (USD)" or "Total incl. VAT: $1,700", but not "Total rebrand". */
const SUM = new RegExp(
  `^(?:(?:sub|grand|invoice|net|gross)[ -]?)?(?:totals?|amount due|balance due)(?:[\\s:()$€£\\d.,%]|due|amount|payable|usd|eur|gbp|incl|excl|uding|before|after|${TAXES}|hours)*$`,
  'i',
);
export const isSumName = (cell: string) => SUM.test(cell);

/** "Total labor" or "Balance" may be a sum, but "Total rebrand" an item, and "sum" a unit. Their amounts tell. */
const PERHAPS_SUM =
  /\b(?:\w*tota+l\w*|sum|suma|razem|net amount|balance|due|payable|^to pay|montant (?:ht|ttc)|base imponible|(?:zwischen|netto|brutto|end)?summe|gesamt\w*|(?:netto|brutto|rechnungs|zahl|end|rest)betrag|(?:net|reste) à payer)\b/i;

/** "Total project cost", but not "Balance on completion", which may well be more than the deposit. */
export const mayBeTotal = (name: string) =>
  PERHAPS_SUM.test(name) && !/\b(?:sum|balance|due|payable|restbetrag|reste)\b/i.test(name);

/** "VAT", "Sales tax (8%)" or "19 % USt", but not "Tax return". */
const TAX_ALONE = new RegExp(`^[\\d\\W]*(?:(?:sales|state|plus|zzgl|total) )?(?:${TAXES})[\\d\\W]*$`, 'i');

/** Why a row is no item. Unless it `isLeftOut`, it may be one after all. */
export type Finding = { why: string; isLeftOut: boolean };

const inWords = (amount: number) =>
  amount.toLocaleString('en-US', { minimumFractionDigits: Number.isInteger(amount) ? 0 : 2 });

function whySum(name: string, made: number, amount: number | undefined, addsUp: boolean) {
  if (addsUp || !amount) return `“${name}” adds up other rows, and was left out`;
  return `“${name}” is ${inWords(amount)}, but the rows above make ${inWords(made)}. Check their amounts`;
}

/** "paid" or "due 7/1" in the first row makes a column of statuses. */
const STATUS = /paid|due|open|sent|pending/i;

/**
 * Finds a note such as "due 6/30" beside a row's own name. It is sure behind the amount, in a column of statuses. "Balance
 * due" is a note only there.
 */
function findNote({ row, cells, written }: ReadRow, first: ReadRow | undefined) {
  const name = row.description;
  const lastNumber = cells.findLastIndex(isNumber);
  const isStatus = (at: number) => at > lastNumber && STATUS.test(first?.written[at] ?? '');
  const at = written.findIndex((cell, at) => {
    if (!name || name.includes(cell) || !PERHAPS_SUM.test(cell) || /total/i.test(cell)) return false;
    return isStatus(at) || /^due\b/i.test(cell) || (at > lastNumber && !isSumName(cell));
  });
  return at < 0 ? undefined : { at, isSure: isStatus(at) };
}

/** The cells that may name a sum. */
function labelsOf(found: ReadRow, first: ReadRow | undefined) {
  const note = findNote(found, first);
  return found.written.filter((_, at) => at !== note?.at);
}

/** The name of a row that is called a sum, whatever its amount. */
function sumNameOf(found: ReadRow, first: ReadRow | undefined) {
  const name = nameIn(found.written);
  const isOnlySum = name?.replace(PERHAPS_SUM, '').trim() === '';
  return labelsOf(found, first).find(isSumName) ?? (isOnlySum ? name : undefined);
}

/**
 * Finds the sums of a sheet and the `taxes` on all of it, which are no items. `end` is the last total or tax, and `total`
 * the last row that adds up all rows above it.
 */
export function findSums(sheet: ReadRow[]) {
  const findings = new Map<ReadRow, Finding>();
  const taxes: ReadRow[] = [];
  const hasMoney = sheet.some(({ row }) => row.unitPrice || row.amount);
  const hasPrices = sheet.some(({ row }) => row.unitPrice !== undefined);
  const [first] = sheet;
  const firstName = nameIn(first?.written);
  const hasFirstPayment = first !== undefined && isFirstPayment(first);
  /** The rows so far are a plan of payments. */
  let isPlan = hasFirstPayment;
  const last = sheet.findLast(({ row }) => billedBy(row));
  const onTop = sumsOnTop(sheet);
  /** The rows above that are no sums, and those since the last sum. */
  const above = sumOfRows();
  let sinceSum: typeof above | undefined;
  /** Behind a total, a balance is no further payment. */
  let isSummedUp = false;
  /** Items with names such as "Total rebrand", which a time sheet repeats. */
  const items = new Set<string>();
  let end: ReadRow | undefined;
  let total: ReadRow | undefined;

  /** What a row adds up, and the name that makes it a sum: a sure one, or one that its amount proves. */
  function readSum(found: ReadRow, row: SheetRow, sureName: string | undefined) {
    const { cells, written } = found;
    const ownAmount = sureName ? (row.amount ?? row.unitPrice) : amountAlone(row);
    const amount = cells.length === 1 ? priceIn(cells[0]) : ownAmount;
    const added = amount ? [above, sinceSum].find((rows) => rows?.is(amount)) : undefined;
    const perhapsSum = labelsOf(found, first).find((cell) => PERHAPS_SUM.test(cell));
    // Below named items, a row of mere numbers may hold the sums of their columns.
    const namelessSum = firstName !== undefined && !nameIn(written) ? written.at(-1) : undefined;
    const provenName = perhapsSum && !items.has(perhapsSum) ? perhapsSum : namelessSum;
    const sumName = sureName ?? (added && provenName);
    if (perhapsSum && !sumName) items.add(perhapsSum);
    return { amount, added, sumName };
  }

  /** "Deposit | 500" and "Balance | 500" are two items if "Total | 1000" follows. */
  function isAddedBy(row: SheetRow, next?: ReadRow) {
    if (!next || !sumNameOf(next, first)) return false;
    const added = above.net() + billedBy(row);
    return Math.abs(billedBy(next.row) - added) < 0.011;
  }

  for (const [at, found] of sheet.entries()) {
    // A sheet without money adds up its hours.
    const row = hasMoney ? found.row : { amount: found.row.qty };
    const name = nameIn(found.written) ?? '';
    // The first row has nothing that a tax could be on.
    const isTax = above.count() > 0 && TAX_ALONE.test(name);
    const sureName = isTax ? undefined : sumNameOf(found, first);
    const { amount, added, sumName } = readSum(found, row, sureName);
    // "Subtotal" may head an invoice that goes on with fees, and is what they come on top of.
    const isFirst = at === 0 && amount !== undefined && Math.abs(netOfAll(sheet) - 2 * amount) > 0.011;
    const isOwed = (isPlan && isDueLater(found)) || isShareOfWhole(found, above.net());
    const isRest = hasFirstPayment && !isSummedUp && isOwed;
    const isInTotal = hasFirstPayment && isAddedBy(row, sheet[at + 1]);
    if (sumName && !isFirst && !isRest && !isInTotal) {
      const why = whySum(sumName, roundToCents(above.net()), amount, added !== undefined);
      findings.set(found, { why, isLeftOut: true });
      sinceSum = sumOfRows();
      isSummedUp ||= sureName !== undefined || /total/i.test(sumName);
      // A sum of all proves the rows above it.
      if (added === above) {
        end = undefined;
        total = found;
      }
      if (sureName && !/^sub/i.test(sureName)) end = found;
      continue;
    }

    // Behind an item's name, "20% VAT" is the item's own tax. Above all sums, "Tax return 2026" may be an item.
    const isOnAll = isTax || (isLikeTax(name) && !row.isTakenOff && (sinceSum !== undefined || name.includes('%')));
    // Among prices alone, two that are the same prove nothing.
    const isUnpriced = found === last && hasPrices && row.unitPrice === undefined;
    // "Please pay | $500 | due 6/30" may name what is due for the row above.
    const note = findNote(found, first);
    const mayAddUp = isUnpriced || note?.isSure === false;
    const isOfPlan = isPlan && isCalledPayment(found);
    const isBelowParts = !isOnAll && !isInTotal && !isOfPlan && added !== undefined && (added.count() > 1 || mayAddUp);
    if (isBelowParts || onTop.has(found)) {
      const why = `“${nameOf(found)}” may add up the rows ${isBelowParts ? 'above' : 'below'} it. If so, remove it`;
      findings.set(found, { why, isLeftOut: false });
      sinceSum = sumOfRows();
      continue;
    }
    if (isOnAll) {
      findings.set(found, { why: `“${name}” is a tax, and was left out`, isLeftOut: true });
      taxes.push(found);
      end = found;
    }
    // Headings and a price such as "on request" add nothing.
    if (!billedBy(row)) continue;
    isPlan = isOfPlan;
    above.add(row);
    sinceSum?.add(row);
  }
  return { findings, taxes, end, total };
}
