import type { TokenGetter } from '../../lib/requests/api';
import { extractExpenseReport, saveExpenseReview } from '../expense-api';
import { type ReceiptRows, repeatedKeys, reviewOf, rowsOf } from './receipt-review';

/**
 * Lets the server read the receipts that are not among the `known` rows. One that is in the report already comes back
 * unticked: it was added twice, and would be claimed twice.
 */
export async function readReceipts(id: number, known: ReceiptRows, getToken: TokenGetter) {
  const report = await extractExpenseReport(id, getToken);
  const rows = rowsOf(report);
  const repeated = repeatedKeys(rows, report.receipts).filter((key) => !(key in known));
  if (repeated.length === 0) return report;
  for (const [key, row] of Object.entries(rows)) if (repeated.includes(key)) rows[key] = { ...row, include: false };
  return saveExpenseReview(id, reviewOf(report, rows), getToken);
}
