import { useState } from 'react';
import type { Load } from '../../kit/use-load';
import { type Saving, useSaving } from '../../kit/use-saving';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { describeApiError } from '../../lib/requests/api-error';
import type { NegotiateLinkState } from '../review-records';
import { demandPosted } from '../review-writes';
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

export type ReviewPage = {
  token: string;
  state: NegotiateLinkState;
  /** The current version, or the one that was current when it was opened. */
  openId: number;
  /** The version that the editor shows. */
  shownId: number;
  /** Whether the current version's editor holds text that is not saved yet. */
  hasTyped: boolean;
  /** The save of that text. */
  saving: Saving;
  onState: Load<NegotiateLinkState>['put'];
  /** Opens a version as the current one. */
  onOpen: (id: number) => void;
};

/** What the other party can do. The changes run one at a time; the key points are made beside them. */
export function useReviewActions(
  { token, state, openId, shownId, hasTyped, saving, onState, onOpen }: ReviewPage,
  authorName: string,
  typedComment: string,
) {
  // An error may ask for another version to be opened, so it goes once that is done.
  const [failure, setFailure] = useState<{ openId: number; why: string } | null>(null);
  const changing = useSaving();
  const summarising = useSaving();
  useUnseenWrites(() => void readNegotiateLink(token).then(onState, () => {}));

  async function showAnswerOf(call: Call, describe = describeApiError) {
    setFailure(null);
    await call().then(onState, (thrown) => {
      setFailure({ openId, why: describe(thrown) });
      throw thrown;
    });
  }
  const change = (call: Call, describe?: () => string) => changing.save(() => showAnswerOf(call, describe));

  /**
   * The organization can send a new version while somebody reads. Nobody submits or approves one that is not open, or
   * puts a draft over it.
   */
  async function demandOpened() {
    const now = await readNegotiateLink(token);
    if (now.file_id === openId) return now;
    onState(now);
    throw new Error(`A new version has arrived. Open version ${now.version_number} first.`);
  }
  /** Typed text is no part of the version before it is saved, though it looks as if it were. */
  function demandSaved() {
    if (!hasTyped) return;
    onOpen(openId);
    throw new Error('What you have typed in the document is not saved yet. Press “Save edits” there first.');
  }
  /** A new comment may hold the condition under which the organization agrees. */
  function demandRead(now: NegotiateLinkState) {
    const shownIds = state.comments.map(({ id }) => id);
    if (now.comments.every(({ id }) => shownIds.includes(id))) return;
    onState(now);
    throw new Error('The discussion has a new comment. Read it before you approve.');
  }
  async function submit() {
    demandPosted(typedComment);
    await demandOpened();
    demandSaved();
    return submitNegotiateLink(token, authorName);
  }
  async function approve() {
    demandPosted(typedComment);
    const now = await demandOpened();
    demandSaved();
    demandRead(now);
    if (shownId === openId) return acceptNegotiateLink(token, authorName);
    onOpen(openId);
    throw new Error('You were reading an earlier version. The current one is open now: approve it if you agree.');
  }

  return {
    error: failure?.openId === openId ? failure.why : null,
    busy: changing.busy,
    isSummaryBusy: summarising.busy,
    submit: () => change(submit),
    approve: () => change(approve),
    comment: (body: string) => change(() => commentNegotiateLink(token, { author_name: authorName, body })),
    upload: (file: File) =>
      change(async () => {
        await demandOpened();
        // Text that can't be saved must not keep out the file that replaces it.
        if (!saving.error) demandSaved();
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
      summarising.save(() => showAnswerOf(() => refreshNegotiateSummary(token, authorName).then(onlySummary))),
  };
}
