import { useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import type { FileVersion } from '../../files/stored-file';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import { useTyped } from '../../kit/use-typed';
import { joinEmailList, parseEmailList } from '../../lib/formats/email-list';
import type { TokenGetter } from '../../lib/requests/api';
import { describeApiError } from '../../lib/requests/api-error';
import { asShown, changedSinceOpened } from '../../lib/requests/same-record';
import type { ReviewOutcome, ReviewTexts } from '../../negotiation/AskForReviewDialog';
import {
  acceptNegotiate,
  closeNegotiate,
  commentNegotiate,
  demandShownDraft,
  getNegotiate,
  startNegotiate,
  uploadNegotiateVersion,
} from '../../negotiation/negotiation-api';
import { isApproved, type Negotiation } from '../../negotiation/review-records';
import { demandPosted } from '../../negotiation/review-writes';
import type { DetailActions } from './use-document-actions';
import type { DocumentData } from './use-document-data';

const DEFAULT_SUBJECT = 'Please review this agreement';

/** The review of a document, as the inputs of its panel and its dialog. Failures go to the page's error line. */
export function useDocumentReview(
  { id: fileId, version_number }: FileVersion,
  { refreshes, refresh }: DocumentData,
  { error, setError, openFound, openWritten }: DetailActions,
  showTab: (tab: 'negotiation' | 'activity') => void,
) {
  const { me, getToken } = useAuth();
  const memberName = me?.user.display_name?.trim() || me?.user.email?.split('@')[0] || 'Someone';
  const defaultNote = `${memberName} asked you to review this agreement.`;

  // The review is kept outside its load, so that it stays on screen while the page goes on to another version.
  const [review, setReview] = useState<Negotiation | null>(null);
  const [firstId] = useState(fileId);
  const [readId, setReadId] = useState<number | null>(null);
  /** Whether a draft is new or accepted since the last read, or since the list from which the page was opened. */
  function isNews(draftId: number, next: Negotiation) {
    if (review) {
      const isNewlyAccepted = isApproved(next) && !isApproved(review);
      return draftId !== review.current_file_id || isNewlyAccepted;
    }
    const draft = next.versions.find(({ id }) => id === draftId);
    return fileId === firstId && draft !== undefined && draft.version_number > version_number;
  }
  async function showReview(next: Negotiation | null, open = openFound) {
    const draftId = next?.current_file_id;
    if (draftId && draftId !== fileId && isNews(draftId, next)) {
      // The draft opens before its review shows. "Accepted" would otherwise stand beside the draft from before it.
      const isOpen = await open(draftId);
      if (!isOpen) return;
    }
    setReview((now) => {
      if (!next || next.link || next.id !== now?.id) return next;
      // Not every answer repeats the link.
      return { ...next, link: now.link };
    });
  }
  const load = useLoad(getToken && (() => getNegotiate(fileId, getToken)), [fileId, getToken, refreshes], {
    onLoaded(loaded) {
      void showReview(loaded);
      // Done at each later reading too, it would take people away from the tab in which they read or write.
      if (loaded?.ball === 'us' && readId !== fileId) showTab('negotiation');
      setReadId(fileId);
    },
    onFailed(why) {
      if (review) setError(why);
    },
  });
  async function showAnswer(answer: Negotiation | null) {
    load.put(answer);
    await showReview(answer, openWritten);
  }

  const [texts, setTexts] = useState<ReviewTexts>({ email: '', name: '', subject: DEFAULT_SUBJECT, note: '' });
  const [dialog, setDialog] = useState<{ outcome: ReviewOutcome | null } | null>(null);
  const subject = texts.subject.trim() || DEFAULT_SUBJECT;
  const note = texts.note.trim();

  const [reply, setReply] = useTyped(`comment in review ${review?.id}`, '');
  const { busy, save } = useSaving();
  const attempt = (action: (getToken: TokenGetter) => Promise<unknown>) =>
    save(async () => {
      if (!getToken) throw new Error('Not signed in');
      setError(null);
      await action(getToken).catch((failure) => {
        setError(describeApiError(failure));
        throw failure;
      });
    });

  const sendLink = () =>
    attempt(async (getToken) => {
      // Sent over another review, the link would show its discussion to somebody else, and void the link of its party.
      await asShown({
        shown: review,
        read: () => getNegotiate(fileId, getToken),
        sees: (now) => now && [now.id, now.counterparty_email],
        show: showAnswer,
        what: 'The review of this document',
      });
      const email = review?.counterparty_email || joinEmailList(texts.email);
      // The link shows its visitors this name as their own, so several people would all act under it.
      const isForOne = parseEmailList(email).length === 1;
      const name = isForOne ? review?.counterparty_name || texts.name.trim() : '';
      const message = note || review?.message || defaultNote;
      const answer = await startNegotiate(fileId, { email, name, message, subject, notify: true }, getToken);
      // The old link is void now, and must not stand in for a new one that the answer leaves out.
      setReview(null);
      await showAnswer(answer);
      setDialog({ outcome: { link: answer.link ?? '', emailSent: answer.email_sent === true, email } });
      showTab('negotiation');
    });

  const settle = (write: (getToken: TokenGetter) => Promise<Negotiation | null>) =>
    attempt(async (getToken) => {
      const answer = await write(getToken);
      await showAnswer(answer);
      if (!answer) showTab('activity');
      setDialog(null);
      refresh();
    });

  const shared = {
    busy,
    shownId: fileId,
    onResend: sendLink,
    onAccept: () =>
      settle(async (getToken) => {
        demandPosted(reply);
        const now = await demandShownDraft(fileId, review, getToken);
        const shownIds = review?.comments.map(({ id }) => id) ?? [];
        // A new comment may hold the condition under which the other party agrees.
        if (now?.comments.some(({ id }) => !shownIds.includes(id))) {
          await showAnswer(now);
          throw changedSinceOpened('The discussion of this review');
        }
        return acceptNegotiate(fileId, getToken);
      }),
    async onEnd() {
      const isSure = await askConfirm({
        title: 'End this review?',
        message: 'Its discussion leaves this page, and its link stops working. This cannot be undone.',
        confirmLabel: 'End review',
      });
      if (!isSure) return;
      await settle(async (getToken) => {
        await closeNegotiate(fileId, getToken);
        // Nobody can post it any more, so the browser must not ask about it.
        setReply('');
        return null;
      });
    },
  };

  return {
    /** Shows the running review, or asks for one. */
    open() {
      if (review) return showTab('negotiation');
      setError(null);
      setTexts({ ...texts, subject, note: note || defaultNote });
      setDialog({ outcome: null });
    },
    panel: review && {
      ...shared,
      review,
      onRefresh() {
        setError(null);
        refresh();
      },
      reply,
      onReply: setReply,
      onComment: () =>
        attempt(async (getToken) => {
          await showAnswer(await commentNegotiate(fileId, reply.trim(), getToken));
          setReply('');
        }),
      onUploadVersion: (file: File) =>
        attempt(async (getToken) => {
          await demandShownDraft(fileId, review, getToken);
          const answer = await uploadNegotiateVersion(fileId, file, getToken);
          const draftId = answer.uploaded_file_id ?? answer.current_file_id;
          await showAnswer({ ...answer, current_file_id: draftId });
          if (!draftId) refresh();
        }),
    },
    dialog: dialog && {
      ...shared,
      review,
      texts,
      error,
      outcome: dialog.outcome,
      onTexts: setTexts,
      onStart: sendLink,
      onClose() {
        setDialog(null);
        if (review) showTab('negotiation');
        refresh();
      },
    },
  };
}
