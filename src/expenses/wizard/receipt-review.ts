import { isSameParty } from '../../lib/parties';
import type { ExpenseReport, ExpenseReview, ReceiptReviewRow } from '../expense-report';

/** The rows of a review by their keys, in its order. So two people at one report keep what either has corrected. */
export type ReceiptRows = Record<string, ReceiptReviewRow>;

// The word keeps the order: an object would sort keys that are numbers.
export const keyOf = ({ id }: Pick<ReceiptReviewRow, 'id'>) => `receipt ${id}`;

/** The rows in their order. A row that the server has dropped leaves its key behind in a merge. */
export const listOf = (rows: ReceiptRows) => Object.values(rows).filter((row) => row !== undefined);

type ReadReport = Pick<ExpenseReport, 'review' | 'receipts'>;

/**
 * A report's rows, ready for editing: each has its file's name and a definite `include`. The file's address stays out: it
 * differs at each read, and would look like a colleague's change.
 */
export function rowsOf({ review, receipts }: ReadReport): ReceiptRows {
  const files = new Map(receipts.map((file) => [file.id, file]));
  return Object.fromEntries(
    (review?.receipts ?? []).map(({ download_url, ...row }) => {
      const file = files.get(row.id);
      const shown = {
        ...row,
        filename: file?.filename ?? row.filename,
        content_type: file?.content_type ?? row.content_type,
        include: !row.blocked && row.include !== false,
      };
      return [keyOf(row), shown];
    }),
  );
}

/** Ticks the rows that the policy has forbidden `before` and allows with their new date: the old one was misread. */
export const tickFreed = (rows: ReceiptRows, before: ReceiptRows): ReceiptRows =>
  Object.fromEntries(
    Object.entries(rows).map(([key, row]) => {
      const old = before[key];
      const isFreed = old?.blocked && !row.blocked && old.transaction_date !== row.transaction_date;
      return [key, isFreed ? { ...row, include: true } : row];
    }),
  );

/** Where the file of a row can be opened. */
export const addressOf = ({ review, receipts }: ReadReport, { id }: Pick<ReceiptReviewRow, 'id'>) =>
  [...receipts, ...(review?.receipts ?? [])].find((file) => file.id === id && file.download_url)?.download_url ?? null;

export const reviewOf = (report: ReadReport, rows: ReceiptRows): ExpenseReview => ({
  mileage: report.review?.mileage ?? [],
  manual_entries: report.review?.manual_entries ?? [],
  receipts: listOf(rows).map((row) => ({ ...row, download_url: addressOf(report, row) })),
});

export const isIncluded = ({ include, blocked }: ReceiptReviewRow) => Boolean(include) && !blocked;

export function amountOf({ amount_usd, amount }: ReceiptReviewRow) {
  const given = amount_usd ?? amount;
  return given == null ? undefined : Number(given);
}

/** What a row adds to the claim: wine that is left out is not paid. */
function claimedBy(row: ReceiptReviewRow) {
  const amount = amountOf(row) ?? 0;
  const isWineLeftOut = row.has_wine && !row.include_wine;
  return isWineLeftOut ? amount - Number(row.wine_amount ?? 0) : amount;
}

/** The receipts that a report claims, each with its amount. */
export const claimsOf = (rows: ReceiptRows) =>
  listOf(rows)
    .filter(isIncluded)
    .map((row) => ({ id: row.id, amount: claimedBy(row) }));

const isSameMerchant = (one: string, other: string) => one === other || isSameParty(one, other);

/**
 * The keys of the rows whose receipt an earlier row has too. One file may hold several receipts, such as two equal
 * tickets, so only another file can bring a receipt again. Phones give every photo the same name, so two of them without
 * an amount may be any receipts.
 */
export function repeatedKeys(rows: ReceiptRows, files: ExpenseReport['receipts']) {
  const fileOf = (row: ReceiptReviewRow) => files.find(({ id }) => id === row.id)?.file_id;
  const isAgain = (row: ReceiptReviewRow, earlier: ReceiptReviewRow) =>
    Boolean(amountOf(row)) &&
    row.filename === earlier.filename &&
    isSameMerchant(row.merchant ?? '', earlier.merchant ?? '') &&
    (row.transaction_date ?? '') === (earlier.transaction_date ?? '') &&
    amountOf(row) === amountOf(earlier) &&
    fileOf(row) !== fileOf(earlier);
  const all = listOf(rows);
  return all.filter((row, at) => all.slice(0, at).some((earlier) => isAgain(row, earlier))).map(keyOf);
}
