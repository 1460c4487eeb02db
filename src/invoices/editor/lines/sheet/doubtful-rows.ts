import { isFirstPaymentOf } from './payments';
import { isLikeTax, isPayment, nameIn, nameOf } from './row-names';
import { billedBy, netOfAll, type ReadRow, TAXES } from './sheet-rows';
import { findSums, mayBeTotal } from './sheet-sums';
import { groupsIn } from './sums-on-top';

/** "Order total" or "Total sin IVA", but not "Total rebrand". */
const LIKE_TOTAL = new RegExp(`\\btotal(?: (?:price|cost|value))?[\\W\\d]*$|^total\\b.*\\b(?:${TAXES})\\b`, 'i');

/** The last payments that have left the amount of the last row, of what the other rows above it make. */
function paymentsBefore(last: ReadRow, above: ReadRow[]) {
  const payments = above.filter((found) => isPayment(found) && billedBy(found.row) > 0);
  let left = netOfAll(above);
  const from = payments.findLastIndex(({ row }) => {
    left -= 2 * billedBy(row);
    return Math.abs(left - billedBy(last.row)) < 0.011;
  });
  return from < 0 ? [] : payments.slice(from);
}

/** The rows that the rows below them make, where only a name tells it: their own, or that of a first payment below. */
function totalsOnTop(items: ReadRow[]) {
  const below = new Set<ReadRow>();
  return groupsIn(items).flatMap(({ top, parts }) => {
    const [next] = parts;
    const isPaidBelow = next !== undefined && isFirstPaymentOf(top, next);
    if (below.has(top) || !(isPaidBelow || mayBeTotal(nameOf(top) ?? ''))) return [];
    for (const part of parts) below.add(part);
    return top;
  });
}

/** Finds the rows of a sheet that are no items, and those that may be none. */
export function findNoItems(sheet: ReadRow[]) {
  const { findings, end } = findSums(sheet);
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
    if (at === 0 || !billedBy(found.row)) return;
    const isLikeTotal = LIKE_TOTAL.test(name) || (mayBeTotal(name) && isLargest(found));
    if (found === last && isLikeTotal) return `“${name}” may add up other rows. If so, remove it`;
    if (isLikeTax(name)) return `“${name}” may be a tax, which the invoice adds itself. If so, remove it`;
    // A deposit or the number of a bank account looks like an item there.
    const sum = found === last && isPayment(found) ? sums.at(-1) : undefined;
    const total = at > endAt ? end : sum;
    if (total) return `“${name}” stands below “${nameIn(total.written)}”. If it is no item, remove it`;
  }
  for (const [at, found] of sheet.entries()) {
    const why = findings.has(found) ? undefined : doubtAbout(found, at);
    if (why) findings.set(found, { why, isLeftOut: false });
  }

  const above = sheet.filter((found) => found !== last && !findings.get(found)?.isLeftOut);
  const paid = last && billedBy(last.row) > 0 ? paymentsBefore(last, above) : [];
  if (last && paid.length > 0) {
    const names = paid.map((payment) => `“${nameOf(payment)}”`).join(', ');
    const why = `“${nameOf(last)}” may be what is left after ${names}. If so, remove it, and give ${names} a minus`;
    findings.set(last, { why, isLeftOut: false });
    // One piece of advice for a payment is enough.
    for (const payment of paid) findings.delete(payment);
    // Whoever also removed a total on top would bill less than nothing.
    return findings;
  }

  const items = sheet.filter((found) => billedBy(found.row) && !findings.get(found)?.isLeftOut);
  // A total that the items make proves each of them.
  if (sums.some(({ row }) => Math.abs(billedBy(row) - netOfAll(items)) < 0.011)) return findings;
  for (const top of totalsOnTop(items)) {
    const why = `“${nameOf(top)}” may add up the rows below it. If so, remove it`;
    if (!findings.has(top)) findings.set(top, { why, isLeftOut: false });
  }
  return findings;
}
