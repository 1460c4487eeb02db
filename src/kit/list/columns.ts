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
  /** Whether the cell holds a link of its own. The first column's cell is otherwise the button that opens the row. */
  hasLink?: boolean;
  align?: 'left' | 'right';
  /** The column's least width in px. The default is 200 for the name and 120 for any other column. */
  width?: number;
  /** Classes for the head and the cells. */
  className?: string;
};

const NAME_WIDTH = 200;
const COLUMN_WIDTH = 120;

/** The column width in px that one character needs when a text may fill two lines, with a margin for padding. */
const ROOM_OF_A_CHARACTER = 6;

/** The classes that cut a cell's text after two lines. A text that is sure to fit gets none: each cut box slows a list. */
export const clampOf = (text: string, width = COLUMN_WIDTH) =>
  text.length * ROOM_OF_A_CHARACTER > width ? 'line-clamp-2' : undefined;

/**
 * The least width of a table, and the CSS widths of its columns. The name has none, so it takes what the others leave,
 * which is never less than its share: a table without room scrolls sideways. `controlsWidth` is for checkbox and actions.
 */
export function tableWidths<Row>(columns: readonly Column<Row>[], controlsWidth: number) {
  const least = columns.map(({ width }, at) => width ?? (at === 0 ? NAME_WIDTH : COLUMN_WIDTH));
  const minWidth = least.reduce((sum, width) => sum + width, controlsWidth);
  const widths = least.map((width, at) =>
    at === 0 ? undefined : `max(${width}px, ${Math.floor((100 * width) / minWidth)}cqw)`,
  );
  return { minWidth, widths };
}

export function sortByColumns<Row>(rows: readonly Row[], sort: SortState, columns: readonly Column<Row>[]): Row[] {
  const value = columns.find(({ key }) => key === sort.key)?.value;
  return value ? sortRows(rows, sort, value) : [...rows];
}
