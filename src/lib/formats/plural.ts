/** A count with its noun: "1 file", "3 files". Give `many` where the plural is not made with an "s". */
export const pluralize = (count: number, one: string, many = `${one}s`) => `${count} ${count === 1 ? one : many}`;

/** The count over a list: "12 invoices", or "3 of 12" while filters hide some of the rows. */
export const listCountLabel = (shown: number, all: number, one: string, many?: string) =>
  shown < all ? `${shown} of ${all}` : pluralize(all, one, many);
