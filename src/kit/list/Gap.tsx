import type { Ref } from 'react';

type GapProps = {
  /** The element that the list uses for its rows. */
  as: 'tr' | 'li' | 'div';
  height: number;
  ref?: Ref<never>;
};

/** A spacer that takes the place of the unrendered rows of a long list. */
export const Gap = ({ as: Row, height, ref }: GapProps) => (
  <Row ref={ref} aria-hidden="true" className="border-0!" style={{ height }}>
    {Row === 'tr' && <td className="p-0" style={{ height }} />}
  </Row>
);
