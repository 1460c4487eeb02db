import type { ReactNode } from 'react';
import { useIsWide } from '../../lib/device/use-matches';
import { Surface } from '../Surface';

type ResponsiveListProps = {
  /** The table's minimum width must not exceed 47.5rem. */
  table: ReactNode;
  cards: ReactNode;
  className?: string;
  /** Whether the list is wrapped in a card. */
  framed?: boolean;
};

/** Renders a table on wide screens and cards on narrow ones, never both. */
export function ResponsiveList({ table, cards, className = '', framed = true }: ResponsiveListProps) {
  const content = useIsWide() ? (
    <div className="@container">
      {/* Sticky headers need a wrapper that doesn't scroll, so it scrolls only when the table can't fit. */}
      <div className="@max-[47.5rem]:overflow-x-auto @max-[47.5rem]:overflow-y-hidden relative">{table}</div>
    </div>
  ) : (
    <div className="divide-y divide-line">{cards}</div>
  );
  return framed ? (
    <Surface className={`overflow-clip ${className}`}>{content}</Surface>
  ) : (
    <div className={className}>{content}</div>
  );
}
