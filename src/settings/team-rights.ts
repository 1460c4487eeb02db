import { currentOrganization, type MeRecord } from '../auth/me';
import type { TokenGetter } from '../lib/requests/api';
import { may } from '../state/roles';

/** What the person may do to the team. Without a `me` record, as in the sample workspace, they may do everything. */
export function teamRightsOf(me: MeRecord | undefined) {
  const mayManageUsers = !me || may('manage_users_roles', me.user);
  return { mayManageUsers, mayEditRoles: mayManageUsers || currentOrganization(me)?.can_change_roles === true };
}

/** The signed-in person's access to the API. Sections get null in the sample workspace. */
export type Live = { me: MeRecord; getToken: TokenGetter };
