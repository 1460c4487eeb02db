import type { Ref } from 'react';

type GapProps = {
  /** What a row of the list is. */
  as: 'tr' | 'li';
  height: number;
  ref?: Ref<never>;
};

/** Stands in a long list for the rows that are not drawn. */
export const Gap = ({ as: Row, height, ref }: GapProps) => (
  <Row ref={ref} aria-hidden="true" className="border-0!" style={{ height }}>
    {Row === 'tr' && <td className="p-0" style={{ height }} />}
  </Row>
);
