import { useState } from 'react';
import { useLoad } from '../../kit/use-load';
import { useSaving } from '../../kit/use-saving';
import type { TokenGetter } from '../../lib/requests/api';
import { asShown } from '../../lib/requests/same-record';
import {
  getSlackChannels,
  getSlackLink,
  getSlackMembership,
  isMembershipMismatch,
  linkSlackChannel,
  type MembershipAction,
  membershipBlocks,
  peopleIn,
  resolveSlackMembership,
  type SlackLink,
  type SlackMembership,
  type SlackSubject,
  type SlackSubjectType,
  skipSlackChannel,
  syncSlackLink,
  unlinkSlackChannel,
} from './link-api';

type Button = 'create' | 'link' | 'sync' | 'unlink' | 'skip' | 'resolve';

type LinkWatcher = (type: SlackSubjectType, id: number, link: SlackLink | null) => void;
const watchers = new Set<LinkWatcher>();

/** Tells of every link that this page makes or ends: a box may be showing the same record behind a dialog. */
export function watchSlackLinks(watcher: LinkWatcher) {
  watchers.add(watcher);
  return () => void watchers.delete(watcher);
}

/** The link that the screen goes by. `show` gets the one that is there when somebody else has changed it. */
type Shown = { link: SlackLink | null; show: (link: SlackLink | null) => void };

/** The steps that the Slack box and the Slack prompt share. `onSettled` is called when a step has succeeded. */
export function useSlackLinking(
  { subjectType: type, subjectId: id, privateOnly = true }: SlackSubject,
  { link, show }: Shown,
  getToken: TokenGetter,
  onSettled?: () => void,
) {
  const { busy, busyWith, error, setError, save } = useSaving<Button>();
  const [chosenId, choose] = useState('');
  /** The channel of the last membership check. */
  const [target, setTarget] = useState<string | null>(null);
  const [mismatch, setMismatch] = useState<SlackMembership | null>(null);
  const [wantsChannels, setWantsChannels] = useState(false);
  const channels = useLoad(
    wantsChannels ? () => getSlackChannels(privateOnly, getToken) : null,
    [privateOnly, getToken],
    {
      onFailed: setError,
    },
  );

  function settle(link: SlackLink | null) {
    setMismatch(null);
    choose('');
    for (const watcher of watchers) watcher(type, id, link);
    onSettled?.();
  }

  const demandSameLink = () =>
    asShown({
      shown: link,
      read: () => getSlackLink(type, id, getToken),
      sees: (now) => now?.channel_id,
      // The list of people stands in place of the link, and is about another channel.
      show: (now) => {
        setMismatch(null);
        show(now);
      },
      what: 'The linked Slack channel',
    });

  /** Runs a step. When the server refuses it because the members differ, the difference is read and shown. */
  const run = (button: Button, channelId: string | null, step: () => Promise<void>) =>
    save(
      () =>
        step().catch(async (failure) => {
          if (!isMembershipMismatch(failure)) throw failure;
          setMismatch(await getSlackMembership(type, id, getToken, channelId));
        }),
      button,
    );

  const checkAndSend = (button: Button, channelId: string | null, send: () => Promise<SlackLink | null>) =>
    run(button, channelId, async () => {
      setTarget(channelId);
      await demandSameLink();
      const membership = await getSlackMembership(type, id, getToken, channelId);
      if (button !== 'create' && membershipBlocks(membership)) setMismatch(membership);
      else settle(await send());
    });

  return {
    busy,
    busyWith,
    error,
    mismatch,
    channels,
    chosenId,
    choose,
    /** Loads the channels once, and again only after a failure. */
    askForChannels() {
      setWantsChannels(true);
      if (!channels.error) return;
      setError(null);
      channels.reload();
    },
    create: () => checkAndSend('create', null, () => linkSlackChannel(type, id, null, getToken)),
    link: () => checkAndSend('link', chosenId, () => linkSlackChannel(type, id, chosenId, getToken)),
    sync: ({ channel_id }: SlackLink) => checkAndSend('sync', channel_id, () => syncSlackLink(type, id, getToken)),
    unlink: () =>
      run('unlink', target, async () => {
        await demandSameLink();
        await unlinkSlackChannel(type, id, getToken);
        settle(null);
      }),
    skip: () => run('skip', target, () => skipSlackChannel(type, id, getToken).then(() => onSettled?.())),
    resolve(shown: SlackMembership, action: MembershipAction, roleId: number | null) {
      const channel_id = target ?? shown.channel_id;
      return save(async () => {
        await demandSameLink();
        // Whoever has joined the channel since the list was shown would be invited too.
        await asShown({
          shown,
          read: () => getSlackMembership(type, id, getToken, target),
          sees: peopleIn,
          show: setMismatch,
          what: 'This list of people',
        });
        settle(await resolveSlackMembership(type, id, { action, channel_id, role_id: roleId }, getToken));
      }, 'resolve');
    },
    leaveMismatch() {
      setMismatch(null);
      setError(null);
    },
  };
}
export type SlackLinking = ReturnType<typeof useSlackLinking>;
