import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigate } from 'react-router';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useLoad } from '../../kit/use-load';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { formatDateTimeWithZone } from '../../lib/formats/dates';
import { pluralize } from '../../lib/formats/plural';
import { turnPage } from '../../lib/leaving';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown } from '../../lib/requests/same-record';
import { ifThere } from '../../lib/requests/writes';
import {
  cancelNewsletterIssue,
  deleteNewsletterIssue,
  duplicateNewsletterIssue,
  fetchNewsletterIssue,
  fetchNewsletterIssueRecipients,
  type NewsletterIssue,
  scheduleNewsletterIssue,
  unscheduleNewsletterIssue,
} from '../../newsletter/newsletter-api';
import { ADMIN } from '../../site-frame/admin-addresses';
import { confirmDeletion, contentOf, isFullEmailDocument, isTextEditable, textOf } from './campaign';
import type { Mailing, RecipientsMode } from './RecipientsDialog';
import { releaseOnce } from './release-once';
import { useCampaignText } from './use-campaign-text';

export type CampaignTab = 'editor' | 'html' | 'preview' | 'delivery';

const POLL_INTERVAL = 3000;

const textTab = (issue: NewsletterIssue): CampaignTab =>
  isFullEmailDocument(textOf(issue).html_body) ? 'html' : 'editor';
const firstTab = (issue: NewsletterIssue) => (issue.status === 'draft' ? textTab(issue) : 'delivery');

const releasedText = ({ subscriber_count }: NewsletterIssue) =>
  `Released to ${pluralize(subscriber_count, 'subscriber')}. Sending in the background.`;

const agrees = (title: string, message: string, confirmLabel: string) =>
  askConfirm({ title, message, confirmLabel, tone: 'accent' });

/** Reads a campaign's recipients, and reads the campaign and them again and again while it is being sent. */
function useDelivery(issue: NewsletterIssue, onIssue: (issue: NewsletterIssue) => void, getToken: TokenGetter) {
  // While a campaign is being sent, its rows stay on screen between the reads.
  const recipients = useLoad(
    issue.status === 'draft' ? null : () => fetchNewsletterIssueRecipients(issue.id, getToken),
    [issue.status === 'sending' || issue],
  );
  // A new read drops the one under way: a list that takes longer than the interval would never show.
  const readRecipients = useEffectEvent(() => {
    if (!recipients.loading) recipients.reload();
  });
  useEffect(() => {
    if (issue.status !== 'sending') return;
    let isCurrent = true;
    const timer = setInterval(async () => {
      readRecipients();
      const polled = await fetchNewsletterIssue(issue.id, getToken).catch(() => null);
      if (polled && isCurrent) onIssue(polled);
    }, POLL_INTERVAL);
    return () => {
      isCurrent = false;
      clearInterval(timer);
    };
  }, [issue, onIssue, getToken]);
  return recipients;
}

