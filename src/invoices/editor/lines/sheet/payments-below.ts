import { isCalledPayment, isFirstPayment } from './payments';
import { isPayment, nameOf } from './row-names';
import { billedBy, netOfAll, type ReadRow } from './sheet-rows';
import { mayBeTotal } from './sheet-sums';

/** "Deposit (refundable)", "Deposit for the venue" or "Late payment fee" */
const ITEM =
  /(?<!non.?)refund|return|damage|\bfor\b|\bto (?:the|venue)\b|slips|^(?:half|down)$|gateway|processing|payment fee/i;
/** "Paid 3/1" or "Deposit received", but not "Filing fee paid" and "Paid ads" */
const PAID =
  /^(?:(?:deposit|payment|amount|already|less) )*(?:paid|received)(?: (?:in full|on|by|to date)\b|[\W\d]*$)/i;
/** Below a rent, a deposit is one for damages. */
const RENT = /\brent\b|(?:first|last) month\b/i;
/** "Project total", but not "Kitchen total" */
const WHOLE = /\b(?:project|contract|estimate|quote|job|order|package)\b/i;

const isNamed = (found: ReadRow, words: RegExp) => words.test(nameOf(found) ?? '');
const isPaying = (found: ReadRow) =>
  billedBy(found.row) > 0 && (isCalledPayment(found) || isNamed(found, PAID)) && !isNamed(found, ITEM);

/** The first of some rows, if several of them make an amount together. */
function firstMaking(amount: number, rows: ReadRow[]) {
  let left = amount;
  const end = rows.findIndex(({ row }) => {
    left -= billedBy(row);
    return left < 0.011;
  });
  return end > 0 && left > -0.011 ? rows.slice(0, end + 1) : undefined;
}

/** The last of some rows, if several of them make an amount together. */
const lastMaking = (amount: number, rows: ReadRow[]) => firstMaking(amount, rows.toReversed())?.toReversed();

type LeftOut = {
  /** The sums and taxes that are no items. */
  sums: ReadRow[];
  taxes: ReadRow[];
  /** The rows that the rows below them make. */
  onTop: ReadRow[];
  /** The last row that adds up all rows above it. */
  total?: ReadRow;
  /** The last total or tax. */
  end?: ReadRow;
};

/** Finds payments that may pay for the rows above them. Those of several jobs come in groups. */
export function findPayments(sheet: ReadRow[], { sums, taxes, onTop, total, end }: LeftOut): ReadRow[][] {
  const last = sheet.findLast(({ row }) => billedBy(row));
  // The last row may be the rest, whatever it is called.
  const totals = sums.filter((found) => found === total || (found !== last && mayBeTotal(nameOf(found) ?? '')));
  const noRows = new Set([...taxes, ...totals, ...onTop]);
  const rows = sheet.filter((found) => billedBy(found.row) && !noRows.has(found));
  // A total proves the rows that it adds up.
  const proven = new Set(total && sheet.slice(0, sheet.indexOf(total)));
  const start = rows.findIndex((found) => !proven.has(found));
  const [first] = rows;
  const rest = rows.at(-1);
  if (!first || !rest || start < 0) return [];
  // A plan of payments alone is what is billed, unless its last row is called a sum.
  const isPlan = isFirstPayment(first) || (rows.every(isCalledPayment) && !rows.some(isFirstPayment));
  if (isPlan && !sums.includes(rest)) return [];

  const tax = netOfAll(taxes);
  const isBelowWhole = total && (total === end || isNamed(total, WHOLE));

  /** Payments from a row on that make as much as all rows above it, or as the one job right above. */
  function evenPayments(found: ReadRow, at: number, above: number) {
    const before = rows[at - 1];
    const isCalled = isCalledPayment(found) && billedBy(found.row) > 0;
    const isBelowTotal = isBelowWhole && at === start;
    if (!before || at < start || !(isCalled || isBelowTotal) || isCalledPayment(before)) return;
    const below = rows.slice(at);
    const even = firstMaking(above, below) ?? firstMaking(above + tax, below);
    if (!isCalled) return even?.length === below.length ? even : undefined;
    return even ?? (isFirstPayment(found) ? firstMaking(billedBy(before.row), below) : undefined);
  }

  function allEvenPayments() {
    let above = 0;
    return rows.flatMap((found, at) => {
      const payments = evenPayments(found, at, above);
      above += billedBy(found.row);
      return payments ? [payments] : [];
    });
  }

  /** The last payments and the rest, if they make as much as all else. Further work may stand between them. */
  function paymentsAndRest() {
    const payments = rows.slice(start).filter((found) => found === rest || isPayment(found));
    return lastMaking((netOfAll(rows) + tax) / 2, payments);
  }

  /** The last payments, if they stand below a sum or are less than the rows above. */
  function openPayments() {
    const billed = rows.slice(start).filter((found) => !sums.includes(found));
    const payments = billed.slice(billed.findLastIndex((found) => !isPaying(found)) + 1);
    // Nothing stands above them.
    if (payments[0] === first) return [];
    const lastSum = sums.at(-1);
    if (lastSum && last === payments.at(-1)) {
      const below = new Set(sheet.slice(sheet.indexOf(lastSum)));
      return payments.filter((found) => below.has(found));
    }
    if (rows.some((found) => isNamed(found, RENT))) return [];
    const from = payments.findIndex((found) => isFirstPayment(found) || isNamed(found, PAID));
    const deposits = from < 0 ? [] : payments.slice(from);
    const isPart = netOfAll(deposits) < netOfAll(rows) / 2 - 0.011;
    return isPart || deposits.some((found) => isNamed(found, PAID)) ? deposits : [];
  }

  const even = isPlan ? [] : allEvenPayments();
  if (even.length > 0) return even;
  return [paymentsAndRest() ?? (isPlan ? [] : openPayments())];
}
