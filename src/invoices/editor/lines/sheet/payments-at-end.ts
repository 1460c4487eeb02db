import { isDueLater, isFirstPayment } from './payments';
import { isLikeTax, isPayment, nameOf } from './row-names';
import { billedBy, netOfAll, type ReadRow } from './sheet-rows';
import { mayBeTotal } from './sheet-sums';
import { sumsOnTop } from './sums-on-top';

/** "Deposit (refundable)" and "Deposit for the venue" pay for nothing above them. */
const DEPOSIT_AS_ITEM = /(?<!non.?)refundable|\bfor\b/i;

function isPaying(found: ReadRow) {
  const isCalledSo = isPayment(found) || isFirstPayment(found) || isDueLater(found);
  return isCalledSo && billedBy(found.row) > 0 && !DEPOSIT_AS_ITEM.test(nameOf(found) ?? '');
}

const isPaid = (found: ReadRow) => /\bpaid[\W\d]*$/i.test(nameOf(found) ?? '');

/** The last of some rows that make an amount together. */
function lastMaking(amount: number, rows: ReadRow[]) {
  let made = 0;
  const from = rows.findLastIndex(({ row }) => {
    made += billedBy(row);
    return Math.abs(made - amount) < 0.011;
  });
  return from < 0 ? [] : rows.slice(from);
}

/**
 * Finds the payments at the end of a sheet that may pay for the rows above them. `leftOut` has the sheet's sums and taxes, and
 * `total` is the last sum of all rows above it.
 */
export function paymentsAtEnd(sheet: ReadRow[], leftOut: ReadRow[], total?: ReadRow) {
  const taxes = leftOut.filter((found) => isLikeTax(nameOf(found) ?? ''));
  const totals = leftOut.filter((found) => found === total || mayBeTotal(nameOf(found) ?? ''));
  const others = new Set([...taxes, ...totals, ...sumsOnTop(sheet)]);
  const rows = sheet.filter((found) => billedBy(found.row) && !others.has(found));
  const [first] = rows;
  // A plan of payments alone is what is billed.
  if (!first || (isFirstPayment(first) && leftOut.length === 0)) return [];

  // What a total adds up has been proven.
  const belowTotal = new Set(total && sheet.slice(sheet.indexOf(total) + 1));
  const last = total ? rows.filter((found) => belowTotal.has(found)) : rows;

  const half = (netOfAll(rows) + netOfAll(taxes)) / 2;
  const even = lastMaking(half, last);
  const [start] = even;
  const isStart = start && (isPaying(start) || (total && start === last[0]));
  if (isStart && even.length > 1) return even;
  // Further work may stand between the payments.
  const called = last.filter((found) => found === last.at(-1) || (isPayment(found) && isPaying(found)));
  const evenCalled = lastMaking(half, called);
  if (evenCalled.length > 1) return evenCalled;

  // The payments may also be less than the rows above.
  const billed = last.filter((found) => !leftOut.includes(found));
  const payments = billed.slice(billed.findLastIndex((found) => !isPaying(found)) + 1);
  if (leftOut.length > 0) return payments[0] === first ? [] : payments;
  const from = payments.findIndex((found) => isFirstPayment(found) || isPaid(found));
  const deposits = from < 0 ? [] : payments.slice(from);
  return netOfAll(deposits) < half - 0.011 ? deposits : [];
}
