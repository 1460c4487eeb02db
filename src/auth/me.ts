import { apiGetQuietly, type TokenGetter } from '../lib/requests/api';

/** How far two-step verification has come for this sign-in. */
export type MfaStatus = {
  enrolled: boolean;
  /** This sign-in has passed the check. */
  verified: boolean;
  required: boolean;
  /** Until when the account may work without it. */
  grace_until: string | null;
  /** A code sent by e-mail must be entered first. */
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

/** Who the signed-in person is to the API, as the server tells it. */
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

export const getMe = (getToken: TokenGetter) => apiGetQuietly<MeRecord>('/me', getToken);
