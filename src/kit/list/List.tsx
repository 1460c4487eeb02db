/*
 * Draws a list of records as a table or as cards, whichever `ResponsiveList` puts on screen, and
 * passes the same row props to both. The caller owns sorting and selection: `rows` are drawn in
 * the order given, and clicks in the header go back through `onSort` and `onSelect`. `Rows`
 * decides whether to virtualize, and for a long list the table and the cards also announce the
 * full length, since some rows may be absent from the DOM.
 */
import type { Dispatch, SetStateAction } from 'react';
import { ActionsColumnHeader } from '../pop-ups/RowActions';
import { tableWidths } from './columns';
import { headCell, SortableHeader, TableHeaderCell } from './header-cells';
import { CardRow, type RowProps, TableRow } from './ListRow';
import { ResponsiveList } from './ResponsiveList';
import { RowCheckbox } from './RowCheckbox';
import { isLong, Rows } from './Rows';
import { emptySelection, type Selection, selectionState, setSelectedMany } from './selection';
import type { SortState } from './sort';

type ListProps<Row> = RowProps<Row> & {
  /** The accessible name of the list, such as "Invoices". */
  label: string;
  /** The rows to show, already filtered and sorted. */
  rows: readonly Row[];
  /** Without `sort` and `onSort`, no column is sortable. */
  sort?: SortState;
  /**
   * A column without `value` gets a plain header even when both are given.
   */
  onSort?: (key: string) => void;
  selected?: Selection;
  /** Whether the list is wrapped in a card. */
  framed?: boolean;
};

const NOTHING = emptySelection();

/**
 * A list of records: a table, or cards on narrow screens. A row re-renders only when its data or one of the `RowProps`
 * changes, so those props must keep their identity between renders.
 */
export function List<Row extends { id: string }>({
  label,
  rows,
  sort,
  onSort,
  selected = NOTHING,
  framed,
  ...rowProps
}: ListProps<Row>) {
  // Undefined for a short list, whose rows are all in the DOM, so the ARIA counts are left off.
  // With 200 rows, `aria-rowcount` is 201 because the header is row 1, and the rows number
  // themselves from 2.
  const count = isLong(rows) ? rows.length : undefined;
  // Room for the fixed columns: 44 px for the checkbox (`w-11`) and 48 px for the actions
  // (`w-12`), so 92 with both. Change a number together with its class.
  const { minWidth, widths } = tableWidths(
    rowProps.columns,
    (rowProps.onSelect ? 44 : 0) + (rowProps.actions ? 48 : 0),
  );
  // Each row gets a boolean instead of the whole selection, so ticking one row leaves the props of
  // the others equal and `memo` skips them.
  return (
    <ResponsiveList
      minWidth={minWidth}
      framed={framed}
      table={
        <table aria-label={label} aria-rowcount={count && count + 1} className="figures w-full table-fixed">
          <thead>
            <tr aria-rowindex={count && 1} className="group/head">
              {rowProps.onSelect && (
                <TableHeaderCell className="w-11 pr-0 pl-4">
                  <SelectAll label={label} rows={rows} selected={selected} onSelect={rowProps.onSelect} />
                </TableHeaderCell>
              )}
              {rowProps.columns.map(({ key, label: name, value, align, className }, at) =>
                value && sort && onSort ? (
                  <SortableHeader
                    key={key}
                    label={name}
                    sortKey={key}
                    sort={sort}
                    onSort={onSort}
                    align={align}
                    width={widths[at]}
                    className={className}
                  />
                ) : (
                  <TableHeaderCell key={key} align={align} width={widths[at]} className={className}>
                    {name}
                  </TableHeaderCell>
                ),
              )}
              {rowProps.actions && <ActionsColumnHeader className={`${headCell} w-12`} />}
            </tr>
          </thead>
          <tbody className="divide-y divide-line">
            <Rows
              rows={rows}
              as="tr"
              height={44}
              draw={(row, place) => (
                <TableRow key={row.id} row={row} isSelected={selected.has(row.id)} {...rowProps} {...place} />
              )}
            />
          </tbody>
        </table>
      }
      cards={
        <ul aria-label={label} className="divide-y divide-line">
          <Rows
            rows={rows}
            as="li"
            height={85}
            draw={(row, place) => (
              <CardRow
                key={row.id}
                row={row}
                isSelected={selected.has(row.id)}
                count={count}
                {...rowProps}
                {...place}
              />
            )}
          />
        </ul>
      }
    />
  );
}

type SelectAllProps = {
  label: string;
  rows: readonly { id: string }[];
  selected: Selection;
  onSelect: Dispatch<SetStateAction<Selection>>;
};

function SelectAll({ label, rows, selected, onSelect }: SelectAllProps) {
  const ids = rows.map(({ id }) => id);
  const state = selectionState(selected, ids);
  // The updater works on the selection as it is when applied, and `ids` holds just the rows given
  // to the list, so records filtered out beforehand are not passed on.
  return (
    <RowCheckbox
      label={`Select all visible ${label.toLowerCase()}`}
      checked={state === 'all'}
      indeterminate={state === 'some'}
      onChange={(isSelected) => onSelect((now) => setSelectedMany(now, ids, isSelected))}
    />
  );
}
