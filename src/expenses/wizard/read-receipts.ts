import type { TokenGetter } from '../../lib/requests/api';
import { looksSame } from '../../lib/requests/same-record';
import { extractExpenseReport, getExpenseReport, saveExpenseReview } from '../expense-api';
import type { ExpenseReport } from '../expense-report';
import { type ReceiptRows, repeatedKeys, reviewOf, rowsOf } from './receipt-review';

/**
 * Unticks the receipts that are in the report already, unless they are among the `known` rows: they were added twice, and
 * would be claimed twice.
 */
export function untickRepeated(rows: ReceiptRows, { receipts }: ExpenseReport, known: ReceiptRows): ReceiptRows {
  const repeated = repeatedKeys(rows, receipts).filter((key) => !(key in known));
  return Object.fromEntries(
    Object.entries(rows).map(([key, row]) => [key, repeated.includes(key) ? { ...row, include: false } : row]),
  );
}

/**
 * Lets the server read the receipts of a report. It may read all of them again, so a row that was there before stays as
 * it was stored.
 */
export async function readReceipts(id: number, known: ReceiptRows, getToken: TokenGetter) {
  const before = rowsOf(await getExpenseReport(id, getToken));
  const report = await extractExpenseReport(id, getToken);
  const read = rowsOf(report);
  const rows = untickRepeated({ ...read, ...before }, report, known);
  return looksSame(rows, read) ? report : saveExpenseReview(id, reviewOf(report, rows), getToken);
}
