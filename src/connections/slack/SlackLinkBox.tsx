import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { DangerButton, SecondaryButton } from '../../kit/Button';
import { FormError } from '../../kit/fields/Field';
import { ExternalLinkIcon, SlackIcon } from '../../kit/icons';
import { StatusPill } from '../../kit/StatusPill';
import { useLoad } from '../../kit/use-load';
import { useOnChange } from '../../kit/use-on-change';
import { isApiConfigured } from '../../lib/build-settings';
import { answerTogether } from '../../lib/requests/answer-together';
import type { TokenGetter } from '../../lib/requests/api';
import { isSafeLink } from '../../lib/untrusted/safe-link';
import { ChannelSelect, noChannelText } from './ChannelSelect';
import { getSlackLink, type SlackLink, type SlackSubject } from './link-api';
import { MembershipResolver } from './MembershipResolver';
import { getSlackStatus } from './slack-api';
import { SLACK_SUBJECT_TEXTS } from './subject-texts';
import { type SlackLinking, useSlackLinking, watchSlackLinks } from './use-slack-linking';

type SlackLinkBoxProps = SlackSubject & {
  /** When `revision` changes, the link is read again while the box stays in place. */
  revision?: unknown;
};

/** Shows, makes and ends the link between a record or conversation and a Slack channel. */
export function SlackLinkBox(props: SlackLinkBoxProps) {
  const { getToken } = useAuth();
  if (!getToken || !isApiConfigured) return null;
  return <Box key={`${props.subjectType} ${props.subjectId}`} {...props} getToken={getToken} />;
}

async function readState({ subjectType, subjectId }: SlackSubject, getToken: TokenGetter) {
  const { connected, can_manage } = await getSlackStatus(getToken);
  const link = connected ? await getSlackLink(subjectType, subjectId, getToken) : null;
  return { link, canManage: connected && can_manage };
}

function Box({ revision, getToken, ...subject }: SlackLinkBoxProps & { getToken: TokenGetter }) {
  const { value, put, reload } = useLoad(() => answerTogether(readState(subject, getToken)), [getToken]);
  const show = (link: SlackLink | null) => put({ link, canManage: true });
  const linking = useSlackLinking(subject, { link: value?.link ?? null, show }, getToken);
  const takeLink = useEffectEvent((type: string, id: number, link: SlackLink | null) => {
    if (type === subject.subjectType && id === subject.subjectId) show(link);
  });
  useEffect(() => watchSlackLinks((...change) => takeLink(...change)), []);
  const { what, mirrors } = SLACK_SUBJECT_TEXTS[subject.subjectType];
  useOnChange(revision, reload);

  if (!value || !(value.link || value.canManage)) return null;
  const { link, canManage } = value;
  return (
    <section
      aria-label="Slack"
      className="grid grid-cols-1 gap-2.5 rounded-md bg-sunken p-3 text-xs [overflow-wrap:anywhere]"
    >
      {linking.mismatch ? (
        <MembershipResolver membership={linking.mismatch} linking={linking} leaveLabel="Cancel" />
      ) : (
        <>
          {link ? (
            <Linked link={link} canManage={canManage} what={what} linking={linking} />
          ) : (
            <Offer mirrors={mirrors} linking={linking} privateOnly={subject.privateOnly} />
          )}
          <FormError>{linking.error}</FormError>
        </>
      )}
    </section>
  );
}

function LinkStatus({ status }: Pick<SlackLink, 'status'>) {
  if (status === 'active') return null;
  if (status === 'paused') return <StatusPill tone="warning">Paused</StatusPill>;
  return <StatusPill tone="danger">Not working</StatusPill>;
}

type LinkedProps = { link: SlackLink; canManage: boolean; what: string; linking: SlackLinking };

function Linked({ link, canManage, what, linking }: LinkedProps) {
  const [isAsking, setAsking] = useState(false);
  const { busy, busyWith } = linking;
  const isActive = link.status === 'active';
  return (
    <>
      <div className="flex flex-wrap items-center gap-2">
        <SlackIcon size={14} className="shrink-0" />
        <span className="font-medium">Slack</span>
        <a
          href={isSafeLink(link.url) ? link.url : undefined}
          target="_blank"
          rel="noreferrer"
          className="inline-flex min-h-6 min-w-0 items-center gap-1 font-medium text-accent-ink hover:underline"
        >
          #{link.channel_name}
          <ExternalLinkIcon size={12} className="shrink-0" />
        </a>
        <LinkStatus status={link.status} />
        {canManage && (
          <span className="ml-auto flex gap-1.5">
            <SecondaryButton
              size="sm"
              title={isActive ? 'Match members and mirror any history either side is still missing' : undefined}
              disabled={busy}
              busy={busyWith === 'sync'}
              onClick={() => linking.sync(link)}
            >
              {isActive ? 'Sync' : 'Check again'}
            </SecondaryButton>
            <SecondaryButton size="sm" disabled={busy || isAsking} onClick={() => setAsking(true)}>
              Unlink
            </SecondaryButton>
          </span>
        )}
      </div>
      {link.status_reason && <p className="text-ink-2">{link.status_reason}</p>}
      {isAsking && (
        <div className="grid gap-2 border-line border-t pt-2.5">
          <p role="alert">Stop mirroring {what}? The Slack channel and its messages stay as they are.</p>
          <div className="flex gap-1.5">
            <DangerButton size="sm" disabled={busy} busy={busyWith === 'unlink'} onClick={linking.unlink}>
              Unlink
            </DangerButton>
            <SecondaryButton size="sm" autoFocus disabled={busy} onClick={() => setAsking(false)}>
              Cancel
            </SecondaryButton>
          </div>
        </div>
      )}
    </>
  );
}

const Offer = ({
  mirrors,
  privateOnly,
  linking,
}: {
  mirrors: string;
  privateOnly?: boolean;
  linking: SlackLinking;
}) => (
  <>
    <p className="flex gap-2 text-ink-2">
      <SlackIcon size={14} className="mt-0.5 shrink-0" />
      <span>
        <span className="font-medium text-ink">Slack</span> · {mirrors}
      </span>
    </p>
    <div className="flex flex-wrap items-center gap-2">
      <SecondaryButton
        size="sm"
        className="h-7!"
        disabled={linking.busy}
        busy={linking.busyWith === 'create'}
        onClick={linking.create}
      >
        Create Slack channel
      </SecondaryButton>
      <span className="text-ink-3">or</span>
      <div className="grid flex-1 basis-56 grid-cols-[minmax(0,1fr)_auto] gap-2">
        <ChannelSelect linking={linking} size="sm" />
        <SecondaryButton
          size="sm"
          className="h-7!"
          disabled={linking.busy || !linking.chosenId}
          busy={linking.busyWith === 'link'}
          onClick={linking.link}
        >
          Link
        </SecondaryButton>
      </div>
    </div>
    {linking.channels.value?.length === 0 && <p className="text-ink-3">{noChannelText(privateOnly)}.</p>}
  </>
);
