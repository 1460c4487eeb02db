/*
 * Draws one record of a list as a table row or as a card around `ListCard`. Both are memoised with
 * `isSameRow` and share `select` for the checkbox. In a virtualized list they also get an index
 * and a `measure` ref through `Rows`, while in a short list both are undefined and the position
 * attributes disappear.
 */
import { type Dispatch, type MouseEvent, memo, type ReactNode, type SetStateAction } from 'react';
import { isEqual } from '../../lib/is-equal';
import { type Column, clampOf } from './columns';
import { ListCard, type ListCardProps } from './ListCard';
import { RowCheckbox } from './RowCheckbox';
import type { RowPlace } from './Rows';
import { hasSelectedText, notePressStart } from './row-press';
import { type Selection, toggleSelected } from './selection';

/** The props that all rows of a list share. */
export type RowProps<Row> = {
  columns: readonly Column<Row>[];
  /** The content of a row's card on narrow screens. */
  card: (row: Row) => Omit<ListCardProps, 'select' | 'onClick'>;
  /** The name of a row for screen readers. */
  nameOf: (row: Row) => string;
  onOpen?: (row: Row) => void;
  /** Renders the last cell of a table row, usually `RowActions`. */
  actions?: (row: Row) => ReactNode;
  /** The state setter of the selection. With `onSelect`, rows get checkboxes. */
  onSelect?: Dispatch<SetStateAction<Selection>>;
};

type DrawnRowProps<Row> = RowProps<Row> & RowPlace & { row: Row; isSelected: boolean };

/**
 * Toggles by id and ignores the value the checkbox reports. Without `onSelect` it returns
 * undefined, so `ListCard` leaves out the space for a checkbox.
 */
const select = <Row extends { id: string }>({ row, isSelected, nameOf, onSelect }: DrawnRowProps<Row>) =>
  onSelect && (
    <RowCheckbox
      label={`Select ${nameOf(row)}`}
      checked={isSelected}
      onChange={() => onSelect((now) => toggleSelected(now, row.id))}
    />
  );

/** Compares `row` by value, because every server response creates new objects even for unchanged rows. */
function isSameRow<Row>(before: DrawnRowProps<Row>, now: DrawnRowProps<Row>) {
  const names = Object.keys({ ...before, ...now }) as (keyof DrawnRowProps<Row>)[];
  // `isEqual` runs only for a `row` whose identity changed. A refetched row with equal fields is
  // skipped, but an `actions` function created anew in each render makes the rows draw again.
  return names.every((name) => Object.is(before[name], now[name]) || (name === 'row' && isEqual(before.row, now.row)));
}

// Memoised by hand: the React compiler caches a list as a whole, so one changed row would re-render all rows.
export const TableRow = memo(function TableRow<Row extends { id: string }>(props: DrawnRowProps<Row>) {
  const { row, columns, isSelected, onOpen, onSelect, actions, index, measure } = props;
  const open = (event: MouseEvent) => {
    // Controls handle their own clicks: the title button already calls `onOpen`, so without this
    // check one click would open the row twice. `data-controls` extends that to the whole checkbox
    // and actions cells, so a near miss does nothing.
    const isOnControl = (event.target as Element).closest('a, button, input, label, [data-controls]');
    if (!isOnControl && !hasSelectedText(event)) onOpen?.(row);
  };
  // ARIA row numbers start at 1 and the header takes it, so index 0 becomes row 2. The virtualizer
  // reads `data-index` to tell which row it measures, and `withHeldRows` looks for it too.
  return (
    <tr
      ref={measure}
      data-row={row.id}
      data-index={index}
      aria-rowindex={index === undefined ? undefined : index + 2}
      onMouseDown={notePressStart}
      onClick={open}
      className={`h-11 transition-colors ${onOpen ? 'cursor-pointer' : ''} ${isSelected ? 'bg-accent-soft/60' : 'hover:bg-hover'}`}
    >
      {onSelect && (
        <td data-controls className="cursor-default pl-4">
          {select(props)}
        </td>
      )}
      {columns.map(({ key, value, cell, hasLink, align, width, className = '' }, at) => {
        const content = cell ? cell(row) : value?.(row);
        const clamp = typeof content === 'string' && clampOf(content, width);
        const text = clamp ? <span className={clamp}>{content}</span> : content;
        if (at > 0) {
          const look = align === 'right' ? 'text-right font-medium text-ink' : 'text-ink-2';
          return (
            <td key={key} className={`px-3 @max-4xl:not-first:px-2 py-1.5 ${look} ${className}`}>
              {text}
            </td>
          );
        }
        // The first column names the row. Its button lets the keyboard open the record, which the
        // row's click handler can't, and a column with `hasLink` goes without it to avoid a link
        // inside a button.
        return (
          <th
            key={key}
            scope="row"
            className={`px-3 @max-4xl:not-first:px-2 py-1.5 text-left font-medium text-ink ${className}`}
          >
            {onOpen && !hasLink ? (
              <button type="button" onClick={() => onOpen(row)} className="block max-w-full text-left">
                {text}
              </button>
            ) : (
              text
            )}
          </th>
        );
      })}
      {actions && (
        <td data-controls className="cursor-default pr-3">
          {actions(row)}
        </td>
      )}
    </tr>
  );
}, isSameRow) as <Row extends { id: string }>(props: DrawnRowProps<Row>) => ReactNode;

type CardRowProps<Row> = DrawnRowProps<Row> & { count?: number };

/**
 * The card needs no check for controls, because `ListCard` puts the click on its main part and
 * keeps the checkbox and actions outside it. `select` and `onClick` come after the spread, so
 * `card` can't replace them.
 */
export const CardRow = memo(function CardRow<Row extends { id: string }>(props: CardRowProps<Row>) {
  const { row, card, isSelected, onOpen, index, measure, count } = props;
  return (
    <li
      ref={measure}
      data-row={row.id}
      data-index={index}
      aria-posinset={index === undefined ? undefined : index + 1}
      aria-setsize={count}
      className={isSelected ? 'bg-accent-soft/60' : ''}
    >
      <ListCard {...card(row)} select={select(props)} onClick={onOpen && (() => onOpen(row))} />
    </li>
  );
}, isSameRow) as <Row extends { id: string }>(props: CardRowProps<Row>) => ReactNode;
