import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useIsWide } from '../../lib/device/use-matches';
import { Surface } from '../Surface';

type ResponsiveListProps = {
  table: ReactNode;
  /** The table's least width in px. With less room, the table scrolls sideways. */
  minWidth?: number;
  cards: ReactNode;
  className?: string;
  /** Whether the list is wrapped in a card. */
  framed?: boolean;
};

/** Renders a table on wide screens and cards on narrow ones, never both. */
export function ResponsiveList({ table, minWidth = 760, cards, className = '', framed = true }: ResponsiveListProps) {
  const content = useIsWide() ? (
    <TableBox minWidth={minWidth}>{table}</TableBox>
  ) : (
    <div className="divide-y divide-line">{cards}</div>
  );
  return framed ? (
    <Surface className={`overflow-clip ${className}`}>{content}</Surface>
  ) : (
    <div className={className}>{content}</div>
  );
}

type TableBoxProps = {
  minWidth: number;
  /** Zero lets the keyboard scroll a table without controls. */
  tabIndex?: 0;
  children: ReactNode;
};

/** The table's box scrolls only when the table does not fit: column heads can't stick from inside a scrolling box. */
export function TableBox({ minWidth, tabIndex, children }: TableBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  const [fits, setFits] = useState(true);
  useLayoutEffect(() => {
    const element = box.current;
    if (!element) return;
    const observer = new ResizeObserver(() => setFits(element.clientWidth >= minWidth));
    observer.observe(element);
    return () => observer.disconnect();
  }, [minWidth]);
  return (
    <div
      ref={box}
      tabIndex={tabIndex}
      className={`-outline-offset-2 @container relative ${fits ? '' : 'overflow-x-auto overflow-y-hidden'}`}
    >
      <div style={{ minWidth }}>{children}</div>
    </div>
  );
}
