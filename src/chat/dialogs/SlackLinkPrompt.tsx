/*
 * Decides whether a person may link a Slack channel to a new subject and, if so, shows the dialog
 * for it. `SlackLinkPrompt` does the check and calls `onDone` itself when the answer is no.
 * `Offer` holds the dialog: `useSlackLinking` supplies its actions, its busy state and a possible
 * membership mismatch, which replaces the normal content until it is settled.
 */
import { useEffect, useEffectEvent, useId, useState } from 'react';
import { useAuth } from '../../auth/AuthProvider';
import { ChannelSelect, noChannelText } from '../../connections/slack/ChannelSelect';
import type { SlackLink, SlackSubject } from '../../connections/slack/link-api';
import { MembershipResolver } from '../../connections/slack/MembershipResolver';
import { mayLinkSlack } from '../../connections/slack/slack-api';
import { SLACK_SUBJECT_TEXTS } from '../../connections/slack/subject-texts';
import { useSlackLinking } from '../../connections/slack/use-slack-linking';
import { PrimaryButton, SecondaryButton } from '../../kit/Button';
import { Captioned, FormError } from '../../kit/fields/Field';
import { useLoad } from '../../kit/use-load';
import { isApiConfigured } from '../../lib/build-settings';
import type { TokenGetter } from '../../lib/requests/api';
import { ChatDialog } from './ChatDialog';

type SlackLinkPromptProps = SlackSubject & { onDone: () => void };

/** Offers a Slack channel for something just created. Finishes unseen if the person can't link one. */
export function SlackLinkPrompt(props: SlackLinkPromptProps) {
  const { getToken } = useAuth();
  // One string for the type and id together, such as "company 7". It repeats the check when the
  // subject changes, and as the key of `Offer` it gives each subject fresh state, so a link shown
  // for one does not carry over to the next.
  const subject = `${props.subjectType} ${props.subjectId}`;
  // A missing token or an API that is not configured counts as no, without a request.
  const { value: mayLink } = useLoad(
    async () => Boolean(getToken && isApiConfigured && (await mayLinkSlack(getToken))),
    [getToken, subject],
  );
  // Lets the effect call the latest `onDone` without depending on it, so a caller that passes a
  // new function on each render does not set the effect off again.
  const finish = useEffectEvent(props.onDone);
  useEffect(() => {
    // Compares with false on purpose: the value is undefined while the check is running, and a
    // plain falsy test would finish before the answer arrives.
    if (mayLink === false) finish();
  }, [mayLink]);
  return mayLink && getToken && <Offer key={subject} {...props} getToken={getToken} />;
}

function Offer({ onDone, getToken, ...subject }: SlackLinkPromptProps & { getToken: TokenGetter }) {
  // The link lives here and is given to the hook with its setter, so that the dialog can name the
  // linked channel.
  const [link, show] = useState<SlackLink | null>(null);
  const linking = useSlackLinking(subject, { link, show }, getToken, onDone);
  const { busy, busyWith, mismatch } = linking;
  const selectId = useId();
  const { what } = SLACK_SUBJECT_TEXTS[subject.subjectType];
  // Undefined while the channels have not loaded, so the "no channel" hint waits for a list that
  // is really empty.
  const isEmpty = linking.channels.value?.length === 0;
  // `busy` disables all three buttons, while `busyWith` puts the busy mark on the one that was
  // pressed. During a mismatch the detail and footer give way, leaving the choices to
  // `MembershipResolver`.
  return (
    <ChatDialog
      title="Link a Slack channel?"
      detail={
        !mismatch &&
        `Mirror messages for ${what} to Slack. You can link an existing channel, create a new private one, or skip for now.`
      }
      onClose={onDone}
      busy={busy}
      footer={
        !mismatch && (
          <>
            <SecondaryButton disabled={busy} busy={busyWith === 'skip'} onClick={linking.skip}>
              Skip
            </SecondaryButton>
            <SecondaryButton disabled={busy || !linking.chosenId} busy={busyWith === 'link'} onClick={linking.link}>
              Link existing
            </SecondaryButton>
            <PrimaryButton disabled={busy} busy={busyWith === 'create'} onClick={linking.create}>
              Create new private
            </PrimaryButton>
          </>
        )
      }
    >
      {mismatch ? (
        <MembershipResolver membership={mismatch} linking={linking} leaveLabel="Back" />
      ) : (
        <>
          <Captioned
            id={selectId}
            label="Existing Slack channel (optional)"
            hint={isEmpty ? `${noChannelText(subject.privateOnly)} — or create a new one.` : undefined}
          >
            <ChannelSelect id={selectId} linking={linking} />
          </Captioned>
          {link && <p>It mirrors to #{link.channel_name} now.</p>}
          <FormError>{linking.error}</FormError>
        </>
      )}
    </ChatDialog>
  );
}
