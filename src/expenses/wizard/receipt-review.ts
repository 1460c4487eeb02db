import type { ExpenseReport, ExpenseReview, ReceiptReviewRow } from '../expense-report';

/** A report's review, ready for editing: every row has its file's name and address, and a definite `include`. */
export function toReceiptReview({ review, receipts }: Pick<ExpenseReport, 'review' | 'receipts'>): ExpenseReview {
  const files = new Map(receipts.map((file) => [file.id, file]));
  return {
    mileage: review?.mileage ?? [],
    manual_entries: review?.manual_entries ?? [],
    receipts: (review?.receipts ?? []).map((row) => {
      const file = files.get(row.id);
      return {
        ...row,
        filename: file?.filename ?? row.filename,
        content_type: file?.content_type ?? row.content_type,
        download_url: file?.download_url ?? row.download_url ?? null,
        include: !row.blocked && row.include !== false,
      };
    }),
  };
}

/** Keeps the edited rows, with fresh addresses, and appends the rows that have been read since. */
export function mergeReviews(edited: ExpenseReview, read: ExpenseReview): ExpenseReview {
  const kept = edited.receipts.map((row) => {
    const fresh = read.receipts.find(({ id }) => id === row.id);
    return {
      ...row,
      download_url: fresh?.download_url ?? row.download_url,
      content_type: fresh?.content_type ?? row.content_type,
    };
  });
  const added = read.receipts.filter(({ id }) => !kept.some((row) => row.id === id));
  return { ...edited, receipts: [...kept, ...added] };
}

export const isIncluded = ({ include, blocked }: ReceiptReviewRow) => Boolean(include) && !blocked;

export function amountOf({ amount_usd, amount }: ReceiptReviewRow) {
  const given = amount_usd ?? amount;
  return given == null ? undefined : Number(given);
}
