import { isFirstPayment } from './payments';
import { findPayments } from './payments-below';
import { isLikeTax, isPayment, nameIn, nameOf } from './row-names';
import { billedBy, netOfAll, type ReadRow, TAXES } from './sheet-rows';
import { findSums, mayBeTotal } from './sheet-sums';
import { groupsIn, sumsOnTop } from './sums-on-top';

/** "Order total" or "Total sin IVA", but not "Total rebrand". */
const LIKE_TOTAL = new RegExp(`\\btotal(?: (?:price|cost|value))?[\\W\\d]*$|^total\\b.*\\b(?:${TAXES})\\b`, 'i');

/** The rows that the rows below them make, where only their names tell it. */
function totalsOnTop(items: ReadRow[]) {
  const below = new Set<ReadRow>();
  return groupsIn(items).flatMap(({ top, parts }) => {
    const [next] = parts;
    const isPaid = next !== undefined && (isFirstPayment(next) || isPayment(next));
    if (below.has(top) || isPaid || !mayBeTotal(nameOf(top) ?? '')) return [];
    for (const part of parts) below.add(part);
    return top;
  });
}

/** Finds the rows of a sheet that are no items, and those that may be none. */
export function findNoItems(sheet: ReadRow[]) {
  const { findings, taxes, end, total } = findSums(sheet);
  const last = sheet.findLast(({ row }) => billedBy(row));
  const sums = sheet.filter((found) => findings.get(found)?.isLeftOut);
  const endAt = end ? sheet.indexOf(end) : sheet.length;

  /** The row has a single number, which is more than each other row bills. */
  function isLargest(found: ReadRow) {
    const { qty, unitPrice, amount } = found.row;
    const numbers = [qty, unitPrice, amount].filter((number) => number !== undefined);
    const others = sheet.filter((other) => other !== found && !findings.get(other)?.isLeftOut);
    return numbers.length === 1 && !others.some(({ row }) => billedBy(row) >= billedBy(found.row));
  }

  function doubtAbout(found: ReadRow, at: number) {
    const name = nameOf(found) ?? '';
    if (found.row.isTakenOff) return `“${name}” was taken off`;
    if (found.row.waived && billedBy(found.row))
      return `“${name}” is billed, but its amount says “${found.row.waived}”. If nothing is due, remove it`;
    if (at === 0 || !billedBy(found.row)) return;
    const isLikeTotal = LIKE_TOTAL.test(name) || (mayBeTotal(name) && isLargest(found));
    if (found === last && isLikeTotal) return `“${name}” may add up other rows. If so, remove it`;
    if (isLikeTax(name)) return `“${name}” may be a tax, which the invoice adds itself. If so, remove it`;
    // With a minus, a payment takes off what was paid.
    if (isPayment(found) && billedBy(found.row) < 0) return;
    // A late fee or the number of a bank account looks like an item there.
    const sum = found === last && isPayment(found) ? sums.at(-1) : undefined;
    const above = at > endAt ? end : sum;
    if (above) return `“${name}” stands below “${nameIn(above.written)}”. If it is no item, remove it`;
  }
  for (const [at, found] of sheet.entries()) {
    const why = findings.has(found) ? undefined : doubtAbout(found, at);
    if (why) findings.set(found, { why, isLeftOut: false });
  }

  const items = sheet.filter((found) => billedBy(found.row) && !findings.get(found)?.isLeftOut);
  // A total that the items make proves each of them.
  const isProven = sums.some(({ row }) => Math.abs(billedBy(row) - netOfAll(items)) < 0.011);
  const onTop = isProven ? [] : totalsOnTop(items);
  for (const top of onTop) {
    const why = `“${nameOf(top)}” may add up the rows below it. If so, remove it`;
    if (!findings.has(top)) findings.set(top, { why, isLeftOut: false });
  }

  const leftOut = { sums, taxes, total, end, onTop: [...onTop, ...sumsOnTop(sheet)] };
  for (const payments of findPayments(sheet, leftOut)) {
    // What is left after deposits is no sum of the rows above.
    const isRest = taxes.length === 0 && payments.at(-1) === last && payments.slice(0, -1).every(isPayment);
    if (last && isRest) findings.delete(last);
    const billed = payments.filter((found) => !findings.get(found)?.isLeftOut);
    for (const payment of payments) {
      const why = `“${nameOf(payment)}” is a payment, and was left out`;
      if (billed.includes(payment)) findings.delete(payment);
      else findings.set(payment, { why, isLeftOut: true });
    }
    const [first] = billed;
    const names = billed.map((payment) => `“${nameOf(payment)}”`).join(', ');
    const why = `${names} may pay for the rows above. If so, remove what is still due, and give the rest a minus`;
    if (first) findings.set(first, { why, isLeftOut: false });
  }
  return findings;
}
