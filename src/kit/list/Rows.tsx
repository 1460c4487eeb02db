import { type ReactNode, type RefCallback, Suspense } from 'react';
import { late } from '../late';
import { Gap } from './Gap';

const LongRows = late(async () => (await import('./LongRows')).default);

/** From here on only the rows in view are in the page. Shorter lists stay whole, so that the browser finds text in them. */
const LONG = 200;
/** Drawn while the rest is on its way. */
const FIRST = 30;

/** Where a row of a long list stands. */
export type RowPlace = { index?: number; measure?: RefCallback<HTMLElement> };

type RowsProps<Row> = {
  rows: readonly Row[];
  draw: (row: Row, place: RowPlace) => ReactNode;
  /** What a row is. */
  as: 'tr' | 'li';
  /** Of a usual row; each is measured once it is drawn. */
  height: number;
};

export const isLong = (rows: readonly unknown[]) => rows.length >= LONG;

/** The rows of a list of any length. */
export function Rows<Row extends { id: string }>({ rows, draw, as, height }: RowsProps<Row>) {
  if (!isLong(rows)) return rows.map((row) => draw(row, {}));
  const drawAt = (index: number, measure?: RefCallback<HTMLElement>) => {
    const row = rows[index];
    return row && draw(row, { index, measure });
  };
  const first = Array.from({ length: FIRST }, (_, index) => drawAt(index));
  return (
    <Suspense
      fallback={
        <>
          {first}
          <Gap as={as} height={(rows.length - FIRST) * height} />
        </>
      }
    >
      <LongRows
        count={rows.length}
        idAt={(index) => rows[index]?.id ?? index}
        drawAt={drawAt}
        as={as}
        height={height}
      />
    </Suspense>
  );
}
