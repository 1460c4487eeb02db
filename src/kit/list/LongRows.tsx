import {
  defaultRangeExtractor,
  measureElement,
  observeElementRect,
  type Range,
  useVirtualizer,
} from '@tanstack/react-virtual';
import { Fragment, type ReactNode, type Ref, type RefCallback, useLayoutEffect, useRef, useState } from 'react';
import { Gap } from './Gap';

type LongRowsProps = {
  count: number;
  idAt: (index: number) => string | number;
  drawAt: (index: number, measure: RefCallback<HTMLElement>) => ReactNode;
  as: 'tr' | 'li';
  height: number;
};

/** Draws the rows in view and leaves gaps for the others. Loaded with the first long list. */
export default function LongRows({ count, idAt, drawAt, as, height }: LongRowsProps) {
  // The virtualizer changes in place: remembered results would never show another row.
  'use no memo';
  const start = useRef<HTMLElement>(null);
  /** How far below the top of the scrolled content the rows begin. */
  const [offset, setOffset] = useState(0);
  const virtualizer = useVirtualizer<HTMLElement, HTMLElement>({
    count,
    getItemKey: idAt,
    estimateSize: () => height,
    // On a hidden screen every row measures nothing, and then they would all seem to be in view.
    measureElement: (...row) => measureElement(...row) || height,
    getScrollElement: () => start.current && scrollerOf(start.current),
    observeElementRect: observeHeight,
    initialRect: { width: 0, height: window.innerHeight },
    scrollMargin: offset,
    overscan: 8,
    rangeExtractor: (range) => withHeldRow(range, start.current?.parentElement),
  });
  // Whatever was drawn anew above the list may have moved it.
  useLayoutEffect(() => {
    if (start.current) setOffset(offsetIn(scrollerOf(start.current), start.current));
  });

  const items = virtualizer.getVirtualItems();
  const end = offset + virtualizer.getTotalSize();
  return (
    <>
      <Gap ref={start as Ref<never>} as={as} height={(items[0]?.start ?? end) - offset} />
      {items.map((item, at) => {
        const rest = (items[at + 1]?.start ?? end) - item.end;
        return (
          <Fragment key={item.key}>
            {drawAt(item.index, virtualizer.measureElement)}
            {rest > 0 && <Gap as={as} height={rest} />}
          </Fragment>
        );
      })}
    </>
  );
}

/** The box of a wide table only scrolls sideways. */
function scrollerOf(element: HTMLElement): HTMLElement {
  const parent = element.parentElement;
  if (!parent) return element;
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent);
}

const offsetIn = (scroller: HTMLElement, element: HTMLElement) =>
  Math.round(element.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop);

/** A hidden screen has no height either: its rows would go, and be drawn anew when it comes back. */
const observeHeight: typeof observeElementRect = (virtualizer, report) =>
  observeElementRect(virtualizer, (rect) => rect.height > 0 && report(rect));

/**
 * The row with the focus or an open menu stays while it is scrolled out of view, and its neighbours with it: the focus
 * would be lost, and the next Tab would not lead to the next row.
 */
function withHeldRow(range: Range, rows: HTMLElement | null | undefined) {
  const indexes = defaultRangeExtractor(range);
  const held = rows?.querySelector(':focus, [aria-expanded="true"]')?.closest<HTMLElement>('[data-index]');
  if (!held) return indexes;
  const index = Number(held.dataset.index);
  const kept = [index - 1, index, index + 1].filter((one) => one >= 0 && one < range.count);
  return [...new Set([...indexes, ...kept])].sort((a, b) => a - b);
}
