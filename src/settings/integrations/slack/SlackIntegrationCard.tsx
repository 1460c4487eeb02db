/*
 * Shows the state of the Slack connection and lets those who can manage it connect, disconnect,
 * refresh members and switch automatic channels. The loaded status drives the whole card, and each
 * action ends by putting a newer status in its place. Actions share `run`, which clears the old
 * notice, reports a failure and closes the disconnect question. The card also holds the notice and
 * the open state for the list of people, because the line that opens the list and the list itself
 * are separate components. The parent learns through a callback whether Slack is connected.
 */
import { useEffect, useState } from 'react';
import {
  disconnectSlack,
  getSlackStatus,
  refreshSlackMembers,
  type SlackStatus,
  setSlackAutoCreate,
  startSlackConnect,
} from '../../../connections/slack/slack-api';
import { agentNotice, matchedLabel, readSlackResult, refreshSummary } from '../../../connections/slack/status-texts';
import { DangerButton, LinkButton, PrimaryButton, SecondaryButton } from '../../../kit/Button';
import { Checkbox } from '../../../kit/fields/Field';
import { HashIcon, SlackIcon, UsersIcon } from '../../../kit/icons';
import { Note } from '../../../kit/Note';
import { useLoad } from '../../../kit/use-load';
import { useSaving } from '../../../kit/use-saving';
import { leavePage } from '../../../lib/device/leave-page';
import { dropFromQuery } from '../../../lib/drop-from-query';
import { pluralize } from '../../../lib/formats/plural';
import type { TokenGetter } from '../../../lib/requests/api';
import { IntegrationCard, IntegrationDetailRow, OutcomeLine } from '../IntegrationCard';
import { failed, type Outcome, ok, problem, SLACK_RESULT_MESSAGES } from '../outcome';
import { SlackPeopleMatcher } from './SlackPeopleMatcher';

const SLACK = {
  name: 'Slack',
  category: 'Team chat',
  description: 'Mirror client and vendor conversations into Slack channels, and get Plovrin notices as Slack messages.',
  mark: <SlackIcon size={22} />,
};

type SlackIntegrationCardProps = {
  getToken: TokenGetter;
  /** False while the cards above still grow, which would push this card's notice out of view again. */
  isInPlace: boolean;
  /** Gets no value while the status is unknown, or the server has no Slack set up. */
  onConnectedChange: (connected?: boolean) => void;
};

