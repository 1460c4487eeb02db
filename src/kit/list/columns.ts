import type { ReactNode } from 'react';
import { type CellValue, type SortState, sortRows } from './sort';

/** Defines the header, sorting and cells of one column. The first column of a list names the row. */
export type Column<Row> = {
  key: string;
  label: string;
  /** The value to sort by. A column without `value` is not sortable. */
  value?: (row: Row) => CellValue;
  /** Renders the cell. Without `cell`, the column shows `value`. */
  cell?: (row: Row) => ReactNode;
  align?: 'left' | 'right';
  /** Classes for the header and cells, such as the width and the breakpoint at which the column appears. */
  className?: string;
};

export function sortByColumns<Row>(rows: readonly Row[], sort: SortState, columns: readonly Column<Row>[]): Row[] {
  const value = columns.find(({ key }) => key === sort.key)?.value;
  return value ? sortRows(rows, sort, value) : [...rows];
}
