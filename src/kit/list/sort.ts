import { useState } from 'react';

export type SortState = { key: string; dir: 'asc' | 'desc' };

export type CellValue = string | number | null | undefined;

const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** Compares texts in the user's locale, ignoring case and accents, with numbers in numeric order (9 before 10). */
export const compareTexts = collator.compare;

const BLANK = '';

/** Formatted amounts sort as numbers: "$1,200.00" comes after "$900.00". */
export function sortValue(cell: CellValue): string | number {
  if (typeof cell === 'number') return Number.isFinite(cell) ? cell : 0;
  const text = cell?.trim();
  if (!text || text === '—') return BLANK;
  const amount = Number(text.replace(/[$,]/g, ''));
  const isAmount = /[\d.]/.test(text) && !Number.isNaN(amount);
  return isAmount ? amount : text.toLowerCase();
}

const compare = (a: string | number, b: string | number) =>
  typeof a === 'number' && typeof b === 'number' ? a - b : compareTexts(String(a), String(b));

/** Returns a sorted copy. Blanks come last in both directions, and equal rows keep their order. */
export function sortRows<Row>(
  rows: readonly Row[],
  { key, dir }: SortState,
  read: (row: Row, key: string) => CellValue,
): Row[] {
  const order = (a: string | number, b: string | number) => {
    if (a === BLANK || b === BLANK) return Number(a === BLANK) - Number(b === BLANK);
    return dir === 'asc' ? compare(a, b) : compare(b, a);
  };
  const cells = rows.map((row) => read(row, key));
  // Comparing texts is slow and many rows share a value, so only the distinct values are sorted; each row joins its rank.
  const values = [...new Set(cells)]
    .map((cell) => ({ cell, value: sortValue(cell) }))
    .sort((a, b) => order(a.value, b.value));
  const ranks: Row[][] = [];
  const rankOf = new Map<CellValue, Row[] | undefined>();
  for (const [at, { cell, value }] of values.entries()) {
    const before = values[at - 1];
    if (!before || order(before.value, value) !== 0) ranks.push([]);
    rankOf.set(cell, ranks.at(-1));
  }
  rows.forEach((row, at) => void rankOf.get(cells[at])?.push(row));
  return ranks.flat();
}

/** Holds the sort column and direction of a list. Choosing the same column again reverses the direction. */
export function useSortState(initialKey: string, initialDir: SortState['dir'] = 'desc') {
  const [sort, setSort] = useState<SortState>({ key: initialKey, dir: initialDir });
  const setSortKey = (key: string) =>
    setSort((now) => ({ key, dir: now.key === key && now.dir === 'desc' ? 'asc' : 'desc' }));
  return { sort, setSortKey };
}
