import { apiPost, type TokenGetter } from '../lib/requests/api';
import { apiChange, apiRemove, rowOf } from '../lib/requests/writes';
import { type ApiMember, listMembers, memberFromApi } from './member-list';
import { hasRole, type TeamRole } from './role-api';

export type InvitationOutcome = {
  member: ApiMember;
  account_created: boolean;
  email_sent: boolean;
  /** A one-time link to choose a password. It is given only when the e-mail could not be sent. */
  setup_link?: string | null;
};

// No read shows whether an invitation's e-mail went out, so a lost answer stays an error for these two.
export const createInvitation = (email: string, roleId: number, displayName: string, getToken: TokenGetter) =>
  apiPost<InvitationOutcome>(
    '/invitations',
    { email: email.trim(), role_id: roleId, display_name: displayName.trim() },
    getToken,
  );

export const resendInvitation = (memberId: number, getToken: TokenGetter) =>
  apiPost<InvitationOutcome>(`/members/${memberId}/resend-invitation`, undefined, getToken);

export const changeMemberRole = (memberId: number, role: TeamRole, getToken: TokenGetter): Promise<unknown> =>
  apiChange('PATCH', `/members/${memberId}`, { role_id: role.id }, getToken, {
    read: async () => rowOf(await listMembers(getToken), memberId),
    isDone: (row) => hasRole(memberFromApi(row), role),
  });

export const removeMember = (memberId: number, getToken: TokenGetter) =>
  apiRemove(`/members/${memberId}`, getToken, async () =>
    (await listMembers(getToken)).some(({ id }) => id === memberId),
  );
