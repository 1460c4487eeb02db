import type { ReactNode } from 'react';
import { useIsWide } from '../../lib/device/use-matches';
import { Surface } from '../Surface';

type ResponsiveListProps = {
  /** At most 47.5rem wide at its narrowest. */
  table: ReactNode;
  cards: ReactNode;
  className?: string;
  /** On a card of its own. */
  framed?: boolean;
};

/** One list as a table, or on narrow screens as cards. Only what shows is in the page. */
export function ResponsiveList({ table, cards, className = '', framed = true }: ResponsiveListProps) {
  const content = useIsWide() ? (
    <div className="@container">
      {/* Heads stick to the screen only while no box around the table scrolls. */}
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