/** One campaign in its editor, with all that can be done with it. */
export function useCampaign(loaded: NewsletterIssue, getToken: TokenGetter) {
  const navigate = useNavigate();
  const isMounted = useIsMounted();
  const [issue, setIssue] = useState(loaded);
  const [tab, setTab] = useState(firstTab(loaded));
  const [message, setMessage] = useState('');
  const [choosing, setChoosing] = useState<RecipientsMode | null>(null);
  /** Stays when the dialog gives way to what a colleague has changed. Without it, the next press would mail everybody. */
  const [confirmed, setConfirmed] = useState<Mailing | null>(null);
  const { busy, error, setError, save } = useSaving();
  // A text that can be edited stays on the screen, so that the next press still sees what a colleague has changed.
  const follow = (now: NewsletterIssue) =>
    setIssue(({ subject, html_body }) => (isTextEditable(now) ? { ...now, subject, html_body } : now));
  const recipients = useDelivery(issue, follow, getToken);
  // A campaign whose schedule was cancelled has no Delivery tab any more.
  if (tab === 'delivery' && issue.status === 'draft') setTab(firstTab(issue));

  const { id } = issue;
  const read = () => fetchNewsletterIssue(id, getToken);
  const readAgain = () => void read().then(follow, () => {});
  useUnseenWrites(readAgain);

  /** Shows what a colleague has changed, below what was typed here. */
  function showChanged(now: NewsletterIssue) {
    setIssue(now);
    setChoosing(null);
    if (tab === 'delivery' || tab === 'preview') setTab(textTab(now));
  }
  function endChoosing() {
    setChoosing(null);
    setConfirmed(null);
  }
  const { text, isTextOpen, setSubject, setBody, storeText } = useCampaignText({
    issue,
    isOnScreen: tab !== 'delivery',
    busy,
    getToken,
    read,
    onSaved: setIssue,
    onUnseen: showChanged,
  });

  const change = (send: () => Promise<NewsletterIssue>, describe: (answer: NewsletterIssue) => string) =>
    save(async () => {
      setMessage('');
      const answer = await send().catch((failure) => {
        readAgain();
        throw failure;
      });
      setIssue((now) => ({ ...now, ...answer }));
      setMessage(describe(answer));
    });
  const deliver: typeof change = async (send, describe) => {
    const isDone = await change(send, describe);
    if (isDone) {
      endChoosing();
      setTab('delivery');
    }
    return isDone;
  };
  const leave = (send: () => Promise<string>) =>
    save(async () => {
      setMessage('');
      const address = await send();
      if (isMounted.current) await navigate(`${address}/`);
    });

  function confirmRecipients(mailing: Mailing) {
    setConfirmed(mailing);
    const { subscriberIds, localTime } = mailing;
    const send = async () => {
      if (localTime && !(Date.parse(localTime) > Date.now())) throw new Error('Choose a time in the future.');
      await storeText({ isMailing: true });
      if (!localTime) return releaseOnce(id, getToken, { subscriber_ids: subscriberIds });
      const scheduled_at = new Date(localTime).toISOString();
      return scheduleNewsletterIssue(id, getToken, { scheduled_at, subscriber_ids: subscriberIds });
    };
    return deliver(send, (answer) => {
      if (localTime)
        return `Scheduled for ${formatDateTimeWithZone(answer.scheduled_at)}. Cancel schedule to edit again.`;
      if (issue.status === 'draft') return releasedText(answer);
      return `Resend queued for ${pluralize(subscriberIds.length, 'subscriber')}.`;
    });
  }

  /** Sends to the recipients that the campaign has already. */
  const releaseAsShown = () => storeText({ isMailing: true }).then(() => releaseOnce(id, getToken));

  const actions = {
    saveText: () =>
      change(
        () => storeText(),
        () => (issue.status === 'draft' ? 'Draft saved.' : 'Campaign updated.'),
      ),
    choose(mode: RecipientsMode) {
      setError(null);
      setChoosing(mode);
    },
    endChoosing,
    confirmRecipients,
    async cancelSchedule() {
      const why = 'The campaign returns to draft so you can edit it again.';
      if (!(await agrees('Cancel this schedule?', why, 'Cancel schedule'))) return;
      await change(
        () => unscheduleNewsletterIssue(id, getToken),
        () => 'Schedule cancelled. You can edit the draft again.',
      );
    },
    async releaseNow() {
      const why = 'Send immediately instead of waiting for the scheduled time.';
      if (await agrees('Release now?', why, 'Release now')) await deliver(releaseAsShown, releasedText);
    },
    retryFailed: () => deliver(releaseAsShown, () => 'Retrying failed recipients in the background.'),
    async cancelRemaining() {
      const why = 'Unsent deliveries for this issue will stop.';
      if (!(await agrees('Cancel remaining sends?', why, 'Cancel sends'))) return;
      await change(
        () => cancelNewsletterIssue(id, getToken),
        () => 'Remaining sends cancelled.',
      );
    },
    duplicate() {
      const openCopy = () =>
        void leave(async () => {
          await storeText();
          return ADMIN.issue((await duplicateNewsletterIssue(id, getToken)).id);
        });
      // What waits for the text to be open again is not stored, and would be lost.
      if (isTextOpen) openCopy();
      else turnPage(openCopy);
    },
    async remove() {
      if (!(await confirmDeletion(issue))) return;
      await leave(async () => {
        await asShown({
          shown: issue,
          read: () => ifThere(read()),
          sees: contentOf,
          show: showChanged,
          what: 'This campaign',
        });
        await deleteNewsletterIssue(id, getToken);
        return ADMIN.issues;
      });
    },
  };

  return {
    issue,
    recipients,
    text,
    setSubject,
    setBody,
    tab,
    setTab,
    choosing,
    confirmed,
    busy,
    message,
    error,
    setError,
    actions,
  };
}

export type Campaign = ReturnType<typeof useCampaign>;
