import { useState } from 'react';
import { useSaving } from '../../kit/use-saving';
import { describeApiError } from '../../lib/requests/api-error';
import type { NegotiateLinkState } from '../review-records';
import { readNegotiateLink } from './review-link';
import {
  acceptNegotiateLink,
  commentNegotiateLink,
  refreshNegotiateSummary,
  submitNegotiateLink,
  uploadNegotiateLink,
} from './review-link-api';

type Call = () => Promise<NegotiateLinkState>;

/** What the other party can do. The changes run one at a time; the key points are made beside them. */
export function useReviewActions(token: string, authorName: string, onState: (state: NegotiateLinkState) => void) {
  const [error, setError] = useState<string | null>(null);
  const changing = useSaving();
  const summarising = useSaving();

  async function run(call: Call, describe = describeApiError) {
    setError(null);
    await call().then(onState, (failure) => {
      setError(describe(failure));
      throw failure;
    });
  }
  const change = (call: Call, describe?: () => string) => changing.save(() => run(call, describe));

  return {
    error,
    busy: changing.busy,
    isSummaryBusy: summarising.busy,
    submit: () => change(() => submitNegotiateLink(token, authorName)),
    approve: () => change(() => acceptNegotiateLink(token, authorName)),
    comment: (body: string) => change(() => commentNegotiateLink(token, { author_name: authorName, body })),
    upload: (file: File) => change(() => uploadNegotiateLink(token, file, authorName)),
    reload: () =>
      change(
        () => readNegotiateLink(token),
        () => 'Could not refresh',
      ),
    refreshSummary: () => summarising.save(() => run(() => refreshNegotiateSummary(token, authorName))),
  };
}
