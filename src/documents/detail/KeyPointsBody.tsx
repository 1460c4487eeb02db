import { useAuth } from '../../auth/AuthProvider';
import { SecondaryButton } from '../../kit/Button';
import { Note } from '../../kit/Note';
import { useSaving } from '../../kit/use-saving';
import { describeApiError } from '../../lib/requests/api-error';
import {
  type Fold,
  Folded,
  filledPoints,
  type PointLabels,
  PointList,
  STALE_SUMMARY,
} from '../../negotiation/key-points';
import { refreshDocumentSummary } from '../../negotiation/negotiation-api';
import type { DocumentSummary } from '../../negotiation/review-records';
import { type BodyProps, Loaded } from './tab-bodies';

const CAPTIONS: PointLabels = {
  counterparty: 'Counterparty',
  term: 'Term',
  payment_terms: 'Payment',
  fees: 'Fees',
  governing_law: 'Governing law',
};

export function KeyPointsBody({ fileId, data: { summary }, actions: { setError }, ...fold }: BodyProps & Fold) {
  const { getToken } = useAuth();
  const { busy, save } = useSaving();

  function refresh() {
    if (!getToken) return;
    setError(null);
    const onFailed = (failure: unknown) => setError(describeApiError(failure));
    void save(() => refreshDocumentSummary(fileId, getToken).then(summary.put, onFailed));
  }

  return (
    <div className="grid grid-cols-1 gap-3">
      <SecondaryButton
        size="sm"
        className="max-md:tap justify-self-end"
        busy={busy}
        disabled={!getToken}
        onClick={refresh}
      >
        Refresh
      </SecondaryButton>
      <Loaded load={summary} what="key points">
        {(loaded) => <Summary summary={loaded ?? { present: false }} {...fold} />}
      </Loaded>
    </div>
  );
}

const Summary = ({ summary, ...fold }: Fold & { summary: DocumentSummary }) => (
  <>
    {summary.stale && <Note tone="warning">{STALE_SUMMARY}</Note>}
    <Folded cut={summary.present && 'md'} {...fold}>
      <p className="text-ink-2">
        {summary.narrative ||
          (summary.present ? 'No narrative yet.' : 'Refresh to generate key points from this document.')}
      </p>
      {summary.present && <PointList points={filledPoints(summary, CAPTIONS)} />}
    </Folded>
  </>
);
