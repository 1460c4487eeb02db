import { useState } from 'react';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { DateField } from '../../kit/fields/DateField';
import { Checkbox, FormError, fieldClass } from '../../kit/fields/Field';
import { LoadFailure } from '../../kit/LoadFailure';
import { matchesQuery } from '../../kit/matches-query';
import { Dialog } from '../../kit/pop-ups/Dialog';
import { LoadingState } from '../../kit/states';
import { useLoad } from '../../kit/use-load';
import { joinParts } from '../../lib/formats/names';
import type { TokenGetter } from '../../lib/requests/api';
import {
  fetchNewsletterIssueRecipients,
  fetchNewsletterSubscribers,
  type NewsletterIssue,
  type NewsletterSubscriber,
} from '../../newsletter/newsletter-api';
import { defaultScheduleTime } from './campaign';

const MODES = {
  release: {
    title: 'Choose recipients',
    hint: 'Release only to the subscribed addresses you select. ',
    confirm: 'Release to',
    busy: 'Releasing…',
  },
  resend: {
    title: 'Resend to subscribers',
    hint: 'People already sent this campaign can be selected again. ',
    confirm: 'Resend to',
    busy: 'Queuing…',
  },
  schedule: {
    title: 'Schedule release',
    hint: 'Pick who gets it and when. The campaign locks until then (or you cancel the schedule). ',
    confirm: 'Schedule for',
    busy: 'Scheduling…',
  },
};
export type RecipientsMode = keyof typeof MODES;
/** What somebody has confirmed in the dialog. */
export type Mailing = { mode: RecipientsMode; subscriberIds: number[]; localTime?: string };

const FILTER = 'Filter by email, name, or company';

const localZone = () =>
  new Intl.DateTimeFormat(undefined, { timeZoneName: 'short' })
    .formatToParts()
    .find(({ type }) => type === 'timeZoneName')?.value ?? 'local time';

/** Lists the subscribers, and the addresses that have the mail already of a campaign that was stopped or failed. */
async function readAudience({ id, status }: NewsletterIssue, getToken: TokenGetter) {
  const isUnfinished = status === 'cancelled' || status === 'failed';
  const [subscribers, deliveries] = await Promise.all([
    fetchNewsletterSubscribers(getToken, 'subscribed'),
    isUnfinished ? fetchNewsletterIssueRecipients(id, getToken) : [],
  ]);
  const sent = deliveries.filter((delivery) => delivery.status === 'sent');
  return { subscribers, served: new Set(sent.map(({ email }) => email.toLowerCase())) };
}

/** Whom the dialog ticks when it opens. `confirmed` was stopped, because a colleague had changed the campaign. */
function tickedAtFirst(
  { subscribers, served }: Awaited<ReturnType<typeof readAudience>>,
  mode: RecipientsMode,
  confirmed: Mailing | null,
) {
  const wasTicked = ({ id }: NewsletterSubscriber) => !confirmed || confirmed.subscriberIds.includes(id);
  // If the colleague has released the campaign meanwhile, some of the chosen may have its mail already.
  const needsMail = ({ email }: NewsletterSubscriber) => confirmed?.mode === mode || !served.has(email.toLowerCase());
  return subscribers.filter((one) => wasTicked(one) && needsMail(one)).map(({ id }) => id);
}

type RecipientsDialogProps = {
  mode: RecipientsMode;
  confirmed: Mailing | null;
  issue: NewsletterIssue;
  getToken: TokenGetter;
  busy: boolean;
  error: string | null;
  onClose: () => void;
  onConfirm: (mailing: Mailing) => void;
};

/** The dialog is no form: Enter in the filter field must not mail everybody. */
export function RecipientsDialog({
  mode,
  confirmed,
  issue,
  getToken,
  busy,
  error,
  onClose,
  onConfirm,
}: RecipientsDialogProps) {
  const list = useLoad(() => readAudience(issue, getToken), [getToken], {
    onLoaded: (audience) => setTicked(new Set(tickedAtFirst(audience, mode, confirmed))),
  });
  const [ticked, setTicked] = useState<ReadonlySet<number>>(new Set());
  const [filter, setFilter] = useState('');
  const [time, setTime] = useState(() => confirmed?.localTime ?? defaultScheduleTime());

  const texts = MODES[mode];
  const listed = list.value?.subscribers ?? [];
  const chosen = listed.map(({ id }) => id).filter((id) => ticked.has(id));
  const shown = listed.filter(({ email, name, company }) =>
    matchesQuery(filter, joinParts([email, name, company], ' ')),
  );
  const isScheduling = mode === 'schedule';

  function tick(subscribers: NewsletterSubscriber[], isTicked: boolean) {
    const next = new Set(ticked);
    for (const { id } of subscribers) {
      if (isTicked) next.add(id);
      else next.delete(id);
    }
    setTicked(next);
  }

  return (
    <Dialog
      title={texts.title}
      detail={`${texts.hint}${chosen.length} selected${listed.length > 0 ? ` of ${listed.length}` : ''}.`}
      busy={busy}
      onClose={onClose}
      footer={
        <>
          <div className="basis-full empty:hidden">
            <FormError>{error}</FormError>
          </div>
          <SecondaryButton disabled={busy} onClick={onClose}>
            Cancel
          </SecondaryButton>
          <PrimaryButton
            busy={busy}
            disabled={chosen.length === 0 || (isScheduling && Number.isNaN(Date.parse(time)))}
            onClick={() => onConfirm({ mode, subscriberIds: chosen, localTime: isScheduling ? time : undefined })}
          >
            {busy ? texts.busy : `${texts.confirm} ${chosen.length}`}
          </PrimaryButton>
        </>
      }
    >
      <fieldset disabled={busy} className="grid min-w-0 gap-3">
        {isScheduling && <DateField withTime label={`Send at (${localZone()})`} value={time} onChange={setTime} />}
        <div className="flex flex-wrap items-center gap-2">
          <input
            type="search"
            aria-label={FILTER}
            placeholder={FILTER}
            value={filter}
            onChange={(event) => setFilter(event.target.value)}
            className={`${fieldClass} flex-1 basis-56`}
          />
          <SecondaryButton onClick={() => tick(shown, true)}>Select shown</SecondaryButton>
          <SecondaryButton onClick={() => tick(shown, false)}>Clear shown</SecondaryButton>
        </div>
        <div className="h-72 divide-y divide-line overflow-y-auto rounded-md border border-line">
          {list.loading && <LoadingState label="Loading subscribers…" />}
          {list.error && <LoadFailure onRetry={list.reload}>{list.error}</LoadFailure>}
          {list.value && shown.length === 0 && (
            <p className="py-10 text-center text-ink-2">
              {listed.length === 0 ? 'No subscribed addresses yet.' : 'No emails match that filter.'}
            </p>
          )}
          {shown.map((subscriber) => (
            <div key={subscriber.id} className="px-3 hover:bg-hover">
              <Checkbox
                checked={ticked.has(subscriber.id)}
                onChange={(isTicked) => tick([subscriber], isTicked)}
                label={
                  <span className="min-w-0 py-2 [overflow-wrap:anywhere]">
                    <span className="line-clamp-3">{subscriber.email}</span>{' '}
                    <span className="line-clamp-1 text-ink-3 text-xs">
                      {joinParts([subscriber.name, subscriber.company])}
                    </span>
                  </span>
                }
              />
            </div>
          ))}
        </div>
      </fieldset>
    </Dialog>
  );
}
