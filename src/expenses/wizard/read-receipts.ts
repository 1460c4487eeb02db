import type { TokenGetter } from '../../lib/requests/api';
import { looksSame } from '../../lib/requests/same-record';
import { extractExpenseReport, getExpenseReport, saveExpenseReview } from '../expense-api';
import { type ReceiptRows, repeatedKeys, reviewOf, rowsOf } from './receipt-review';

/**
 * Lets the server read the receipts of a report. It may read all of them again, so a row that was there before stays as
 * it was stored. A receipt that is in the report already comes back unticked, unless it is among the `known` rows: it was
 * added twice, and would be claimed twice.
 */
export async function readReceipts(id: number, known: ReceiptRows, getToken: TokenGetter) {
  const before = rowsOf(await getExpenseReport(id, getToken));
  const report = await extractExpenseReport(id, getToken);
  const read = rowsOf(report);
  const rows = { ...read, ...before };
  const repeated = repeatedKeys(rows, report.receipts).filter((key) => !(key in known));
  for (const [key, row] of Object.entries(rows)) if (repeated.includes(key)) rows[key] = { ...row, include: false };
  return looksSame(rows, read) ? report : saveExpenseReview(id, reviewOf(report, rows), getToken);
}
