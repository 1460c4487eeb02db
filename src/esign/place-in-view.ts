import { keptOnPage, type PageBox, type PagePoint } from '../files/preview/page-geometry';
import { defaultFieldSize, type FieldType } from './signature-fields';

/** A place on one of a document's pages, which are counted from 0. */
export type PagePlace = PagePoint & { page: number };

/** The part of a page that is in sight: its height on the screen, and its edges in percent of the page. */
function partInSight(sheet: Element) {
  const { top, bottom, height } = sheet.getBoundingClientRect();
  let from = Math.max(top, 0);
  let to = Math.min(bottom, window.innerHeight);
  for (let box = sheet.parentElement; box; box = box.parentElement) {
    if (getComputedStyle(box).overflowY === 'visible') continue;
    const edges = box.getBoundingClientRect();
    from = Math.max(from, edges.top);
    to = Math.min(to, edges.bottom);
  }
  const percent = (at: number) => (height > 0 ? (100 * (at - top)) / height : 0);
  return { shown: to - from, from: percent(from), to: percent(to) };
}

/** The gap between fields, in percent of the page. */
const GAP = 1.5;

const overlap = (one: PageBox, other: PageBox) =>
  one.x < other.x + other.width + GAP &&
  other.x < one.x + one.width + GAP &&
  one.y < other.y + other.height + GAP &&
  other.y < one.y + one.height + GAP;

/**
 * Where a field goes whose button was pressed: on the page that fills most of the view, into the part in sight, and not
 * on another field while there is room. `sheets` are the drawn pages in order, and `margin` is kept on the left and top.
 */
export function placeInView(
  type: FieldType,
  sheets: Iterable<Element>,
  fields: readonly (PageBox & PagePlace)[],
  margin: number,
): PagePlace {
  const parts = [...sheets].map((sheet, page) => ({ page, ...partInSight(sheet) }));
  const [largest] = parts.sort((a, b) => b.shown - a.shown);
  const { page, from, to } = largest ?? { page: 0, from: 0, to: 0 };
  const size = defaultFieldSize(type);
  const others = fields.filter((field) => field.page === page);
  const first = { x: margin, y: Math.max(margin, from + GAP) };
  for (let x = first.x; x + size.width <= 100; x += size.width + GAP) {
    for (let y = first.y; y + size.height <= Math.min(to, 100); y += GAP) {
      if (!others.some((other) => overlap({ x, y, ...size }, other))) return { page, x, y };
    }
  }
  const { x, y } = keptOnPage({ ...first, ...size });
  return { page, x, y };
}
