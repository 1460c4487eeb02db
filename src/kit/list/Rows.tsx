import { type ReactNode, type RefCallback, Suspense } from 'react';
import { late } from '../late';
import { Gap } from './Gap';

const LongRows = late(async () => (await import('./LongRows')).default);

/** Lists with at least this many rows are virtualized. Shorter ones render whole, so that find-in-page works. */
const LONG = 200;
/** How many rows of a long list are rendered while the virtualizer's code loads. */
const FIRST = 30;

/** The index and measuring ref that a row gets in a virtualized list. */
export type RowPlace = { index?: number; measure?: RefCallback<HTMLElement> };

type RowsProps<Row> = {
  rows: readonly Row[];
  draw: (row: Row, place: RowPlace) => ReactNode;
  /** The element used for a row. */
  as: 'tr' | 'li' | 'div';
  /** The estimated row height in pixels. Each row is measured once it is rendered. */
  height: number;
  /** The index of a row that is rendered wherever the list is scrolled to, so that it can be shown or focused. */
  held?: number;
};

export const isLong = (rows: readonly unknown[]) => rows.length >= LONG;

/** Renders the rows of a list, virtualized when the list is long. */
export function Rows<Row extends { id: string }>({ rows, draw, as, height, held }: RowsProps<Row>) {
  if (!isLong(rows)) return rows.map((row) => draw(row, {}));
  const drawAt = (index: number, measure?: RefCallback<HTMLElement>) => {
    const row = rows[index];
    return row && draw(row, { index, measure });
  };
  const before = Math.max(0, Math.min((held ?? 0) - FIRST / 2, rows.length - FIRST));
  const first = Array.from({ length: FIRST }, (_, index) => drawAt(before + index));
  return (
    <Suspense
      fallback={
        <>
          {before > 0 && <Gap as={as} height={before * height} />}
          {first}
          <Gap as={as} height={(rows.length - FIRST - before) * height} />
        </>
      }
    >
      <LongRows
        count={rows.length}
        idAt={(index) => rows[index]?.id ?? index}
        drawAt={drawAt}
        as={as}
        height={height}
        held={held}
      />
    </Suspense>
  );
}
