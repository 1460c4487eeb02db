import { useState } from 'react';
import type { Load } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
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

type Change = (now?: NegotiateLinkState) => NegotiateLinkState;
type Call = () => Promise<NegotiateLinkState | Change>;

/** The key points take long. All else in their answer may be older by then than what the page shows. */
const onlySummary =
  (answer: NegotiateLinkState): Change =>
  (now = answer) => {
    const isStale = answer.summary?.stale || answer.file_id !== now.file_id;
    return { ...now, summary: answer.summary && { ...answer.summary, stale: isStale } };
  };

/** What the other party can do. The changes run one at a time; the key points are made beside them. */
export function useReviewActions(token: string, authorName: string, onState: Load<NegotiateLinkState>['put']) {
  const [error, setError] = useState<string | null>(null);
  const changing = useSaving();
  const summarising = useSaving();
  useUnseenWrites(() => void readNegotiateLink(token).then(onState, () => {}));

  async function run(call: Call, describe = describeApiError) {
    setError(null);
    await call().then(onState, (failure) => {
      setError(describe(failure));
      throw failure;
    });
  }
  const change = (call: Call, describe?: () => string) => changing.save(() => run(call, describe));

  /** The organization can upload a new version while somebody reads: nobody approves one that the page did not show. */
  async function approveShown(fileId: number) {
    const now = await readNegotiateLink(token);
    if (now.file_id === fileId) return acceptNegotiateLink(token, authorName);
    onState(now);
    throw new Error(`This agreement has changed since you opened it. Read version ${now.version_number} first.`);
  }

  return {
    error,
    busy: changing.busy,
    isSummaryBusy: summarising.busy,
    submit: () => change(() => submitNegotiateLink(token, authorName)),
    approve: (fileId: number) => change(() => approveShown(fileId)),
    comment: (body: string) => change(() => commentNegotiateLink(token, { author_name: authorName, body })),
    upload: (file: File) => change(() => uploadNegotiateLink(token, file, authorName)),
    reload: () =>
      change(
        () => readNegotiateLink(token),
        () => 'Could not refresh',
      ),
    refreshSummary: () =>
      summarising.save(() => run(() => refreshNegotiateSummary(token, authorName).then(onlySummary))),
  };
}
