import { useEffect, useEffectEvent, useState } from 'react';
import { useNavigate } from 'react-router';
import { askConfirm } from '../../kit/pop-ups/ask';
import { useLoad } from '../../kit/use-load';
import { useIsMounted, useSaving } from '../../kit/use-saving';
import { useUnseenWrites } from '../../kit/use-unseen-writes';
import { formatDateTimeWithZone } from '../../lib/formats/dates';
import { pluralize } from '../../lib/formats/plural';
import type { TokenGetter } from '../../lib/requests/api';
import {
  cancelNewsletterIssue,
  deleteNewsletterIssue,
  duplicateNewsletterIssue,
  fetchNewsletterIssue,
  fetchNewsletterIssueRecipients,
  type NewsletterIssue,
  patchNewsletterIssue,
  scheduleNewsletterIssue,
  unscheduleNewsletterIssue,
} from '../../newsletter/newsletter-api';
import { ADMIN } from '../../site-frame/admin-addresses';
import { confirmDeletion, isFullEmailDocument } from './campaign';
import type { RecipientsMode } from './RecipientsDialog';
import { releaseOnce } from './release-once';

export type CampaignTab = 'editor' | 'html' | 'preview' | 'delivery';

const POLL_INTERVAL = 3000;

function firstTab({ status, html_body }: NewsletterIssue): CampaignTab {
  if (status !== 'draft') return 'delivery';
  return isFullEmailDocument(html_body ?? '') ? 'html' : 'editor';
}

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

/** One campaign in its editor. The record is always the server's last answer; subject and body are what was typed. */
export function useCampaign(loaded: NewsletterIssue, getToken: TokenGetter) {
  const navigate = useNavigate();
  const isMounted = useIsMounted();
  const [issue, setIssue] = useState(loaded);
  const [subject, setSubject] = useState(loaded.subject ?? '');
  const [body, setBody] = useState(loaded.html_body ?? '');
  const [tab, setTab] = useState(firstTab(loaded));
  const [message, setMessage] = useState('');
  const [choosing, setChoosing] = useState<RecipientsMode | null>(null);
  const { busy, error, setError, save } = useSaving();
  const recipients = useDelivery(issue, setIssue, getToken);
  // A campaign whose schedule was cancelled has no Delivery tab any more.
  if (tab === 'delivery' && issue.status === 'draft') setTab(firstTab(issue));

  const { id } = issue;
  useUnseenWrites(() => void fetchNewsletterIssue(id, getToken).then(setIssue, () => {}));
  const text = { subject: subject.trim(), html_body: body };
  const storeText = () => patchNewsletterIssue(id, text, getToken);

  const change = (send: () => Promise<NewsletterIssue>, describe: (answer: NewsletterIssue) => string) =>
    save(async () => {
      setMessage('');
      const answer = await send();
      setIssue(answer);
      setMessage(describe(answer));
    });
  const deliver: typeof change = async (send, describe) => {
    const isDone = await change(send, describe);
    if (isDone) {
      setChoosing(null);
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

  function confirmRecipients(subscriber_ids: number[], localTime?: string) {
    const send = async () => {
      await storeText();
      if (!localTime) return releaseOnce(id, getToken, { subscriber_ids });
      return scheduleNewsletterIssue(id, getToken, { scheduled_at: new Date(localTime).toISOString(), subscriber_ids });
    };
    return deliver(send, (answer) => {
      if (localTime)
        return `Scheduled for ${formatDateTimeWithZone(answer.scheduled_at)}. Cancel schedule to edit again.`;
      if (issue.status === 'draft') return releasedText(answer);
      return `Resend queued for ${pluralize(subscriber_ids.length, 'subscriber')}.`;
    });
  }

  const actions = {
    saveText: () => change(storeText, () => (issue.status === 'draft' ? 'Draft saved.' : 'Campaign updated.')),
    choose(mode: RecipientsMode | null) {
      if (mode) setError(null);
      setChoosing(mode);
    },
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
      if (await agrees('Release now?', why, 'Release now'))
        await deliver(() => releaseOnce(id, getToken), releasedText);
    },
    retryFailed: () =>
      deliver(
        () => storeText().then(() => releaseOnce(id, getToken)),
        () => 'Retrying failed recipients in the background.',
      ),
    async cancelRemaining() {
      const why = 'Unsent deliveries for this issue will stop.';
      if (!(await agrees('Cancel remaining sends?', why, 'Cancel sends'))) return;
      await change(
        () => cancelNewsletterIssue(id, getToken),
        () => 'Remaining sends cancelled.',
      );
    },
    duplicate: () => leave(async () => ADMIN.issue((await duplicateNewsletterIssue(id, getToken)).id)),
    async remove() {
      if (await confirmDeletion(issue)) await leave(() => deleteNewsletterIssue(id, getToken).then(() => ADMIN.issues));
    },
  };

  return {
    issue,
    recipients,
    text,
    subject,
    setSubject,
    body,
    setBody,
    tab,
    setTab,
    choosing,
    busy,
    message,
    error,
    setError,
    actions,
  };
}

export type Campaign = ReturnType<typeof useCampaign>;
