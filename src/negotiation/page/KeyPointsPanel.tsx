import { useState } from 'react';
import { Folded, filledPoints, isFilledText, type PointLabels, PointList, STALE_SUMMARY } from '../key-points';
import type { DocumentSummary } from '../review-records';

const KEY_POINT_LABELS: PointLabels = {
  our_party: 'Our party',
  counterparty: 'Counterparty',
  effective_date: 'Effective',
  end_date: 'End',
  term: 'Term',
  renewal: 'Renewal',
  termination: 'Termination',
  payment_terms: 'Payment terms',
  fees: 'Fees',
  governing_law: 'Governing law',
};

export function KeyPointsPanel({ summary }: { summary?: DocumentSummary | null }) {
  const [isOpen, setOpen] = useState(false);
  if (!summary?.present) {
    return (
      <p className="text-ink-3">
        Key points are not ready yet. The organization can refresh the summary from the document.
      </p>
    );
  }
  const { stale, narrative } = summary;
  const points = filledPoints(summary, KEY_POINT_LABELS);
  const listed = summary.points?.obligations;
  const obligations = Array.isArray(listed) ? [...new Set(listed.filter(isFilledText))] : [];
  const isLong = Boolean(narrative) || points.length > 3 || obligations.length > 0;
  return (
    <Folded cut={isLong && 'sm'} isOpen={isOpen} onOpen={setOpen}>
      {stale && <p className="text-warning text-xs">{STALE_SUMMARY}</p>}
      {narrative && <p className="text-ink-2">{narrative}</p>}
      <PointList points={points} />
      {obligations.length > 0 && (
        <ul className="list-disc space-y-1 pl-4 text-ink-2">
          {obligations.map((obligation) => (
            <li key={obligation}>{obligation}</li>
          ))}
        </ul>
      )}
    </Folded>
  );
}
