import type { ReactNode } from 'react';
import { LinkButton } from '../kit/Button';
import type { DocumentSummary, KeyPoint } from './review-records';

export const STALE_SUMMARY = 'Summary may be from an earlier version.';

export const isFilledText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

export type PointLabels = Partial<Record<KeyPoint, string>>;

/** The points of a summary that say something, in the order of `labels`. */
export const filledPoints = ({ points }: DocumentSummary, labels: PointLabels) =>
  Object.entries(labels).flatMap(([point, label]) => {
    const value = points?.[point as KeyPoint];
    return isFilledText(value) ? { label, value } : [];
  });

export const PointList = ({ points }: { points: ReturnType<typeof filledPoints> }) =>
  points.length > 0 && (
    <dl className="grid grid-cols-1 gap-2">
      {points.map(({ label, value }) => (
        <div key={label}>
          <dt className="text-ink-3 text-xs">{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );

// The fade is measured from the top, so that content that fits is not faded.
const CUTS = {
  sm: 'max-h-38 overflow-hidden [mask-image:linear-gradient(black_7rem,transparent_9.5rem)]',
  md: 'max-h-44 overflow-hidden [mask-image:linear-gradient(black_8.5rem,transparent_11rem)]',
};

export type Fold = { isOpen: boolean; onOpen: (isOpen: boolean) => void };
type FoldedProps = Fold & { cut: keyof typeof CUTS | false; children: ReactNode };

/** A column of text that is cut to the height `cut` until "Show more" is pressed. Without `cut` it shows whole. */
export function Folded({ cut, isOpen, onOpen, children }: FoldedProps) {
  return (
    <div>
      <div className={`grid grid-cols-1 gap-3 [overflow-wrap:anywhere] ${cut && !isOpen ? CUTS[cut] : ''}`}>
        {children}
      </div>
      {cut && (
        <LinkButton aria-expanded={isOpen} className="max-md:tap mt-1 min-h-6" onClick={() => onOpen(!isOpen)}>
          {isOpen ? 'Show less' : 'Show more'}
        </LinkButton>
      )}
    </div>
  );
}
