import type { ReactNode } from 'react';
import { formatDateTime } from '../lib/formats/dates';

export type Column<Row> = {
  head: string;
  /** Leaves `head` to assistive technology. */
  isHeadHidden?: boolean;
  cell: (row: Row) => ReactNode;
  className?: string;
};

type TableProps<Row> = {
  label: string;
  columns: Column<Row>[];
  rows: Row[];
  /** Classes of the box that scrolls. */
  className?: string;
  tableClass?: string;
};

const TABLE_BORDER = 'rounded-lg border border-line';

/**
 * A table that scrolls inside its box under a fixed head. An empty cell shows a dash. Cells have a greatest width,
 * or one visitor's endless name would push every other column out of sight.
 */
export const Table = <Row extends { id: number | string }>({
  label,
  columns,
  rows,
  className = TABLE_BORDER,
  tableClass = '',
}: TableProps<Row>) => (
  // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls the box.
  <div tabIndex={0} className={`relative overflow-auto ${className}`}>
    <table aria-label={label} className={`w-full text-left ${tableClass}`}>
      <thead className="sticky top-0 z-sticky bg-panel shadow-[inset_0_-1px_0_var(--color-line)]">
        <tr>
          {columns.map(({ head, isHeadHidden }) => (
            <th key={head} scope="col" className="caps h-9 whitespace-nowrap px-3 text-ink-3 first:pl-4">
              {isHeadHidden ? <span className="sr-only">{head}</span> : head}
            </th>
          ))}
        </tr>
      </thead>
      <tbody className="divide-y divide-line text-ink-2">
        {rows.map((row) => (
          <tr key={row.id}>
            {columns.map(({ head, cell, className = '' }) => (
              <td key={head} className={`h-11 max-w-72 break-words px-3 py-1.5 first:pl-4 ${className}`}>
                {cell(row) || '—'}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  </div>
);

export const timeColumn = <Row,>(head: string, timeOf: (row: Row) => string | null | undefined): Column<Row> => ({
  head,
  className: 'figures whitespace-nowrap',
  cell(row) {
    const time = timeOf(row);
    return time && <time dateTime={time}>{formatDateTime(time)}</time>;
  },
});
