import type { ReactNode } from 'react';
import { ChevronDownIcon } from '../icons';
import type { SortState } from './sort';

type Align = 'left' | 'right';

/**
 * The classes of every header cell. The negative `top` cancels the screen's padding, in which rows would otherwise show
 * above the sticky header. While the bulk bar is shown, the header sticks below it. The bottom line is a shadow,
 * because a table's borders don't move with a sticky cell.
 */
export const headCell =
  'caps -top-5 in-[[data-above-list]~*]:top-5 sticky z-sticky h-9 whitespace-nowrap bg-panel px-3 @max-4xl:not-first:px-2 shadow-[inset_0_-1px_0_var(--color-line)]';
const ALIGN = { left: 'text-left', right: 'text-right' };

type TableHeaderCellProps = { children?: ReactNode; align?: Align; width?: string; className?: string };

/** The header of a column that is not sortable. */
export const TableHeaderCell = ({ children, align = 'left', width, className = '' }: TableHeaderCellProps) => (
  <th scope="col" style={{ width }} className={`${headCell} ${ALIGN[align]} text-ink-3 ${className}`}>
    {children}
  </th>
);

type SortableHeaderProps = {
  label: string;
  sortKey: string;
  sort: SortState;
  onSort: (key: string) => void;
  align?: Align;
  width?: string;
  className?: string;
};

const SPOKEN = { asc: 'sorted ascending', desc: 'sorted descending' };
const ARIA_SORT = { asc: 'ascending', desc: 'descending' } as const;

export function SortableHeader({
  label,
  sortKey,
  sort,
  onSort,
  align = 'left',
  width,
  className = '',
}: SortableHeaderProps) {
  const dir = sort.key === sortKey ? sort.dir : undefined;
  return (
    <th
      scope="col"
      style={{ width }}
      aria-sort={dir && ARIA_SORT[dir]}
      className={`${headCell} ${ALIGN[align]} ${dir ? 'text-ink' : 'text-ink-3'} ${className}`}
    >
      <button
        type="button"
        onClick={() => onSort(sortKey)}
        className={`caps inline-flex h-6 items-center gap-1 align-middle hover:text-ink ${
          align === 'right' ? 'flex-row-reverse' : ''
        }`}
      >
        {label}
        <span className="sr-only">{dir ? SPOKEN[dir] : 'sort'}</span>
        <ChevronDownIcon
          size={12}
          className={`shrink-0 ${dir ? '' : 'opacity-0 group-hover/head:opacity-60 pointer-coarse:opacity-60'} ${dir === 'asc' ? 'rotate-180' : ''}`}
        />
      </button>
    </th>
  );
}
