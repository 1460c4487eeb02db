// Requests about the organization's Slack connection. Those about one record's channel are in link-api.ts.
import { apiGet, apiPost, type TokenGetter } from '../../lib/requests/api';
import { apiChange, apiRemove } from '../../lib/requests/writes';

export type SlackPerson = { slack_user_id: string; name: string; email?: string | null };

/** One of the organization's people, and who they are in Slack. */
export type SlackPersonLink = {
  user_id: number;
  name: string;
  email: string;
  slack: SlackPerson | null;
  /** Whether somebody chose the Slack person, who is otherwise matched by e-mail address. */
  by_hand: boolean;
  suggestion: (SlackPerson & { reason: string }) | null;
};

export type SlackStatus = {
  /** Whether the server has Slack set up at all. */
  configured: boolean;
  connected: boolean;
  workspace: string;
  can_manage: boolean;
  /** The state of the bills assistant inside Slack. */
  agent?: 'ready' | 'reconnect' | null;
  /** Absent counts as on. */
  auto_create_channels?: boolean;
  people: SlackPersonLink[];
  not_in_slack: string[];
  /** The number of people in the Slack workspace. */
  in_workspace: number;
  /** Of the organization's `total` people, `matched` were found in Slack. */
  matched: number;
  total: number;
};

export const SLACK = '/integrations/slack';

export const getSlackStatus = (getToken: TokenGetter) => apiGet<SlackStatus>(SLACK, getToken);

/** Whether a Slack channel can be offered to this person. A failed read counts as no. */
export const mayLinkSlack = (getToken: TokenGetter) =>
  getSlackStatus(getToken).then(
    ({ connected, can_manage }) => connected && can_manage,
    () => false,
  );

/** Resolves to the address at which Slack asks for consent. */
export const startSlackConnect = async (getToken: TokenGetter) =>
  (await apiPost<{ url: string }>(`${SLACK}/connect`, {}, getToken)).url;

export const disconnectSlack = (getToken: TokenGetter) =>
  apiRemove(SLACK, getToken, async () => (await getSlackStatus(getToken)).connected);

export const setSlackAutoCreate = (isOn: boolean, getToken: TokenGetter) =>
  apiChange('PATCH', `${SLACK}/preferences`, { auto_create_channels: isOn }, getToken, {
    read: () => getSlackStatus(getToken),
    isDone: (now) => (now.auto_create_channels ?? true) === isOn,
  });

export const refreshSlackMembers = (getToken: TokenGetter) =>
  apiPost<SlackStatus>(`${SLACK}/members/refresh`, {}, getToken);

export const getSlackPeople = (getToken: TokenGetter) => apiGet<SlackPerson[]>(`${SLACK}/slack-people`, getToken);

const personIn = ({ people }: SlackStatus, userId: number) => people.find(({ user_id }) => user_id === userId);

export const linkSlackPerson = (userId: number, slackUserId: string, getToken: TokenGetter) =>
  apiChange('PUT', `${SLACK}/people/${userId}`, { slack_user_id: slackUserId }, getToken, {
    read: () => getSlackStatus(getToken),
    isDone: (now) => personIn(now, userId)?.slack?.slack_user_id === slackUserId,
  });

export const unlinkSlackPerson = (userId: number, getToken: TokenGetter) =>
  apiChange('DELETE', `${SLACK}/people/${userId}`, undefined, getToken, {
    read: () => getSlackStatus(getToken),
    isDone: (now) => !personIn(now, userId)?.by_hand,
  });
