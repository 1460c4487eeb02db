import { apiGetQuietly, type TokenGetter } from '../lib/requests/api';

/** The state of two-step verification for the account and the current sign-in. */
export type MfaStatus = {
  enrolled: boolean;
  /** Whether this sign-in has passed the check. */
  verified: boolean;
  required: boolean;
  /** The time until which the account may be used without two-step verification. */
  grace_until: string | null;
  /** Whether a code sent by e-mail must be entered first. */
  sign_in_check: boolean;
  recovery_codes_left: number;
};

export type OrganizationMembership = {
  id: number;
  name: string;
  role: string;
  can_change_roles: boolean;
  can_delete_org: boolean;
};

/** The signed-in user's record, as /me returns it. */
export type MeRecord = {
  user: {
    id: number;
    email: string;
    display_name: string;
    role: string;
    permissions: string[];
    organization_id: number | null;
  };
  organizations: OrganizationMembership[];
  platform_admin: boolean;
  mfa?: MfaStatus;
};

export const currentOrganization = (me: MeRecord | null | undefined) =>
  me?.organizations.find(({ id }) => id === me.user.organization_id);

export const getMe = (getToken: TokenGetter) => apiGetQuietly<MeRecord>('/me', getToken);
