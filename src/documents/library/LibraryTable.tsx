import type { ComponentProps, MouseEvent, ReactNode } from 'react';
import { headCell, TableHeaderCell } from '../../kit/list/header-cells';
import { ResponsiveList } from '../../kit/list/ResponsiveList';
import { hasSelectedText, notePressStart } from '../../kit/list/row-press';
import { ActionsColumnHeader } from '../../kit/pop-ups/RowActions';

type LibraryTableProps = {
  label: string;
  /** The header cells before the column of actions. */
  head: ReactNode;
  rows: ReactNode;
  cards: ReactNode;
};

/** The frame of both tabs' lists. Their rows are of several kinds, which the kit's `List` does not allow. */
export const LibraryTable = ({ label, head, rows, cards }: LibraryTableProps) => (
  <ResponsiveList
    table={
      <table aria-label={label} className="figures w-full table-fixed">
        <thead>
          <tr>
            {head}
            <TableHeaderCell className="w-28">Last activity</TableHeaderCell>
            <ActionsColumnHeader className={`${headCell} w-20!`} />
          </tr>
        </thead>
        <tbody className="divide-y divide-line">{rows}</tbody>
      </table>
    }
    cards={
      <ul aria-label={label} className="divide-y divide-line">
        {cards}
      </ul>
    }
  />
);

/** The click handler of a row that opens something. Clicks on the row's own controls are left to them. */
export const rowClick = (open: () => void) => (event: MouseEvent) => {
  const isOnControl = (event.target as Element).closest('button, label, [data-controls]');
  if (!isOnControl && !hasSelectedText(event)) open();
};

type RowProps = ComponentProps<'tr'> & { onOpen: () => void; isSelected?: boolean };

export const Row = ({ onOpen, isSelected, className = '', ...row }: RowProps) => (
  <tr
    {...row}
    onMouseDown={notePressStart}
    onClick={rowClick(onOpen)}
    className={`h-11 cursor-pointer transition-colors ${isSelected ? 'bg-accent-soft/60' : 'hover:bg-hover'} ${className}`}
  />
);

const PADDING = 'px-3 @max-4xl:not-first:px-2 py-1.5';

export const NameCell = ({ children }: { children: ReactNode }) => (
  <th scope="row" className={`${PADDING} text-left font-medium text-ink`}>
    {children}
  </th>
);

export const Cell = ({ children }: { children?: ReactNode }) => (
  <td className={`${PADDING} truncate text-ink-2`}>{children}</td>
);

/** A cell in which a click does not open the row. */
export const ControlsCell = ({ children, className = PADDING }: { children: ReactNode; className?: string }) => (
  <td data-controls className={`cursor-default text-ink-2 ${className}`}>
    {children}
  </td>
);

/** A name of at most two lines, whole in its tooltip. */
export const Name = ({ children }: { children: string }) => (
  <span title={children} className="line-clamp-2 [overflow-wrap:anywhere]">
    {children}
  </span>
);
