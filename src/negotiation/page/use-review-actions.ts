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
export function useReviewActions(
  token: string,
  authorName: string,
  onState: Load<NegotiateLinkState>['put'],
  /** Opens a version as the current one. */
  onOpen: (id: number) => void,
) {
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

  /** The organization can send a new version while somebody reads: nobody submits or approves one that is not open. */
  async function demandOpened(openId: number) {
    const now = await readNegotiateLink(token);
    if (now.file_id === openId) return;
    onState(now);
    throw new Error(`A new version has arrived. Open version ${now.version_number} first.`);
  }
  async function submit(openId: number) {
    await demandOpened(openId);
    return submitNegotiateLink(token, authorName);
  }
  async function approve(openId: number, shownId: number) {
    await demandOpened(openId);
    if (shownId === openId) return acceptNegotiateLink(token, authorName);
    onOpen(openId);
    throw new Error('You were reading an earlier version. The current one is open now: approve it if you agree.');
  }

  return {
    error,
    busy: changing.busy,
    isSummaryBusy: summarising.busy,
    submit: (openId: number) => change(() => submit(openId)),
    approve: (openId: number, shownId: number) => change(() => approve(openId, shownId)),
    comment: (body: string) => change(() => commentNegotiateLink(token, { author_name: authorName, body })),
    upload: (file: File) =>
      change(async () => {
        const answer = await uploadNegotiateLink(token, file, authorName);
        onOpen(answer.file_id);
        return answer;
      }),
    reload: () =>
      change(
        () => readNegotiateLink(token),
        () => 'Could not refresh',
      ),
    refreshSummary: () =>
      summarising.save(() => run(() => refreshNegotiateSummary(token, authorName).then(onlySummary))),
  };
}
