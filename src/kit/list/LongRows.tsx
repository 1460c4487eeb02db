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
  as: 'tr' | 'li' | 'div';
  height: number;
  held?: number;
};

/** Renders only the rows in view, with spacers for the others. This module loads with the first long list. */
export default function LongRows({ count, idAt, drawAt, as, height, held }: LongRowsProps) {
  // The virtualizer is mutated in place, so memoised results would never show new rows.
  'use no memo';
  const start = useRef<HTMLElement>(null);
  /** The distance in pixels from the top of the scrolled content to the first row. */
  const [offset, setOffset] = useState(0);
  const virtualizer = useVirtualizer<HTMLElement, HTMLElement>({
    count,
    getItemKey: idAt,
    estimateSize: () => height,
    // On a hidden screen rows measure 0, which would make all of them seem to be in view.
    measureElement: (...row) => measureElement(...row) || height,
    getScrollElement: () => start.current && scrollerOf(start.current),
    observeElementRect: observeHeight,
    initialRect: { width: 0, height: window.innerHeight },
    scrollMargin: offset,
    overscan: 8,
    rangeExtractor: (range) => withHeldRows(range, held, start.current?.parentElement),
  });
  // The offset is measured after every render, because content above the list may have moved it.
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

/** Finds the nearest ancestor that scrolls vertically, skipping the wrapper of a wide table, which scrolls sideways. */
function scrollerOf(element: HTMLElement): HTMLElement {
  const parent = element.parentElement;
  if (!parent) return element;
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent);
}

const offsetIn = (scroller: HTMLElement, element: HTMLElement) =>
  Math.round(element.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop);

/** Ignores the zero height of a hidden screen, which would unmount the rows and mount them again on return. */
const observeHeight: typeof observeElementRect = (virtualizer, report) =>
  observeElementRect(virtualizer, (rect) => {
    if (rect.height > 0) report(rect);
  });

/**
 * Adds the held row, and the one with the focus or an open menu: it stays rendered while it is scrolled out of view, so
 * that the focus isn't lost. Their neighbours are kept too, so that Tab reaches the next row.
 */
function withHeldRows(range: Range, held: number | undefined, rows: HTMLElement | null | undefined) {
  const inUse = rows?.querySelector(':focus, [aria-expanded="true"]')?.closest<HTMLElement>('[data-index]');
  const kept = [held, inUse?.dataset.index].flatMap((index) =>
    index === undefined ? [] : [Number(index) - 1, Number(index), Number(index) + 1],
  );
  const indexes = [...defaultRangeExtractor(range), ...kept.filter((index) => index >= 0 && index < range.count)];
  return [...new Set(indexes)].sort((a, b) => a - b);
}
