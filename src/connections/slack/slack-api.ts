// Requests about the organization's Slack connection. Those about one record's channel are in link-api.ts.
import { apiGet, apiPost, type TokenGetter } from '../../lib/requests/api';
import { apiChange, apiRemove } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';

export type SlackPerson = { slack_user_id: string; name: string; email?: string | null };

/** One of the organization's people, and who they are in Slack. */
export type SlackPersonLink = {
  user_id: number;
  name: string;
  email?: string | null;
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

type StatusAnswer = Sparse<SlackStatus, 'workspace' | 'people' | 'not_in_slack' | 'matched' | 'total'>;
function statusOf(answer: StatusAnswer): SlackStatus {
  const people = answer.people ?? [];
  const matched = people.filter(({ slack }) => slack).length;
  return withDefaults(answer, { workspace: '', people, not_in_slack: [], matched, total: people.length });
}

export const getSlackStatus = async (getToken: TokenGetter) => statusOf(await apiGet<StatusAnswer>(SLACK, getToken));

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

export const refreshSlackMembers = async (getToken: TokenGetter) =>
  statusOf(await apiPost<StatusAnswer>(`${SLACK}/members/refresh`, {}, getToken));

export const getSlackPeople = (getToken: TokenGetter) => apiGet<SlackPerson[]>(`${SLACK}/slack-people`, getToken);

const personIn = ({ people }: SlackStatus, userId: number) => people.find(({ user_id }) => user_id === userId);

export async function linkSlackPerson(userId: number, slackUserId: string, getToken: TokenGetter) {
  const body = { slack_user_id: slackUserId };
  const answer = await apiChange('PUT', `${SLACK}/people/${userId}`, body, getToken, {
    read: () => getSlackStatus(getToken),
    isDone: (now) => personIn(now, userId)?.slack?.slack_user_id === slackUserId,
  });
  return statusOf(answer);
}

export async function unlinkSlackPerson(userId: number, getToken: TokenGetter) {
  const answer = await apiChange('DELETE', `${SLACK}/people/${userId}`, undefined, getToken, {
    read: () => getSlackStatus(getToken),
    isDone: (now) => !personIn(now, userId)?.by_hand,
  });
  return statusOf(answer);
}
