import type { ReactNode } from 'react';
import { type CellValue, type SortState, sortRows } from './sort';

/** One column of a list. Head, order and cells come from it; the first column names the row. */
export type Column<Row> = {
  key: string;
  label: string;
  /** What the list sorts by; without it the column does not sort. */
  value?: (row: Row) => CellValue;
  /** What shows, if not the value. */
  cell?: (row: Row) => ReactNode;
  align?: 'left' | 'right';
  /** For head and cells: the width, and from which window width on it shows. */
  className?: string;
};

export function sortByColumns<Row>(rows: readonly Row[], sort: SortState, columns: readonly Column<Row>[]): Row[] {
  const value = columns.find(({ key }) => key === sort.key)?.value;
  return value ? sortRows(rows, sort, value) : [...rows];
}
