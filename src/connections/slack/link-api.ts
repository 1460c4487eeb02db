// Requests about the Slack channel that mirrors one record or conversation.
import { apiGet, apiPost, type TokenGetter } from '../../lib/requests/api';
import { ApiError } from '../../lib/requests/api-error';
import { apiChange, apiRemove, ifThere } from '../../lib/requests/writes';
import { type Sparse, withDefaults } from '../../lib/sparse';
import { SLACK, type SlackPerson } from './slack-api';

export type SlackSubjectType = 'company' | 'conversation' | 'work' | 'bill' | 'invoice' | 'file' | 'expense_report';

export type SlackSubject = {
  subjectType: SlackSubjectType;
  subjectId: number;
  /** Whether only private Slack channels are offered. The default is true. */
  privateOnly?: boolean;
};

export type SlackChannel = { id: string; name: string; is_private: boolean };

export type SlackLink = {
  channel_id: string;
  channel_name: string;
  url: string;
  /** "active", "paused", or another word for a link that does not work. */
  status: string;
  status_reason?: string | null;
};

/** How a channel's members differ from the people who can open the record. */
export type SlackMembership = {
  channel_id: string | null;
  slack_only: SlackPerson[];
  plovrin_only: { user_id: number; name: string; email?: string | null }[];
};

export type MembershipAction = 'invite_to_plovrin' | 'invite_to_slack' | 'force_link';
type MembershipResolution = { action: MembershipAction; channel_id: string | null; role_id: number | null };

export const membershipBlocks = ({ slack_only, plovrin_only }: SlackMembership) =>
  slack_only.length > 0 || plovrin_only.length > 0;

/** Who is in such a difference, in any order. */
export const peopleIn = ({ slack_only, plovrin_only }: SlackMembership) => [
  slack_only.map(({ slack_user_id }) => slack_user_id).sort(),
  plovrin_only.map(({ user_id }) => user_id).sort(),
];

export const isMembershipMismatch = (failure: unknown) =>
  failure instanceof ApiError && failure.code === 'slack_membership_mismatch';

const pathOf = (type: SlackSubjectType, id: number) => `${SLACK}/links/${type}/${id}`;

export const getSlackChannels = (privateOnly: boolean, getToken: TokenGetter) =>
  apiGet<SlackChannel[]>(`${SLACK}/channels?private_only=${privateOnly}`, getToken);

export const getSlackLink = (type: SlackSubjectType, id: number, getToken: TokenGetter) =>
  ifThere(apiGet<SlackLink | null>(pathOf(type, id), getToken));

/** Without `channelId`, the server creates a new private channel. */
export const linkSlackChannel = (type: SlackSubjectType, id: number, channelId: string | null, getToken: TokenGetter) =>
  apiChange('PUT', pathOf(type, id), { channel_id: channelId }, getToken, {
    read: () => getSlackLink(type, id, getToken),
    isDone: (now) => Boolean(now && (!channelId || now.channel_id === channelId)),
  });

export const syncSlackLink = (type: SlackSubjectType, id: number, getToken: TokenGetter) =>
  apiPost<SlackLink>(`${pathOf(type, id)}/sync`, {}, getToken);

export const unlinkSlackChannel = (type: SlackSubjectType, id: number, getToken: TokenGetter) =>
  apiRemove(pathOf(type, id), getToken, () => getSlackLink(type, id, getToken).then(Boolean));

export const skipSlackChannel = (type: SlackSubjectType, id: number, getToken: TokenGetter) =>
  apiPost(`${pathOf(type, id)}/skip`, {}, getToken);

export async function getSlackMembership(
  type: SlackSubjectType,
  id: number,
  getToken: TokenGetter,
  channelId?: string | null,
): Promise<SlackMembership> {
  const query = channelId ? `?channel_id=${encodeURIComponent(channelId)}` : '';
  type Answer = Sparse<SlackMembership, 'slack_only' | 'plovrin_only'>;
  const answer = await apiGet<Answer>(`${pathOf(type, id)}/membership${query}`, getToken);
  return withDefaults(answer, { slack_only: [], plovrin_only: [] });
}

/** No read can show this write: the link may have been there before it, and a forced link keeps its mismatch. */
export const resolveSlackMembership = (
  type: SlackSubjectType,
  id: number,
  body: MembershipResolution,
  getToken: TokenGetter,
) => apiPost<SlackLink>(`${pathOf(type, id)}/membership`, body, getToken);