export function SlackIntegrationCard({ getToken, isInPlace, onConnectedChange }: SlackIntegrationCardProps) {
  const [notice, setNotice] = useState<Outcome>();
  // True while the card asks for a second press before it disconnects.
  const [isAsking, setIsAsking] = useState(false);
  const [showsPeople, setShowsPeople] = useState(false);
  // `busy` blocks the buttons during any action, while `busyWith` names the one that shows its own
  // progress text.
  const { busy, busyWith, save } = useSaving<'refresh' | 'disconnect'>();
  const {
    value: status,
    error,
    reload,
    put,
  } = useLoad(() => getSlackStatus(getToken), [getToken], {
    // Connecting leaves the page, so its result comes back in the address. It is taken out of the
    // query once read, or loading the page again would show the same notice again.
    onLoaded() {
      const result = readSlackResult(window.location.search);
      if (!result) return;
      setNotice(SLACK_RESULT_MESSAGES[result]);
      dropFromQuery('slack');
    },
  });
  // Three answers: `undefined` while the status is unknown or Slack is not set up, otherwise
  // `true` or `false`.
  const reported = status?.configured ? status.connected : undefined;
  // This stands above the early returns because hooks must run in every render, and because the
  // parent needs the answer even when the card draws nothing.
  useEffect(() => onConnectedChange(reported), [onConnectedChange, reported]);

  // The error takes over the card only when there is no status to show. With one at hand, the card
  // stays as it is.
  if (!status && error) {
    return (
      <IntegrationCard {...SLACK}>
        <OutcomeLine outcome={problem(`Could not load Slack status: ${error}`)} onRetry={reload} />
      </IntegrationCard>
    );
  }
  // Nothing is drawn during the first load or on a server without Slack. Below this point `status`
  // is known to be present.
  if (!status?.configured) return null;
  const { connected, can_manage } = status;

  /** After a failure the status is read again, so that the card shows what the server holds. */
  const run = (attempt: string, action: () => Promise<void>, button?: typeof busyWith) =>
    save(async () => {
      // Clearing first also lets a repeated failure appear anew: the notice is keyed by its text,
      // so the same text set twice in a row would keep the old element.
      setNotice(undefined);
      // The failure is caught here, so the line that closes the question runs after a failure as
      // well as after a success.
      await action().catch((failure) => {
        setNotice(failed(attempt)(failure));
        reload();
      });
      setIsAsking(false);
    }, button);
  // For actions whose answer is not used as a status: the card asks for the current one and shows
  // that.
  const readAgain = async () => put(await getSlackStatus(getToken));
  // The server gives the address to go to. If the page is still here once `leavePage` resolves,
  // the status is read again.
  const connect = () =>
    run('Could not start connecting Slack', async () => {
      await leavePage(await startSlackConnect(getToken));
      reload();
    });
  // The button name lets `run` mark this action as the busy one; connecting and the checkbox pass
  // none.
  const disconnect = () =>
    run('Could not disconnect Slack', () => disconnectSlack(getToken).then(readAgain), 'disconnect');
  // The checkbox shows the loaded status, so it moves when the new status arrives and not at the
  // click.
  const setAutoCreate = (isOn: boolean) =>
    run('Could not update Slack preferences', () => setSlackAutoCreate(isOn, getToken).then(readAgain));
  // `status` is still the one from the render in which the refresh began, even after `put`. That
  // is why the summary can compare the members before and after.
  const showRefreshed = (fresh: SlackStatus) => {
    put(fresh);
    setNotice(ok(refreshSummary(status, fresh)));
  };
  const refresh = () =>
    run('Could not refresh Slack members', () => refreshSlackMembers(getToken).then(showRefreshed), 'refresh');

  // "Disconnect" and "Cancel" are one element, so that the focus stays on it.
  const manage = (
    <>
      {!isAsking && (
        <SecondaryButton busy={busyWith === 'refresh'} disabled={busy} onClick={refresh}>
          {busyWith === 'refresh' ? 'Refreshing…' : 'Refresh members'}
        </SecondaryButton>
      )}
      <SecondaryButton disabled={busy} onClick={() => setIsAsking(!isAsking)}>
        {isAsking ? 'Cancel' : 'Disconnect'}
      </SecondaryButton>
      {isAsking && (
        <DangerButton title="Plovrin stops posting to Slack and reading from it" busy={busy} onClick={disconnect}>
          {busy ? 'Disconnecting…' : 'Yes, disconnect'}
        </DangerButton>
      )}
    </>
  );
  // Used when Slack is not connected. Reconnecting is offered separately further down, with the
  // same `connect`.
  const connectButton = (
    <PrimaryButton disabled={busy} onClick={connect}>
      Connect Slack
    </PrimaryButton>
  );
  // May be empty, in which case no line about the agent is drawn. With `reconnect` set, the text
  // gets a warning box and a button.
  const agent = agentNotice(status);
  // Managers get the matcher when the list is open; others get the plain names of those not found,
  // and no list if there are none. An `auto_create_channels` that is missing counts as on, since
  // only `false` unticks the box.
  return (
    <IntegrationCard {...SLACK} connected={connected} actions={can_manage && (connected ? manage : connectButton)}>
      {isAsking && (
        <Note tone="warning" role="alert">
          Disconnect Slack? Plovrin stops posting to it and reading from it.
        </Note>
      )}
      {connected && (
        <>
          <IntegrationDetailRow icon={<HashIcon size={14} />} label="Workspace" value={status.workspace} />
          <MatchedLine status={status} isOpen={showsPeople} onOpenChange={setShowsPeople} />
          {agent && (
            <div
              className={
                agent.reconnect ? 'flex items-center justify-between gap-3 rounded-md bg-warning-soft p-3 text-ink' : ''
              }
            >
              <p>{agent.text}</p>
              {agent.reconnect && (
                <PrimaryButton size="sm" className="tap" disabled={busy} onClick={connect}>
                  Reconnect
                </PrimaryButton>
              )}
            </div>
          )}
          {can_manage && (
            <div className="text-ink">
              <Checkbox
                label="Automatically create private Slack channels"
                checked={status.auto_create_channels !== false}
                disabled={busy}
                onChange={setAutoCreate}
              />
              <p className="pl-6.5 text-ink-3 text-xs">
                When important activity happens on a client or vendor that is not linked yet. You can still link or
                create by hand; Skip at create only skips for now.
              </p>
            </div>
          )}
        </>
      )}
      {!connected && !can_manage && <p>Ask an administrator to connect Slack.</p>}
      {notice && (
        <OutcomeLine
          key={notice.text}
          outcome={notice}
          comesIntoView={isInPlace}
          onDismiss={() => setNotice(undefined)}
        />
      )}
      {connected && showsPeople && can_manage && (
        <SlackPeopleMatcher status={status} getToken={getToken} onStatus={put} onNotice={setNotice} />
      )}
      {connected && showsPeople && !can_manage && status.not_in_slack.length > 0 && (
        <p>Not found in Slack: {status.not_in_slack.join(', ')}.</p>
      )}
    </IntegrationCard>
  );
}

/**
 * The card owns `isOpen`, because it also decides whether the list below is drawn.
 */
type MatchedLineProps = { status: SlackStatus; isOpen: boolean; onOpenChange: (isOpen: boolean) => void };

/**
 * Sums up how many members are matched and opens or hides the list. People who cannot manage Slack
 * get the toggle only if somebody is missing, as they would have nothing else to see.
 */
function MatchedLine({ status, isOpen, onOpenChange }: MatchedLineProps) {
  const { can_manage, people, not_in_slack } = status;
  // A member who is linked already does not count, even with a suggestion. Of three members, one
  // linked, one with a suggestion and one with neither, the count is 1.
  const suggested = people.filter(({ slack, suggestion }) => !slack && suggestion).length;
  const openLabel = can_manage ? 'Who is who' : 'Who is missing';
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
      <p className="flex items-center gap-2 text-ink">
        <UsersIcon size={14} className="shrink-0 text-ink-3" />
        {matchedLabel(status)}
      </p>
      {can_manage && suggested > 0 && !isOpen && (
        <button
          type="button"
          className="tap h-6 rounded-sm bg-violet-soft px-2 font-medium text-violet text-xs hover:underline"
          onClick={() => onOpenChange(true)}
        >
          Review {pluralize(suggested, 'suggested match', 'suggested matches')}
        </button>
      )}
      {(can_manage || not_in_slack.length > 0) && (
        <LinkButton className="tap min-h-6" aria-expanded={isOpen} onClick={() => onOpenChange(!isOpen)}>
          {isOpen ? 'Hide' : openLabel}
        </LinkButton>
      )}
    </div>
  );
}
